/*
 * Draws the nodes of a cup's map: levels, chests and gates. Each is told its state by a caller and
 * answers by switching scene objects, so that one look is visible at a time. Levels and gates keep
 * nothing of what they are told, but a chest remembers its state and name, because a press must
 * know whether and what to claim. The claim does not change the look by itself; that happens when
 * the player's record lists the chest, or when SetState is called again.
 */
#include "progression/career/menus/CareerNodes.h"

#include "backend/client/Backend.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "progression/career/CareerProgress.h"
#include "race/ai/AIDef.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

void CareerButtonHelper::CareerIcon::Describe(Description<CareerIcon>& d) {
    d.Field("type", &CareerIcon::type);
    d.Field("sprite", &CareerIcon::sprite);
}

void CareerButtonHelper::Describe(Description<CareerButtonHelper>& d) {
    d.Field("animatedButton", &CareerButtonHelper::animatedButton, Mark::Required);
    d.Field("openRoot", &CareerButtonHelper::openRoot, Mark::Required);
    d.Field("completedRoot", &CareerButtonHelper::completedRoot, Mark::Required);
    d.Field("lockedRoot", &CareerButtonHelper::lockedRoot, Mark::Required);
    d.Field("bossMark", &CareerButtonHelper::bossMark, Mark::Required);
    d.Field("levelName", &CareerButtonHelper::levelName, Mark::Required);
    d.Field("levelName2", &CareerButtonHelper::levelName2, Mark::Required);
    d.Field("levelTypeIcon", &CareerButtonHelper::levelTypeIcon, Mark::Required);
    d.Field("levelTypeIcon2", &CareerButtonHelper::levelTypeIcon2, Mark::Required);
    d.Field("selectIndicators", &CareerButtonHelper::selectIndicators);
    d.Field("icons", &CareerButtonHelper::icons);
    d.Field("medalImages", &CareerButtonHelper::medalImages);
    d.Field("medalVisibleColor", &CareerButtonHelper::medalVisibleColor);
    d.Field("medalInvisibleColor", &CareerButtonHelper::medalInvisibleColor);
}

// Fills the open and the passed look alike, whichever is visible. The first goal decides between
// those two, and the lock outranks it: a locked level whose first goal is reached still looks
// locked.
void CareerButtonHelper::SetData(const std::string& label, const CareerLevelDef& level, bool isLocked,
                                 const GoalStates& goalStates) {
    levelName->SetText(label);
    levelName2->SetText(label);
    lockedRoot->SetActive(isLocked);
    openRoot->SetActive(!isLocked && !goalStates[0]);
    completedRoot->SetActive(!isLocked && goalStates[0]);
    bossMark->SetActive(std::ranges::any_of(level.opponents, [](const Ref<AIDef>& rival) { return rival->isBoss; }));
    animatedButton->SetInteractable(!isLocked);

    // There must be at least as many images as goals, because at() throws on a missing one. With
    // goals reached, missed, reached, the images turn visible, invisible, visible.
    for (std::size_t medal = 0; medal < goalStates.size(); ++medal)
        medalImages.at(medal)->SetColor(goalStates[medal] ? medalVisibleColor : medalInvisibleColor);
    // A type without an entry in the list leaves both icons as they were.
    if (const auto icon = std::ranges::find(icons, level.careerType, &CareerIcon::type); icon != icons.end()) {
        levelTypeIcon->SetSprite(icon->sprite);
        levelTypeIcon2->SetSprite(icon->sprite);
    }
    animatedButton->LoadColorStates();
}

// Touches this button alone, so whoever moves the selection must also clear the button that had
// it.
void CareerButtonHelper::SetSelection(bool isSelected) {
    Log::Info("set button selectiON");
    for (const Ref<SceneObject>& indicator : selectIndicators)
        indicator->SetActive(isSelected);
}

void CareerRewardButtonHelper::Describe(Description<CareerRewardButtonHelper>& d) {
    d.Field("lockedRoot", &CareerRewardButtonHelper::lockedRoot, Mark::Required);
    d.Field("claimableRoot", &CareerRewardButtonHelper::claimableRoot, Mark::Required);
    d.Field("claimedRoot", &CareerRewardButtonHelper::claimedRoot, Mark::Required);
    d.Field("chestIcon", &CareerRewardButtonHelper::chestIcon, Mark::Required);
    d.Field("chestIcon2", &CareerRewardButtonHelper::chestIcon2, Mark::Required);
    d.Method("OnButtonPress", &CareerRewardButtonHelper::OnButtonPress);
}

