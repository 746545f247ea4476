#include "ui/decoration/UIIndicatorHelper.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "social/clanmenus/ClanInvites.h"
#include "social/friends/FriendManager.h"

void UIIndicatorHelper::Describe(Description<UIIndicatorHelper>& d) {
    d.Field("displayRoot", &UIIndicatorHelper::displayRoot, Mark::Required);
}

void UIIndicatorHelper::OnEnable() {
    FriendManager::OnFriendRequestsRefreshed.Add(this, &UIIndicatorHelper::Check);
    ClanInvitesPopup::ClanInvitesPopupClosed.Add(this, &UIIndicatorHelper::Check);
    FriendManager::OnFriendRequestsSeen.Add(this, &UIIndicatorHelper::Disable);
    Check();
}

void UIIndicatorHelper::OnDisable() {
    FriendManager::OnFriendRequestsRefreshed.Remove(this, &UIIndicatorHelper::Check);
    ClanInvitesPopup::ClanInvitesPopupClosed.Remove(this, &UIIndicatorHelper::Check);
    FriendManager::OnFriendRequestsSeen.Remove(this, &UIIndicatorHelper::Disable);
}

void UIIndicatorHelper::Check() {
    displayRoot->SetActive(FriendManager::Instance()->HasUnseenFriendRequests() || !User::Me()->ClanInvites.empty());
}

/// Whoever has looked is left in peace until the menu is loaded again.
void UIIndicatorHelper::Disable() {
    displayRoot->transform->SetLocalScale(Vec3::zero);
}
