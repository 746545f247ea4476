/*
 * Draws one chest slot and keeps its countdown, price, tap hint and chest clip up to date. The
 * state, open time and wait time are set from outside; from then on each late frame works out the
 * countdown from the clock and turns an unlocking or queued slot ready by itself. SetVisualState,
 * SetCanOpen and the arrival routine all end in PlayChestAnimation, which picks the clip from
 * currentState, canOpen and arrival. The same values may be set again and again, so Play and
 * ShowTapHint do nothing when nothing has changed.
 */
#include "economy/slots/ChestSlotVisualHelper.h"

#include "backend/data/Currency.h"
#include "backend/player/BackendRecords.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "economy/chests/ChestManager.h"
#include "economy/slots/EarlyChestPopup.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "progression/pass/ZestPassManager.h"
#include "services/ads/AdManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>
#include <cmath>

void ChestSlotVisualHelper::Describe(Description<ChestSlotVisualHelper>& d) {
    using Self = ChestSlotVisualHelper;
    d.Field("emptyRoot", &Self::emptyRoot, Mark::Required);
    d.Field("fillingRoot", &Self::fillingRoot, Mark::Required);
    d.Field("startUnlockRoot", &Self::startUnlockRoot, Mark::Required);
    d.Field("unlockingRoot", &Self::unlockingRoot, Mark::Required);
    d.Field("queuingRoot", &Self::queuingRoot, Mark::Required);
    d.Field("readyRoot", &Self::readyRoot, Mark::Required);
    d.Field("ChestIcon", &Self::ChestIcon, Mark::Required);
    d.Field("chestIconAnimation", &Self::chestIconAnimation, Mark::Required);
    // Not marked as required: without images the loop over the stars in SetVisualState has nothing
    // to do.
    d.Field("chestTokenStarImages", &Self::chestTokenStarImages);
    d.Field("activeStar", &Self::activeStar, Mark::Required);
    d.Field("emptyStar", &Self::emptyStar, Mark::Required);
    d.Field("chestTimeText", &Self::chestTimeText, Mark::Required);
    d.Field("timerText", &Self::timerText, Mark::Required);
    d.Field("queueTimerText", &Self::queueTimerText, Mark::Required);
    d.Field("diamondCostText", &Self::diamondCostText, Mark::Required);
    d.Field("adTitleText", &Self::adTitleText, Mark::Required);
    d.Field("openNowHcGroup", &Self::openNowHcGroup, Mark::Required);
    d.Field("openNowAdGroup", &Self::openNowAdGroup, Mark::Required);
    d.Field("tapToOpenIndicator", &Self::tapToOpenIndicator, Mark::Required);
    d.Field("tapToText", &Self::tapToText, Mark::Required);
    d.Field("tapToUnlockLocalizationKey", &Self::tapToUnlockLocalizationKey);
    d.Field("tapToQueueLocalizationKey", &Self::tapToQueueLocalizationKey);
    d.Field("idleAnimationDelay", &Self::idleAnimationDelay);
    d.Field("moveEaseType", &Self::moveEaseType);
    d.Field("scaleEaseType", &Self::scaleEaseType);
    d.Field("moveDuration", &Self::moveDuration);
}

void ChestSlotVisualHelper::OnLateFrame() {
    if (currentState != ChestSlotState::UNLOCKING && currentState != ChestSlotState::QUEUED)
        return;
    // Once ready, the state no longer passes the check above, so this switch happens once. The
    // name is handed over again because the default, an empty name, would hide the chest.
    if (RemainingTime() < 0)
        SetVisualState(ChestSlotState::READY, currentChestName);
    else
        ShowCountdown();
}

void ChestSlotVisualHelper::OnDisable() {
    // Its player has stopped, so the next showing must start it again.
    currentClip = {};
}