// Listens only while enabled. OnDisable has to name the same event and method, or the subscription
// would outlive the visible chest.
void CareerRewardButtonHelper::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &CareerRewardButtonHelper::OnBackendUpdate);
}

void CareerRewardButtonHelper::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &CareerRewardButtonHelper::OnBackendUpdate);
}

/// A claim whose replies were lost shows only in a later record.
void CareerRewardButtonHelper::OnBackendUpdate() {
    // Only a claimable chest may move on here. Once it is CLAIMED, further updates fail the first
    // test and change nothing.
    if (currentState == CareerChestVisualState::CLAIMABLE && CareerProgress::IsClaimed(rewardID))
        SetState(CareerChestVisualState::CLAIMED, "");
}

// Keeps the state and the name for a later press. Each root is compared with the same state, so
// one of the three is left active.
void CareerRewardButtonHelper::SetState(CareerChestVisualState state, const std::string& chestName) {
    currentState = state;
    rewardID = chestName;
    Log::Info("rewardID: " + chestName);
    const Ref<Sprite> icon = ChestManager::Instance()->GetChestSprite(chestName);
    chestIcon->SetSprite(icon);
    chestIcon2->SetSprite(icon);
    lockedRoot->SetActive(state == CareerChestVisualState::LOCKED);
    claimableRoot->SetActive(state == CareerChestVisualState::CLAIMABLE);
    claimedRoot->SetActive(state == CareerChestVisualState::CLAIMED);
}

// A press on a locked or claimed chest does nothing.
void CareerRewardButtonHelper::OnButtonPress() {
    if (currentState == CareerChestVisualState::CLAIMABLE)
        TryClaimReward();
}

void CareerRewardButtonHelper::TryClaimReward() {
    // The name is copied into the request, so a later SetState on this node cannot change which
    // chest is asked for.
    const auto send = [chest = rewardID](HttpCallback reply) {
        Log::Info("Claiming chest!");
        MenuStateController::Instance()->ToggleCurrencyShopLinks(false);
        Backend::Instance()->ClaimOnetimeChest(chest, "career", std::move(reply));
    };
    // The shop links were switched off as the request went out. A failure brings them back if the
    // chest is still on screen; after a success this code leaves them off.
    const auto onEnd = [this](bool succeeded) {
        if (!succeeded && object->ActiveInHierarchy())
            MenuStateController::Instance()->ToggleCurrencyShopLinks(true);
    };
    ChestClaim{.owner = this,
               .chestName = rewardID,
               .send = send,
               .errorKey = "ERRORPOPUP_CONTENT_ONETIME_CHEST",
               .drop = ChestClaim::Drop::WithReply,
               .waitsForConnection = true,
               .onEnd = onEnd}
        .Start();
}

void CareerLockHelper::Describe(Description<CareerLockHelper>& d) {
    d.Field("lockedRoot", &CareerLockHelper::lockedRoot, Mark::Required);
    d.Field("unlockedRoot", &CareerLockHelper::unlockedRoot, Mark::Required);
    d.Field("requiredMedals", &CareerLockHelper::requiredMedals, Mark::Required);
    d.Field("requiredMedalsText", &CareerLockHelper::requiredMedalsText, Mark::Required);
}

// The counts are written even while they are hidden: 12 of 15 medals become "12 / 15", and
// pathClear decides whether they are seen.
void CareerLockHelper::Lock(bool pathClear, int collected, int required) {
    lockedRoot->SetActive(true);
    unlockedRoot->SetActive(false);
    requiredMedals->SetActive(pathClear);
    requiredMedalsText->SetText(fmt::format("{} / {}", collected, required));
}

// The counts are a separate object that an earlier Lock may have shown, so they must be hidden
// here too.
void CareerLockHelper::Unlock() {
    lockedRoot->SetActive(false);
    unlockedRoot->SetActive(true);
    requiredMedals->SetActive(false);
}
