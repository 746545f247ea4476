#include "social/friends/FriendManager.h"

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "core/Extensions.h"
#include "core/JsonExtensions.h"
#include "core/TextUtility.h"
#include "engine/base/Strings.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "race/core/LevelManager.h"
#include "services/platform/LinkService.h"
#include "services/platform/Services.h"
#include "social/friends/DynamicLinkManager.h"
#include "ui/popups/PopupManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr std::string_view invitesSetting = "INVITES";
constexpr std::string_view seenRequestsKey = "SeenFriendRequests";
constexpr std::string_view linkQuery = "?f=";

/// The backend's answer to a friend's link.
struct DeeplinkResponse {
    std::vector<User> Friends;
    /// A name.
    std::string AddedFriend;

    static void Describe(Description<DeeplinkResponse>& d) {
        d.Field("Friends", &DeeplinkResponse::Friends);
        d.Field("AddedFriend", &DeeplinkResponse::AddedFriend);
    }
};

/// False, with `list` as it was, after a failure. The next turn of the polling asks again.
template<class Record>
bool Replace(std::vector<Record>& list, const HttpRequest& reply, std::string_view what) {
    if (!reply.IsSuccess())
        return false;
    Log::Info(fmt::format("Received {} response: {}", what, reply.Response()));
    std::optional<std::vector<Record>> received = JsonExtensions::ParseJson<std::vector<Record>>(reply.Response());
    if (received)
        list = std::move(*received);
    else
        Log::Error(fmt::format("Could not parse {} response!", what));
    return received.has_value();
}

/// The ids of the requests that the player has seen.
std::vector<int> SeenRequests() {
    std::vector<int> seen;
    const std::string stored = Settings::Text(seenRequestsKey);
    if (stored.empty())
        return seen;
    for (const std::string_view piece : Split(stored, '|')) {
        const std::optional<int> id = ParseNumber<int>(piece);
        if (!id)
            Log::Error(fmt::format("Could not parse user id {} in FriendManager!", piece));
        seen.push_back(id.value_or(-1));
    }
    return seen;
}

void Forget(std::vector<User>& users, int userId) {
    std::erase_if(users, [userId](const User& each) { return each.Id == userId; });
}

} // namespace

void FriendManager::OnAwake() {
    Backend::OnLogin.Add(this, [this](bool) { Init(); });
    Scenes::loaded.Add(this, &FriendManager::OnSceneLoaded);
    SettingsManager::OnSettingChanged.Add(this, &FriendManager::OnSettingChanged);
    LevelManager::OnLevelLoaded.Add(this, &FriendManager::CheckDynamicLink);
}

void FriendManager::Init() {
    const bool isListShown = friendFetchRoutine.Running();
    StopAll();
    // The setting is this device's, and the player may have come to a server that hasn't heard of it.
    if (const Setting* invites = SettingsManager::GetSetting(invitesSetting))
        if (invites->ToggleValue() != PlayerDataHelper::InvitesAllowed(User::Me()->UserData))
            PlayerDataHelper::SetInvitesAllowed(invites->ToggleValue());
    if (isListShown)
        StartFetchingFriends();
    else
        Refresh();
    if (LevelManager::Instance()->IsMainMenu())
        Start(RefreshRaceInvitesRoutine());
}

/// Nothing is asked for during a race.
void FriendManager::OnSceneLoaded(const Scene& scene) {
    StopAll();
    if (scene.name != LevelManager::MainMenuScene || !Backend::HasLoggedIn())
        return;
    Refresh();
    Start(RefreshRaceInvitesRoutine());
}

void FriendManager::OnSettingChanged(const std::string& id) {
    if (id != invitesSetting)
        return;
    const bool isAllowed = SettingsManager::GetSetting(id)->ToggleValue();
    PlayerDataHelper::SetInvitesAllowed(isAllowed);
    if (isAllowed)
        return;
    Backend::Instance()->ClearInvites();
    User::Me()->ClanInvites.clear();
    friendRequests.clear();
    hasUnseenFriendRequests = false;
    OnFriendRequestsRefreshed.Raise();
}

HttpCallback FriendManager::Answered(ReplyHandler handler) {
    return [self = Ref(this), handler](const HttpRequest& reply) {
        if (self)
            ((*self).*handler)(reply);
    };
}

void FriendManager::Refresh() {
    Backend& backend = *Backend::Instance();
    backend.GetFriends(Answered(&FriendManager::OnFriendsReceived));
    backend.GetIncomingFriendRequests(Answered(&FriendManager::OnFriendRequestsReceived));
    backend.GetPendingFriendRequests(Answered(&FriendManager::OnFriendPendingRequestsReceived));
}

void FriendManager::OnFriendsReceived(const HttpRequest& reply) {
    if (Replace(friends, reply, "friends"))
        OnFriendsRefreshed.Raise();
}

