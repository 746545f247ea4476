#include "social/friends/FriendsPopupController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "social/friends/DynamicLinkManager.h"
#include "social/friends/FriendContainerHelper.h"
#include "social/friends/FriendManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tooltips/ToolTipManager.h"

void FriendsPopupController::Describe(Description<FriendsPopupController>& d) {
    using Self = FriendsPopupController;
    d.Field("friends", &Self::friends);
    d.Field("pending", &Self::pending);
    d.Field("requests", &Self::requests);
    d.Field("friendsHint", &Self::friendsHint, Mark::Required);
    d.Field("requestsHint", &Self::requestsHint, Mark::Required);
    d.Field("addFriendButton", &Self::addFriendButton, Mark::Required);
    d.Field("friendPlayerIdText", &Self::friendPlayerIdText, Mark::Required);
    d.Field("ownPlayerIdText", &Self::ownPlayerIdText, Mark::Required);
    d.Field("copiedIDinfoText", &Self::copiedIDinfoText, Mark::Required);
    d.Field("copiedIDButton", &Self::copiedIDButton, Mark::Required);
    d.Field("linkButton", &Self::linkButton, Mark::Required);
    d.Method("AddFriend", &Self::AddFriend);
    d.Method("FriendPlayerIdChanged", &Self::FriendPlayerIdChanged);
    d.Method("CopyID", &Self::CopyID);
    d.Method("PrintMyInviteLink", &Self::PrintMyInviteLink);
    d.Method("RequestsTabOpened", &Self::RequestsTabOpened);
}

void FriendsPopupController::OnEnable() {
    ownPlayerIdText->SetText(std::to_string(User::Me()->Id));
    copiedIDinfoText->SetActive(false);
    ownPlayerIdText->object->SetActive(true);
    copiedIDButton->SetActive(true);
    linkButton->SetActive(DynamicLinkManager::CanShare());
    FriendPlayerIdChanged();
    for (Event<>* event : {&FriendManager::OnFriendsRefreshed, &FriendManager::OnFriendRequestsRefreshed,
                           &FriendManager::OnFriendPendingRequestsRefreshed})
        event->Add(this, &FriendsPopupController::RefreshFriends);
    RefreshFriends();
    FriendManager::Instance()->StartFetchingFriends();
}

void FriendsPopupController::OnDisable() {
    for (Event<>* event : {&FriendManager::OnFriendsRefreshed, &FriendManager::OnFriendRequestsRefreshed,
                           &FriendManager::OnFriendPendingRequestsRefreshed})
        event->Remove(this, &FriendsPopupController::RefreshFriends);
    FriendManager::Instance()->StopFetchingFriends();
}

void FriendsPopupController::RefreshFriends() {
    const FriendManager& manager = *FriendManager::Instance();
    const bool showInviteOption = MenuStateController::Instance()->CurrentMenuState() == Menus::customRaceLobby;
    const auto refreshList = [&](RowPool& rows, const std::vector<User>& users) {
        rows.Clear();
        for (const User& user : users)
            rows.Add<FriendContainerHelper>()->Init(user, showInviteOption);
    };
    refreshList(friends, manager.Friends());
    refreshList(pending, manager.FriendPendingRequests());
    refreshList(requests, manager.FriendRequests());
    friendsHint->SetActive(manager.Friends().empty() && manager.FriendPendingRequests().empty());
    requestsHint->SetActive(manager.FriendRequests().empty());
}

void FriendsPopupController::FriendPlayerIdChanged() {
    addFriendButton->SetInteractable(!friendPlayerIdText->GetText().empty());
}

void FriendsPopupController::AddFriend() {
    const std::optional<int> id = ParseNumber<int>(Trim(friendPlayerIdText->GetText()));
    if (!id)
        return;
    Backend::Instance()->AddFriend(*id, [self = Ref(this)](const HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->OnFriendAddResponse(reply);
    });
    friendPlayerIdText->SetText("");
}

/// The lists show who has been asked.
void FriendsPopupController::OnFriendAddResponse(const HttpRequest& reply) {
    if (reply.IsSuccess()) {
        OnFriendRequestSent.Raise();
        FriendManager::Instance()->Refresh();
    } else if (IsActiveAndEnabled()) {
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Of(reply.IsNetworkError ? "CONNECTION_ERROR_DESC" : "FRIENDS_REQUEST_REFUSED"));
    }
}

void FriendsPopupController::CopyID() {
    Device::Copy(std::to_string(User::Me()->Id));
    Start(ShowCopyIDText());
}

Routine FriendsPopupController::ShowCopyIDText() {
    constexpr float readingTime = 2;
    const auto show = [this](bool isCopied) {
        copiedIDinfoText->SetActive(isCopied);
        ownPlayerIdText->object->SetActive(!isCopied);
        copiedIDButton->SetActive(!isCopied);
    };
    show(true);
    co_await Seconds(readingTime);
    show(false);
}

void FriendsPopupController::PrintMyInviteLink() {
    DynamicLinkManager::ShareDynamicLink();
}

void FriendsPopupController::RequestsTabOpened(bool isOpen) {
    if (isOpen)
        FriendManager::Instance()->UpdateSeenFriendRequests();
}

void FriendRequestsUIIndicatorHelper::Describe(Description<FriendRequestsUIIndicatorHelper>& d) {
    d.Field("displayRoot", &FriendRequestsUIIndicatorHelper::displayRoot, Mark::Required);
}

void FriendRequestsUIIndicatorHelper::OnEnable() {
    FriendManager::OnFriendRequestsRefreshed.Add(this, &FriendRequestsUIIndicatorHelper::CheckEnabled);
    FriendManager::OnFriendRequestsSeen.Add(this, &FriendRequestsUIIndicatorHelper::Disable);
    CheckEnabled();
}

void FriendRequestsUIIndicatorHelper::OnDisable() {
    FriendManager::OnFriendRequestsRefreshed.Remove(this, &FriendRequestsUIIndicatorHelper::CheckEnabled);
    FriendManager::OnFriendRequestsSeen.Remove(this, &FriendRequestsUIIndicatorHelper::Disable);
}

void FriendRequestsUIIndicatorHelper::CheckEnabled() {
    displayRoot->SetActive(FriendManager::Instance()->HasUnseenFriendRequests());
}

/// Whoever has looked is left in peace until the menu is loaded again.
void FriendRequestsUIIndicatorHelper::Disable() {
    displayRoot->transform->SetLocalScale(Vec3::zero);
}
