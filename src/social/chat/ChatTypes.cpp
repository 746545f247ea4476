/*
 * Registers the chat's components, with the plain ChatMenu beside the ClanChatMenu that builds on
 * it, in the collection of types the caller passes in.
 */
#include "engine/describe/Types.h"
#include "social/chat/ChatCustomInviteItem.h"
#include "social/chat/ChatEmoteController.h"
#include "social/chat/ChatItems.h"
#include "social/chat/ClanChatMenu.h"

void AddChatTypes(Types& types) {
    types.Add<ChatCustomInviteItem>();
    types.Add<ChatEmoteController>();
    types.Add<ChatEmoteItem>();
    types.Add<ChatEmoteSelectorController>();
    types.Add<ChatMenu>();
    types.Add<ChatMessageItem>();
    types.Add<ClanChatMenu>();
    types.Add<InfoChatItem>();
}