void FriendManager::OnFriendPendingRequestsReceived(const HttpRequest& reply) {
    if (Replace(friendPendingRequests, reply, "pending friend requests"))
        OnFriendPendingRequestsRefreshed.Raise();
}

void FriendManager::OnFriendRequestsReceived(const HttpRequest& reply) {
    if (!Replace(friendRequests, reply, "friend requests"))
        return;
    const std::vector<int> seen = SeenRequests();
    hasUnseenFriendRequests = std::ranges::any_of(
        friendRequests, [&](const User& sender) { return std::ranges::count(seen, sender.Id) == 0; });
    OnFriendRequestsRefreshed.Raise();
}

/// Only friends can invite, and who has been asked may have become one.
void FriendManager::RefreshRaceInvites() {
    if (!friends.empty() || !friendPendingRequests.empty())
        Backend::Instance()->GetRaceInvites(Answered(&FriendManager::OnFriendRaceInvitesReceived));
}

void FriendManager::OnFriendRaceInvitesReceived(const HttpRequest& reply) {
    if (!Replace(friendRaceInvites, reply, "friends race invites"))
        return;
    std::erase_if(friendRaceInvites,
                  [this](const FriendRaceInvite& each) { return std::ranges::count(voidInvites, each.Id) > 0; });
    OnFriendRaceInvitesRefreshed.Raise();
}

void FriendManager::StartFetchingFriends() {
    Stop(friendFetchRoutine);
    friendFetchRoutine = Start(RefreshFriendsRoutine());
}

void FriendManager::StopFetchingFriends() {
    Stop(friendFetchRoutine);
}

Routine FriendManager::RefreshFriendsRoutine() {
    constexpr float pause = 10;
    for (;;) {
        Refresh();
        co_await Seconds(pause);
    }
}

Routine FriendManager::RefreshRaceInvitesRoutine() {
    constexpr float pause = 20;
    for (;;) {
        RefreshRaceInvites();
        co_await Seconds(pause);
    }
}

void FriendManager::UpdateSeenFriendRequests() {
    std::vector<std::string> ids;
    for (const User& sender : friendRequests)
        ids.push_back(std::to_string(sender.Id));
    Settings::Set(seenRequestsKey, Extensions::Join(ids, "|"));
    Settings::Save();
    OnFriendRequestsSeen.Raise();
}

void FriendManager::RemoveFriend(int userId) {
    for (std::vector<User>* list : {&friends, &friendRequests, &friendPendingRequests})
        Forget(*list, userId);
    UpdateSeenFriendRequests();
}

void FriendManager::JoinRace(const FriendRaceInvite& invite) {
    VoidInvite(invite);
    CustomRaceHelper::Join(invite.GetName(), [self = Ref(this), id = invite.Id] {
        if (self)
            std::erase(self->voidInvites, id);
    });
}

void FriendManager::VoidInvite(const FriendRaceInvite& invite) {
    voidInvites.push_back(invite.Id);
    std::erase_if(friendRaceInvites, [id = invite.Id](const FriendRaceInvite& each) { return each.Id == id; });
}

/// A link that comes during the start or a race waits for the menu.
void FriendManager::CheckDynamicLink() {
    if (!LevelManager::Instance()->IsMainMenu() || !Backend::HasLoggedIn())
        return;
    if (const std::optional<std::string> link = Services::links->TakeOpenedLink())
        HandleDynamicLink(*link);
}

void FriendManager::HandleDynamicLink(const std::string& url) {
    Log::Info("Received dynamic link " + url);
    const size_t query = url.find(linkQuery);
    if (query == url.npos) {
        Log::Info("No friend link in dynamic link data");
        return;
    }
    DynamicLinkManager::GetLink([self = Ref(this), id = url.substr(query + linkQuery.size())](const std::string& own) {
        if (self && id != own)
            Backend::Instance()->AddFriendFromDeeplink(id, self->Answered(&FriendManager::OnLinkAnswered));
    });
}

void FriendManager::OnLinkAnswered(const HttpRequest& reply) {
    const auto answer =
        reply.IsSuccess() ? JsonExtensions::ParseJson<DeeplinkResponse>(reply.Response()) : std::nullopt;
    if (!answer)
        Log::Info(fmt::format("Req not success, code: {} msg {}", reply.ResponseCode, reply.ErrorMessage));
    if (!answer || !LevelManager::Instance()->IsMainMenu())
        return;
    Log::Info("Added dynamic link friend");
    friends = answer->Friends;
    PopupManager::Instance()->OpenPopup("FriendsPopup");
    const std::string name = TextUtility::WithoutMarkup(answer->AddedFriend);
    ToolTipManager::Instance()->OpenToolTip(Texts::Format(Texts::Of("TOOLTIP_FRIEND_ADDED"), name));
    AddedFriendFromDynamicLink.Raise();
}
