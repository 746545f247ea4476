/*
 * Adds the clan code's components and managers to the types that it is given.
 */
#include "engine/describe/Types.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanManager.h"

void AddClanTypes(Types& types) {
    types.Add<ClanChatHelper>();
    types.Add<ClanDisplay>();
    types.Add<ClanEmblem>();
    types.Add<ClanManager>();
}
