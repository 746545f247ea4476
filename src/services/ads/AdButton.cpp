/*
 * Offers a rewarded ad behind a button and runs the stored action once the reward is earned. The
 * screen sets that action and switches the button's look with ToggleAvailable; OnClick hands the
 * request to AdManager.
 */
#include "services/ads/AdButton.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "services/ads/AdManager.h"

void AdButton::Describe(Description<AdButton>& d) {
    d.Field("lockMaterial", &AdButton::lockMaterial);
    d.Field("images", &AdButton::images);
    d.Field("availableElements", &AdButton::availableElements);
    d.Field("unavailableElements", &AdButton::unavailableElements);
    d.Field("button", &AdButton::button, Mark::Required);
    d.Method("OnClick", &AdButton::OnClick);
}

void AdButton::ToggleAvailable(bool available) {
    // It may come before the first showing, and the first showing after it.
    if (!std::exchange(isSetup, true))
        for (const Ref<Image>& image : images)
            defaultMats.push_back(image->GetMaterial());
    button->SetInteractable(available);
    for (std::size_t i = 0; i < images.size(); ++i)
        images[i]->SetMaterial(available ? defaultMats[i] : lockMaterial);
    for (const Ref<SceneObject>& each : availableElements)
        each->SetActive(available);
    for (const Ref<SceneObject>& each : unavailableElements)
        each->SetActive(!available);
}

void AdButton::OnClick() {
    RewardedAdController::RewardedVideoPlacementIfAny = "ad_button";
    // The ad ends long after the click, so the button and its action are checked only then. An
    // unearned reward runs nothing.
    const auto onEnd = [self = Ref(this)](bool isEarned) {
        if (isEarned && self && self->OnAdWatched)
            self->OnAdWatched();
    };
    AdManager::Instance()->ShowRewardedAd(onEnd, "reroll");
}

void AdDailyRewardsButton::Describe(Description<AdDailyRewardsButton>& d) {
    d.Base<AdButton>();
}

void AdDailyRewardsButton::SetAdWatchedAction(const Action& action, int claimIndex, const std::string& chestName) {
    // The index and name are copied into the lambda, so they are still there when the ad ends, and
    // the base class needs no arguments.
    AdButton::SetAdWatchedAction([=] { action(claimIndex, chestName); });
}
