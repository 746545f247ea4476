#include "backend/client/Backend.h"

#include "core/JsonExtensions.h"
#include "engine/describe/Description.h"
#include "social/clans/ClanRequests.h"

// The calls of friends and clans.

void Backend::GetFriends(HttpCallback callback) {
    Request("/user/friends/", std::move(callback));
}

void Backend::GetIncomingFriendRequests(HttpCallback callback) {
    Request("/user/friends/requests/incoming/", std::move(callback));
}

void Backend::GetPendingFriendRequests(HttpCallback callback) {
    Request("/user/friends/requests/pending/", std::move(callback));
}

void Backend::AddFriend(int userId, HttpCallback callback) {
    Request(fmt::format("/user/friend/add/{}", userId), std::move(callback));
}

/// The id comes from a link that anybody can send, and must not be able to lead to another path.
bool Backend::AddFriendFromDeeplink(const std::string& scrambledId, HttpCallback callback) {
    const bool isPlain = std::ranges::none_of(scrambledId, [](unsigned char letter) {
        return letter <= ' ' || letter == 0x7f || std::string_view("/\\?#%").contains(letter);
    });
    if (!isPlain || scrambledId.empty() || scrambledId == "." || scrambledId == "..") {
        Log::Warning("A friend's link holds no id");
        return false;
    }
    Request("/user/friend/add/deeplink/" + scrambledId, std::move(callback));
    return true;
}

void Backend::GetScrambledId(HttpCallback callback) {
    Request("/user/friend/getlink", std::move(callback));
}

void Backend::ConfirmFriend(int friendId, HttpCallback callback) {
    Request(fmt::format("/user/friend/confirm/{}", friendId), std::move(callback));
}

void Backend::DeclineFriend(int friendId, HttpCallback callback) {
    Request(fmt::format("/user/friend/decline/{}", friendId), std::move(callback));
}

void Backend::GetRaceInvites(HttpCallback callback) {
    Request("/user/friends/invites/", std::move(callback));
}

void Backend::InviteFriendToRace(int userId, const Json& roomData, HttpCallback callback) {
    RequestWithJson(fmt::format("/user/friend/invite/{}", userId), std::move(callback), roomData);
}

void Backend::ClearInvites() {
    Request("/user/friends/invites/clear/", {});
}

void Backend::CreateClan(const ClanCreateRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/create", std::move(callback), Write(request));
}

void Backend::JoinClan(const ClanJoinRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/join", std::move(callback), Write(request));
}

void Backend::KickClanMember(const ClanKickRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/kick", std::move(callback), Write(request));
}

void Backend::ChangeClanMemberLevel(const ClanChangeLevelRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/changelevel", std::move(callback), Write(request));
}

void Backend::ChangeClanSettings(const Clan& newClanSettings, HttpCallback callback) {
    RequestWithJson("/clan/settings", std::move(callback), Write(newClanSettings));
}

void Backend::SearchClan(const ClanSearchRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/search", std::move(callback), Write(request));
}

void Backend::ClanProfile(int clanId, HttpCallback callback) {
    Request(fmt::format("/clan/profile/{}", clanId), std::move(callback));
}

void Backend::ClanInvite(const ClanInviteRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/invite", std::move(callback), Write(request));
}

void Backend::ClanRejectInvite(const ClanRejectRequest& request, HttpCallback callback) {
    RequestWithJson("/clan/reject", std::move(callback), Write(request));
}

void Backend::ClaimClanQuestReward(ClanQuestType type, HttpCallback callback) {
    Request("/clan/quest/claim/" + EnumName(type), std::move(callback));
}
