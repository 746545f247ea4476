#include "engine/describe/Types.h"
#include "matchmaking/custom/CustomInviteButtonHelper.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/custom/CustomRaceLobbyController.h"
#include "matchmaking/custom/CustomRaceMenuController.h"
#include "matchmaking/custom/CustomRaceSettingsController.h"

void AddCustomRaceTypes(Types& types) {
    types.Add<CustomInviteButtonHelper>();
    types.Add<CustomLobbyFilter>();
    types.Add<CustomRaceChatHelper>();
    types.Add<CustomRaceHelper>();
    types.Add<CustomRaceLobbyController>();
    types.Add<CustomRaceMenuController>();
    types.Add<CustomRaceSettingsController>();
    types.Add<PlayerItemHelper>();
    types.Add<RoomItemHelper>();
}
