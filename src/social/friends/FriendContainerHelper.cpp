#include "social/friends/FriendContainerHelper.h"

#include "backend/client/Backend.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "social/friends/FriendManager.h"
#include "social/profile/NameColorer.h"
#include "social/profile/ProfileMenuController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Whatever has become of the call, the lists show how things stand now.
void OnBackendResponse(const HttpRequest& reply) {
    if (reply.IsResendPending)
        return;
    const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance();
    if (reply.IsNetworkError && toolTips)
        toolTips->OpenToolTip(Texts::Of("CONNECTION_ERROR_DESC"));
    FriendManager::Instance()->Refresh();
}

bool IsInRoom(int userId) {
    return std::ranges::any_of(GameHelper::Instance()->GetCurrentRoomPlayers(),
                               [userId](const auto& member) { return member->User && member->User->Id == userId; });
}

} // namespace

void FriendContainerHelper::Describe(Description<FriendContainerHelper>& d) {
    d.Field("nameText", &FriendContainerHelper::nameText, Mark::Required);
    d.Field("nameColorer", &FriendContainerHelper::nameColorer, Mark::Required);
    d.Field("inviteButton", &FriendContainerHelper::inviteButton);
    d.Field("sentImage", &FriendContainerHelper::sentImage);
    d.Method("InviteFriend", &FriendContainerHelper::InviteFriend);
    d.Method("RemoveFriend", &FriendContainerHelper::RemoveFriend);
    d.Method("DeclineFriend", &FriendContainerHelper::DeclineFriend);
    d.Method("ConfirmFriend", &FriendContainerHelper::ConfirmFriend);
    d.Method("OpenProfile", &FriendContainerHelper::OpenProfile);
}

void FriendContainerHelper::Init(const User& user, bool showInviteOption) {
    if (shownFriend.Id != user.Id)
        sentUntil = 0;
    shownFriend = user;
    nameText->SetText(user.Username);
    nameColorer->RefreshColor(user);
    OnFrame();
    if (!inviteButton)
        return;
    inviteButton->SetActive(showInviteOption && !IsInRoom(user.Id));
    GameHelper::OnPlayerJoined.Remove(this, &FriendContainerHelper::OnPlayerJoinedMultiplayerLobby);
    GameHelper::OnPlayerJoined.Add(this, &FriendContainerHelper::OnPlayerJoinedMultiplayerLobby);
}

void FriendContainerHelper::OnFrame() {
    if (sentImage)
        sentImage->SetActive(Time::RealNow() < sentUntil);
}

void FriendContainerHelper::OnDisable() {
    GameHelper::OnPlayerJoined.Remove(this, &FriendContainerHelper::OnPlayerJoinedMultiplayerLobby);
}

void FriendContainerHelper::OnPlayerJoinedMultiplayerLobby(std::shared_ptr<Player> player) {
    if (player->User && player->User->Id == shownFriend.Id)
        inviteButton->SetActive(false);
}

void FriendContainerHelper::InviteFriend() {
    constexpr double readingTime = 10;
    const Room& room = *GameHelper::Instance()->GetRoom();
    Json roomData = room.RoomData;
    // An invitation opens the room without it.
    roomData.Remove(RoomKeys::password);
    if (!roomData.Has("Name"))
        roomData.Set("Name", room.Name);
    Backend::Instance()->InviteFriendToRace(shownFriend.Id, roomData, [self = Ref(this)](HttpRequest& reply) {
        OnBackendResponse(reply);
        if (self && reply.IsError() && !reply.IsResendPending)
            self->sentUntil = 0;
    });
    sentUntil = Time::RealNow() + readingTime;
}

void FriendContainerHelper::ConfirmFriend() {
    Backend::Instance()->ConfirmFriend(shownFriend.Id, OnBackendResponse);
    OnFriendRequestAccepted.Raise();
    object->SetActive(false);
}

void FriendContainerHelper::DeclineFriend() {
    Backend::Instance()->DeclineFriend(shownFriend.Id, OnBackendResponse);
    FriendManager::Instance()->RemoveFriend(shownFriend.Id);
    object->SetActive(false);
    OnFriendRemoved.Raise();
}

void FriendContainerHelper::OpenProfile() {
    ProfileMenuController::FetchAndShow(shownFriend.Id,
                                        [](bool) { PopupManager::Instance()->OpenPopup("FriendsPopup"); });
}
