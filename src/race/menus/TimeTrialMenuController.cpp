/*
 * Shows how the player stands in the time trial of the selected track, with ranked entries, medals
 * and a reward chest for each ghost. Every refresh works out a new TimeTrialStanding from the
 * track and fills the rows from it, so no standing is kept between refreshes. The screen and its
 * chest helpers listen for backend updates only while they are enabled.
 */
#include "race/menus/TimeTrialMenuController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/assets/Theme.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Sprite.h"
#include "race/core/LevelManager.h"
#include "race/core/TimeTrialTrackDef.h"
#include "race/menus/TimeTrialStanding.h"
#include "social/leaderboards/LeaderboardItemContainer.h"
#include "ui/tutorial/MenuTutorialController.h"

void TimetrialMedalDisplay::Describe(Description<TimetrialMedalDisplay>& d) {
    d.Field("medals", &TimetrialMedalDisplay::medals);
}

void TimetrialMedalDisplay::ShowMedalsForTrack(const TrackDef& track) {
    const TimeTrialStanding standing(track);
    for (int medal = 0; medal < std::ssize(medals); ++medal) {
        // The first medal is special: it stays hidden until it is won. The others show on any
        // track that has a time trial, and the next line greys those not yet earned.
        medals[medal]->object->SetActive(medal == 0 ? standing.devMedal : bool(track.timeTrialDef));
        medals[medal]->SetColor(standing.HasMedal(medal) ? Color::white : Theme::ColorOf("GreyDark"));
    }
}

void TimetrialChestHelper::Describe(Description<TimetrialChestHelper>& d) {
    d.Field("canClaimParent", &TimetrialChestHelper::canClaimParent, Mark::Required);
    d.Field("claimedParent", &TimetrialChestHelper::claimedParent, Mark::Required);
    d.Field("beatenParent", &TimetrialChestHelper::beatenParent, Mark::Required);
    d.Field("chestImage", &TimetrialChestHelper::chestImage, Mark::Required);
    d.Field("medalIcon", &TimetrialChestHelper::medalIcon, Mark::Required);
    d.Field("chestButton", &TimetrialChestHelper::chestButton, Mark::Required);
    d.Method("ClaimReward", &TimetrialChestHelper::ClaimReward);
}

void TimetrialChestHelper::OnEnable() {
    // Paired with the removal in OnDisable. SetData also refreshes, so a row doesn't depend on an
    // update to look right.
    Backend::OnBackendUpdate.Add(this, &TimetrialChestHelper::RefreshElements);
}

void TimetrialChestHelper::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &TimetrialChestHelper::RefreshElements);
}

void TimetrialChestHelper::SetData(bool isBeaten, const TimeTrialBotScore& ghost, const Ref<Sprite>& medal) {
    beaten = isBeaten;
    rewardChest = ghost.RewardChest;
    chestImage->SetSprite(ChestManager::Instance()->GetChestSprite(rewardChest));
    medalIcon->SetSprite(medal);
    // Must follow the assignments above, because it judges by beaten and rewardChest.
    RefreshElements();
}

void TimetrialChestHelper::RefreshElements() {
    // The user's list of claimed chests decides, not a flag kept here, so a claim shows as soon as
    // an update brings it.
    const bool isClaimed = std::ranges::count(User::Me()->ClaimedChests, rewardChest) > 0;
    canClaimParent->SetActive(beaten && !isClaimed);
    claimedParent->SetActive(isClaimed);
    // This one stays on after the claim: a beaten ghost with its chest taken shows beatenParent
    // and claimedParent, while canClaimParent and the button are off.
    beatenParent->SetActive(beaten);
    chestButton->SetInteractable(beaten && !isClaimed);
}

void TimetrialChestHelper::ClaimReward() {
    // The chest's name is copied, so a row that is refilled for another ghost in the meantime
    // doesn't change which chest is claimed.
    const auto send = [chest = rewardChest](HttpCallback reply) {
        Backend::Instance()->ClaimOnetimeChest(chest, "timetrial", std::move(reply));
    };
    ChestClaim{.owner = this,
               .chestName = rewardChest,
               .send = send,
               .errorKey = "ERRORPOPUP_CONTENT_ONETIME_CHEST",
               .drop = ChestClaim::Drop::WithReply}
        .Start();
}

void TimeTrialMenuController::Describe(Description<TimeTrialMenuController>& d) {
    d.Field("entryParents", &TimeTrialMenuController::entryParents);
    d.Field("medalSprites", &TimeTrialMenuController::medalSprites);
    d.Field("medalDisplay", &TimeTrialMenuController::medalDisplay, Mark::Required);
}

/// The screen is kept, and another one may have chosen a random track since it last showed.
void TimeTrialMenuController::OnEnable() {
    LevelManager& levels = *LevelManager::Instance();
    // ShowStanding needs a definite track, so a random choice is replaced by the first one before
    // anything is shown. The list of levels must not be empty.
    if (levels.IsRandomLevel())
        levels.SelectLevel(*levels.Levels.front());
    MenuTutorialController::QueueOnce("MODE_TIME_TRIAL", "tutorial_time_trial_shown");
    // A time that had to wait for the server comes with a later record.
    Backend::OnBackendUpdate.Add(this, &TimeTrialMenuController::ShowStanding);
    ShowStanding();
}

void TimeTrialMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &TimeTrialMenuController::ShowStanding);
}

void TimeTrialMenuController::ShowStanding() {
    const TrackDef& track = *LevelManager::Instance()->SelectedLevel();
    medalDisplay->ShowMedalsForTrack(track);
    const TimeTrialStanding standing(track);
    for (int index = 0; index < std::ssize(entryParents); ++index) {
        SceneObject& row = *entryParents[index];
        // With five rows and four entries, the last row is hidden and gets no data.
        row.SetActive(index < std::ssize(standing.entries));
        if (index >= std::ssize(standing.entries))
            continue;
        row.Get<LeaderboardItemContainer>()->SetData(standing.entries[index]);
        // Inactive objects are included because the next line may have switched this one off in an
        // earlier pass, when the row was the player's own. A search among active objects would
        // then miss it.
        const Ref<TimetrialChestHelper> reward = row.InChildren<TimetrialChestHelper>(Inactive::Include);
        reward->object->SetActive(index != standing.ownIndex);
        // There is no chest for the player's own row. Entries further down count as beaten: a
        // player at index 1 has beaten those at 2 and 3, but not the one at 0.
        if (index != standing.ownIndex)
            reward->SetData(standing.ownIndex < index, standing.GhostOfEntry(index),
                            medalSprites.at(standing.MedalOfEntry(index)));
    }
}
