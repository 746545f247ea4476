/*
 * Builds the JSON of a clan event and hands it to the clan chat, with the player as its creator.
 */
#include "social/clans/ClanInfoMessage.h"

#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "social/clans/ClanChatHelper.h"

void ClanInfoMessage::Describe(Description<ClanInfoMessage>& d) {
    d.Field("CreatedUser", &ClanInfoMessage::CreatedUser);
    d.Field("CreatedUserId", &ClanInfoMessage::CreatedUserId);
    d.Field("TargetUser", &ClanInfoMessage::TargetUser);
    d.Field("TargetUserId", &ClanInfoMessage::TargetUserId);
    d.Field("Type", &ClanInfoMessage::Type);
}

std::string ClanInfoMessage::GetJson(std::string createdUser, int createdUserId, std::optional<std::string> targetUser,
                                     std::string type, int targetUserId) {
    // The values follow the order of the struct's fields, where TargetUserId stands before Type;
    // GetJson takes those two the other way round.
    const ClanInfoMessage message{std::move(createdUser), createdUserId, std::move(targetUser), targetUserId,
                                  std::move(type)};
    return JsonExtensions::GetJsonString(message, Json::Layout::Indented);
}

void ClanInfoMessage::Send(const char* type, std::optional<std::string> targetUser) {
    const std::shared_ptr<User> me = User::Me();
    // No target id goes along, only the name, so TargetUserId is -1.
    ClanChatHelper::Instance()->SendInfoMessage(GetJson(me->Username, me->Id, std::move(targetUser), type, nobody));
}