void ChestSlotVisualHelper::SetVisualState(ChestSlotState state, const std::string& chestName, int chestTokens) {
    using enum ChestSlotState;
    currentState = state;
    const std::pair<ChestSlotState, Ref<SceneObject>> views[] = {
        {EMPTY, emptyRoot},         {FILLING, fillingRoot}, {START_UNLOCK, startUnlockRoot},
        {UNLOCKING, unlockingRoot}, {QUEUED, queuingRoot},  {READY, readyRoot}};
    // One view is on at a time; a new state needs its own pair in the list, or the slot would show
    // none.
    for (const auto& [each, view] : views)
        view->SetActive(each == state);

    currentChestName = chestName;
    // The icon goes by the name and not by the state, so a caller that leaves the name out hides
    // the chest.
    ChestIcon->object->SetActive(!chestName.empty());
    if (!chestName.empty())
        ChestIcon->SetSprite(ChestManager::Instance()->GetChestSprite(chestName));
    // With three images and two tokens, stars 0 and 1 are lit and star 2 is empty. The default of
    // 0 tokens empties them all.
    for (int star = 0; star < std::ssize(chestTokenStarImages); ++star)
        chestTokenStarImages[star]->SetSprite(star < chestTokens ? activeStar : emptyStar);
    // This comes last because it reads the new currentState. canOpen is still that of the last
    // SetCanOpen, which picks the clip again when it is called.
    PlayChestAnimation();
}

void ChestSlotVisualHelper::SetChestWaitTime(int seconds) {
    constexpr int longestWithSeconds = 90;
    // Kept for ShowCountdown too, where it caps the time of a queued chest.
    waitTime = seconds;
    chestTimeText->SetText(
        NetUtils::HumanTimeVerbose(static_cast<float>(seconds), false, false, false, seconds <= longestWithSeconds));
}

double ChestSlotVisualHelper::RemainingTime() const {
    // Taken from the clock and not added up over frames, so it stays right after the slot has been
    // inactive.
    return (CanOpenTime - Time::UtcNow()).TotalSeconds();
}

int ChestSlotVisualHelper::GetDiamondPrice() const {
    return BackendChest::EarlyOpeningPrice(CanOpenTime);
}

void ChestSlotVisualHelper::ShowCountdown() {
    // A queued chest's time only begins to run when the one before it is done.
    const bool isQueued = currentState == ChestSlotState::QUEUED;
    // CanOpenTime of a queued chest can lie further off than its own wait. With a wait of 3600
    // seconds and 5000 left, the text stands at 3600 until less than that is left, then falls.
    // waitTime starts at 0, so without SetChestWaitTime the text would be held at zero.
    const double seconds = isQueued ? std::min<double>(RemainingTime(), waitTime) : RemainingTime();
    (isQueued ? queueTimerText : timerText)->SetText(NetUtils::HumanTime(static_cast<float>(seconds), false));
    RichTextExtensions::SetCurrencyText(*diamondCostText, GetDiamondPrice());
    ShowChoices();
}

void ChestSlotVisualHelper::ShowChoices() {
    constexpr double cycleGroupsTime = 3, fadeTime = 0.3;
    // One turn lasts 6 seconds: the price shows in the first half, the advertisement in the
    // second, and each half begins with a fade of 0.3 seconds. At 0.15 both stand at 0.5, at 1 the
    // price is alone, at 4 the advertisement is. The shared clock keeps all slots in step.
    const double turn = std::fmod(Time::Now(), 2 * cycleGroupsTime);
    const float shown = Clamp01(static_cast<float>(std::fmod(turn, cycleGroupsTime) / fadeTime));
    // Without a ticket or an advertisement that can be earned from, the price stays fully visible
    // and nothing alternates.
    const bool isOffered = User::Me()->GetBalance(Currency::chestTickets) > 0 && AdManager::CanEarnReward();
    openNowAdGroup->alpha = !isOffered ? 0 : turn < cycleGroupsTime ? 1 - shown : shown;
    openNowHcGroup->alpha = 1 - openNowAdGroup->alpha;
    // The limit is the popup's own, so slot and popup promise the same: with 1799 seconds left an
    // advertisement opens the chest, with 1800 it halves the time.
    adTitleText->SetText(RemainingTime() < EarlyChestPopup::secondsOpenedByAd ? Texts::Of("CHEST_SLOT_OPEN") : "-50%");
}

