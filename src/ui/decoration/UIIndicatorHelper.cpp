#include "ui/decoration/UIIndicatorHelper.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

void UIIndicatorHelper::Describe(Description<UIIndicatorHelper>& d) {
    d.Field("displayRoot", &UIIndicatorHelper::displayRoot, Mark::Required);
}

void UIIndicatorHelper::OnEnable() {
    const std::shared_ptr<User> me = User::Me();
    displayRoot->SetActive(!me->FriendRequests.empty() || !me->ClanInvites.empty());
}