void ChestSlotVisualHelper::SetCanOpen(bool someUnlocking, bool someQueueing) {
    // A free timer is enough for anyone. While one runs, a tap can only queue the chest, which
    // takes an active pass and an empty queue.
    canOpen = !someUnlocking || (ZestPassManager::IsZestPassActive() && !someQueueing);
    tapToText->SetText(Texts::Of(someUnlocking ? tapToQueueLocalizationKey : tapToUnlockLocalizationKey));
    // During the first cup the guide does the inviting.
    ShowTapHint(canOpen && currentState == ChestSlotState::START_UNLOCK && !MenuTutorialController::FtueGatesActive());
    PlayChestAnimation();
}

void ChestSlotVisualHelper::ShowTapHint(bool isShown) {
    constexpr float usualDelay = 0.5f;
    constexpr Vec3 aboveSlot{0, 80.9f, 0};
    // The hint is set again whenever the slots are refreshed; without this check its entrance
    // would start over each time.
    if (isShown == tapToOpenIndicator->ActiveSelf())
        return;
    // A tween still under way from an earlier showing would go on moving the hint against the new
    // one.
    Tween::CancelAll(tapToOpenIndicator);
    tapToOpenIndicator->SetActive(isShown);
    if (!isShown)
        return;
    tapToOpenIndicator->transform->SetLocalPosition(Vec3::zero);
    // The hint is active from here on, but a scale of zero keeps it unseen until the wait below is
    // over.
    tapToOpenIndicator->transform->SetLocalScale(Vec3::zero);
    Tween::Sequence()
        .Wait(arrival.Running() ? idleAnimationDelay : usualDelay)
        .Then(Tween::MoveLocal(tapToOpenIndicator, aboveSlot, moveDuration, moveEaseType))
        .With(Tween::Scale(tapToOpenIndicator, Vec3::one, moveDuration, scaleEaseType))
        .Run();
}

void ChestSlotVisualHelper::PlaySpawnAnimation() {
    // A second drop replaces the first; two routines at once would raise onChestLanded twice.
    Stop(arrival);
    arrival = Start(Arrive());
}

Routine ChestSlotVisualHelper::Arrive() {
    constexpr float landingTime = 1.16f;
    // Forgets the last clip, or Play would skip the drop if the same clip was the last one
    // started.
    currentClip = {};
    Play("ChestSlotSpawn", false);
    co_await Seconds(landingTime);
    onChestLanded.Raise();
    // The rest of the delay, counted from the start of the drop: 2 - 1.16 = 0.84 seconds with the
    // default.
    co_await Seconds(idleAnimationDelay - landingTime);
    // Must be cleared before the next call, which leaves the clip alone while the arrival runs.
    arrival = {};
    PlayChestAnimation();
}

// The order of the cases matters: an unlocking or ready chest takes its clip even in the middle of
// an arrival, while idle and rest wait until the drop is over.
void ChestSlotVisualHelper::PlayChestAnimation() {
    if (currentState == ChestSlotState::UNLOCKING)
        Play("ChestSlotActive", true);
    else if (currentState == ChestSlotState::READY)
        Play("ChestSlotReady", true);
    else if (arrival.Running())
        return;
    else if (currentState == ChestSlotState::START_UNLOCK && canOpen)
        Play("ChestSlotIdle", true);
    else
        // Merely stopping would leave the chest in the middle of a hop.
        Play("ChestSlotRest", false);
}

/// The slots are filled anew each second, which must not restart what is playing.
void ChestSlotVisualHelper::Play(std::string_view clip, bool loops) {
    // Stores the new clip and compares the old one in a single step. currentClip is only a view,
    // so callers must pass text that outlives it, as the string literals here do.
    if (std::exchange(currentClip, clip) == clip)
        return;
    chestIconAnimation->loop = loops;
    chestIconAnimation->Play(std::string(clip));
}
