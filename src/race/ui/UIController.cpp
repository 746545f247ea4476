/*
 * Sets up and drives the display of a race: it picks what to show by game type and career level,
 * binds the widgets to a kart, and passes race events on to them. OnCreate looks up helpers that
 * later calls rely on, OnStart subscribes to lap and time events and lays out the roots, and
 * SetKart supplies the kart that the late frame work waits for. Hits dealt by the player are
 * collected as they are reported and shown in the next OnFrame. Tutorials open through a routine,
 * after a delay.
 */
#include "race/ui/UIController.h"

#include "core/InvokeHelper.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/TrackMirroringController.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/SteeringTutorialHelper.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/tutorials/WeaponTutorialHelper.h"
#include "race/ui/BatteryDisplay.h"
#include "race/ui/LapDisplayController.h"
#include "race/ui/MinimapController.h"
#include "race/ui/PositionUIController.h"
#include "race/ui/RaceIntroController.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/UIHitController.h"
#include "race/ui/UITimerIndicator.h"
#include "ui/settings/SettingsManager.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/objects/TargetLockController.h"

namespace {

// The first three races of a new player, counted through all cups. Each brings some more of the display.
constexpr int firstLesson = 32;
constexpr int secondLesson = 33;
constexpr int thirdLesson = 34;

constexpr float steeringDeadZone = 0.1f;

// The GHOST type counts as watching, which keeps the reset button, the arrows and the emotes
// hidden.
bool IsWatching() {
    return GameManager::gameType == GameType::GHOST;
}

} // namespace

void UIController::Describe(Description<UIController>& d) {
    d.Field("displayGroup", &UIController::displayGroup);
    d.Field("gameUi", &UIController::gameUi, Mark::Required);
    d.Field("customizationMenu", &UIController::customizationMenu, Mark::Required);
    d.Field("normalRoot", &UIController::normalRoot, Mark::Required);
    d.Field("timerRoot", &UIController::timerRoot, Mark::Required);
    d.Field("topRight", &UIController::topRight);
    d.Field("countNumber", &UIController::countNumber);
    d.Field("resetButton", &UIController::resetButton, Mark::Required);
    d.Field("resetNotice", &UIController::resetNotice, Mark::Required);
    d.Field("exitButton", &UIController::exitButton, Mark::Required);
    d.Field("weaponButton", &UIController::weaponButton, Mark::Required);
    d.Field("emoteRoot", &UIController::emoteRoot, Mark::Required);
    d.Field("tips", &UIController::tips, Mark::Required);
    d.Field("ControlLeft", &UIController::ControlLeft, Mark::Required);
    d.Field("ControlRight", &UIController::ControlRight, Mark::Required);
    d.Field("leftIndicator", &UIController::leftIndicator, Mark::Required);
    d.Field("rightIndicator", &UIController::rightIndicator, Mark::Required);
    d.Field("indicatorColorActive", &UIController::indicatorColorActive);
    d.Field("indicatorColorDisabled", &UIController::indicatorColorDisabled);
    d.Field("useTiltControls", &UIController::useTiltControls);
    d.Field("weaponImage", &UIController::weaponImage, Mark::Required);
    d.Field("weaponUsesText", &UIController::weaponUsesText, Mark::Required);
    d.Field("battery", &UIController::battery, Mark::Required);
    d.Field("positionController", &UIController::positionController, Mark::Required);
    d.Field("placementCanvasGroup", &UIController::placementCanvasGroup, Mark::Required);
    d.Field("placementFadeDistance", &UIController::placementFadeDistance);
    d.Field("finalLapIndicator", &UIController::finalLapIndicator);
    d.Field("timeAddedIndicator", &UIController::timeAddedIndicator);
    d.Field("wrongWayElements", &UIController::wrongWayElements, Mark::Required);
    d.Field("onlineRoot", &UIController::onlineRoot, Mark::Required);
    d.Field("uiHitController", &UIController::uiHitController, Mark::Required);
    d.Field("targetLockController", &UIController::targetLockController);
    d.Field("uiTimer", &UIController::uiTimer, Mark::Required);
    d.Field("uiRange", &UIController::uiRange, Mark::Required);
    d.Field("tutorialHelper", &UIController::tutorialHelper, Mark::Required);
    d.Field("steeringTutorialHelper", &UIController::steeringTutorialHelper, Mark::Required);
    d.Field("RaceTutorialText", &UIController::RaceTutorialText, Mark::Required);
    d.Method("OnContinueButton", &UIController::OnContinueButton);
    d.Method("OnResetButton", &UIController::OnResetButton);
    d.Method("RestartButton", &UIController::RestartButton);
    d.Method("ExitButton", &UIController::ExitButton);
    d.Method("OnItemButton", &UIController::OnItemButton);
}

void UIController::OnCreate() {
    instance = this;
    // Stays off until EnableResetOnStart.
    resetButton->SetActive(false);
    SetShown(*weaponButton->Get<CanvasGroup>(), false);
    // Inactive objects are searched too, since a helper that is switched off would otherwise not
    // be found.
    WeaponTutorial = InChildren<WeaponTutorialHelper>(Inactive::Include);
    Vignette = InChildren<RaceVignette>(Inactive::Include);
}

void UIController::OnStart() {
    LapCheck::OnFinishedLap.Add(this, &UIController::OnFinishedLap);
    RaceController::OnTimeAdded.Add(this, &UIController::OnTimeAdded);
    if (IsCareerLevel(GameManager::gameType))
        SetUpCareerLevel();
    LayOutForGameType();
}

void UIController::OnFrame() {
    // The exchange hands the count over and zeroes it in one go. Three hits since the last frame
    // give one banner with a count of 3, which names the last target and weapon.
    if (fragCount > 0)
        uiHitController->ShowFrag(*fragUser, fragWeapon, std::exchange(fragCount, 0));
}

void UIController::OnLateFrame() {
    // lapCheck is empty until SetKart, which also sets the physicsSettings that the arrows read,
    // so this one test covers both.
    if (useTiltControls || !lapCheck)
        return;
    HighlightArrows();
    FadeArrows();
    FadePlacementNearGoal();
}

// Binds the display to the player's kart. The battery controller, the weapon controller and the
// lap check are used here without a test, so the kart has to carry them.
void UIController::SetKart(const Ref<SceneObject>& kart) {
    physicsSettings = kart->Get<KartPhysicsSettings>();
    lapCheck = kart->Get<LapCheck>();
    steeringTutorialHelper->SetTarget(kart);
    InChildren<MinimapController>(Inactive::Include)->target = kart->transform;
    battery->SetBattery(*kart->Get<KartBatteryController>());

    kart->Get<WeaponController>()->OnWeaponChanged.Add(this, &UIController::OnWeaponChanged);
    lapCheck->OnPositionChanged.Add(this, &UIController::OnPositionChanged);
    // This event is static, unlike the two above that belong to the kart's own components, so
    // OnTakeDamage has to sort out whether the player is concerned.
    DamageController::OnTakeDamage.Add(this, &UIController::OnTakeDamage);
}

void UIController::ShowUI(const RaceIntroTutorial* tutorial) {
    if (uiVisible)
        return;
    uiVisible = true;
    SetShown(*displayGroup, true);
    wrongWayElements->SetActive(false);
    emoteRoot->SetActive(VanityActionManager::CanShowEmotes() && !IsWatching());
    // Has to follow the emote line above, because it may switch the emotes off again; the other
    // way round they would come back during the first lessons.
    HideWhatIsNotYetTaught();

    const Setting* minimap = SettingsManager::GetSetting("SHOW_MINIMAP");
    // A setting that can't be found counts as on, so the minimap is then shown.
    InChildren<MinimapController>(Inactive::Include)->object->SetActive(!minimap || minimap->ToggleValue());
    if (tutorial && !tutorial->TutorialID.empty())
        OpenTutorial(tutorial->TutorialID, 0.05f);
}

void UIController::HideUI() {
    // Lets the next ShowUI go through its whole setup again instead of returning early.
    uiVisible = false;
    SetShown(*displayGroup, false);
}

// Alpha alone would leave invisible buttons that still take presses, so pointer blocking and
// interaction are switched along with it.
void UIController::SetShown(CanvasGroup& group, bool shown) {
    group.alpha = shown ? 1 : 0;
    group.blocksPointer = shown;
    group.SetInteractable(shown);
}

void UIController::SetGameUiActive(bool active) {
    gameUi->SetActive(active);
}

void UIController::SetCustomizationMenuActive(bool active) {
    customizationMenu->SetActive(active);
}

void UIController::OpenTutorial(std::string tutorialID, float delay) {
    // The race state is tested at the time of the request, before the delay, and not again when
    // the delay ends.
    if (RaceController::Instance()->raceState != RaceState::FINISHED)
        Start(OpenTutorialLater(std::move(tutorialID), delay));
}

void UIController::EnableResetOnStart() {
    resetButton->SetActive(!IsWatching());
    if (GameManager::IsRestartLocked())
        resetNotice->SetKey("UI_HOLD_TO_RESET");
}

// The layout for watching uses this as well. It deactivates the weapon button's object, so a later
// OnWeaponChanged, which touches just the button's group, can't bring it back.
void UIController::DisableUIOnEnd() {
    weaponButton->SetActive(false);
    resetButton->SetActive(false);
}

void UIController::EnableArrows() {
    const Setting* control = SettingsManager::GetSetting("CONTROL_TYPE");
    // Without a control setting the arrows are shown, as if buttons had been chosen.
    const bool shown = !IsWatching() && (!control || control->IsSelected("SETTINGS_OPTIONS_CONTROL_TYPE_BUTTONS"));
    ControlLeft->SetActive(shown);
    ControlRight->SetActive(shown);
}

void UIController::DisableArrows() {
    ControlLeft->SetActive(false);
    ControlRight->SetActive(false);
}

void UIController::DisableStartBoost() {
    GetStartBoostController()->Hide();
}

// Looked up anew at each call and among inactive objects too, so that it can be found while it is
// hidden.
Ref<StartBoostController> UIController::GetStartBoostController() const {
    return InChildren<StartBoostController>(Inactive::Include);
}

void UIController::ActivateWrongWayElements(bool active) {
    wrongWayElements->SetActive(active);
}

void UIController::SetTimerIndicator(float timer) {
    // The parent is switched rather than the indicator alone, so whatever else stands under it
    // comes and goes with it.
    uiTimer->object->Parent()->SetActive(true);
    uiTimer->Set(timer);
}

void UIController::DisableTimerIndicator() {
    uiTimer->object->Parent()->SetActive(false);
}

void UIController::SetRangeIndicator(float timer, float start, float end) {
    // Activated before Set, because enabling the indicator switches its pointer on, and Set then
    // places the pointer and restarts the round.
    uiRange->object->Parent()->SetActive(true);
    uiRange->Set(timer, start, end);
}

void UIController::DisableRangeIndicator() {
    uiRange->object->Parent()->SetActive(false);
}

void UIController::PlayLightningPickupAnimation() {
    battery->PlayLightningPickupAnimation();
}

void UIController::OnChargeReceived() {
    battery->OnChargeReceived();
}

void UIController::OnChargeLost() {
    battery->OnChargeLost();
}

void UIController::OnDriftPartChargeReceived() {
    battery->OnDriftPartChargeReceived();
}

void UIController::OnItemButton() {
    // The lap check serves as the way to the player's kart, which carries both components. SetKart
    // must have run before the button can be used.
    lapCheck->Get<WeaponController>()->TryUseWeapon();
}

void UIController::SetUpCareerLevel() {
    // A career race may have no level set, hence the first test.
    if (GameManager::careerLevel && GameManager::careerLevel->disableStartBoost)
        DisableStartBoost();
    isFirstCareerLevel = LevelManager::Instance()->IsFtueLevel();
    // A second listener on the same event, next to OnFinishedLap. It takes itself off after its
    // first call.
    if (isFirstCareerLevel)
        LapCheck::OnFinishedLap.Add(this, &UIController::RevealAfterFirstLap);
}

void UIController::LayOutForGameType() {
    const GameType type = GameManager::gameType;
    const bool isOnline = type == GameType::MULTIPLAYER;
    // These three types get the root about places, and every other type gets the timer root; the
    // two are never on together.
    const bool isAboutPlaces = isOnline || type == GameType::SINGLE_PLAYER || type == GameType::CAREER;
    normalRoot->SetActive(isAboutPlaces);
    timerRoot->SetActive(!isAboutPlaces);
    onlineRoot->SetActive(isOnline);
    exitButton->SetActive(!isOnline && !FtueCupController::Instance()->IsFtueCupRace());

    if (IsWatching()) {
        DisableUIOnEnd();
        DisableArrows();
        tips->SetActive(false);
        battery->SetEnabled(false);
        SetEnabled(false);
    }
}

// Each lesson hides less than the one before it. Level 32 loses the emotes, the battery, the
// weapon button and the places, 33 loses the emotes and the battery, and 34 just the emotes.
// Levels outside 32 to 34 are left as they are.
void UIController::HideWhatIsNotYetTaught() {
    const int level = LevelManager::Instance()->GetCurrentCareerLevelID();
    if (level < firstLesson || level > thirdLesson)
        return;
    emoteRoot->SetActive(false);
    if (level <= secondLesson)
        battery->object->SetActive(false);
    if (level == firstLesson) {
        // Comes back in AdvanceWeaponTutorial, with the first weapon change.
        weaponButton->SetActive(false);
        // Made transparent rather than inactive; RevealAfterFirstLap sets the alpha back to 1.
        normalRoot->Get<CanvasGroup>()->alpha = 0;
    }
}

void UIController::HighlightArrows() {
    // The arrows go by the picture, in which a mirrored track turns the other way.
    const float steering = physicsSettings->SteerInput * (TrackMirroringController::Instance()->mirrored ? -1 : 1);
    // On a mirrored track an input of 0.5 becomes -0.5 and lights the left arrow. From -0.1 to 0.1
    // both keep the disabled colour, so slight steering lights neither.
    leftIndicator->SetColor(steering < -steeringDeadZone ? indicatorColorActive : indicatorColorDisabled);
    rightIndicator->SetColor(steering > steeringDeadZone ? indicatorColorActive : indicatorColorDisabled);
}

void UIController::FadeArrows() {
    constexpr float fadeTime = 0.4f;
    // A pointer brings the arrows back, and steering by other means sends them away. If neither
    // happens the last decision stands, so the arrows don't return each time the player drives
    // straight.
    if (Input::LastUsed() == InputKind::Pointer)
        areArrowsNeeded = true;
    else if (physicsSettings->SteerInput != 0)
        areArrowsNeeded = false;
    // While the steering tutorial is guiding, the arrows stay wanted whatever the input is.
    const float wanted = areArrowsNeeded || steeringTutorialHelper->IsGuiding() ? 1 : 0;
    // The exact comparison works because MoveTowards stops on the target and doesn't overshoot it.
    // It spares the group lookups once the fade is done.
    if (arrowAlpha == wanted)
        return;
    // A whole fade takes 0.4 seconds of real time: a frame of 0.02 seconds moves the alpha by
    // 0.05.
    arrowAlpha = MoveTowards(arrowAlpha, wanted, Time::RealDelta() / fadeTime);
    for (const Ref<SceneObject>& arrow : {ControlLeft, ControlRight})
        arrow->Get<CanvasGroup>()->alpha = arrowAlpha;
}

void UIController::FadePlacementNearGoal() {
    if (placementFaded || !RaceController::Instance()->HasStarted() ||
        lapCheck->GetDistanceToGoal() > placementFadeDistance)
        return;
    // Never cleared again, so the fade starts once per controller. Without the flag a new one
    // would begin in each frame within the distance.
    placementFaded = true;
    Get<Tessaly::ActionHandler>()->FadeTo(placementCanvasGroup->object, 0, 1);
}

// Drops a banner in from 200 above, lets it rest, then sends it back up and switches it off. The
// 1.3 seconds of delay run alongside the way in, which takes 0.5, so the banner rests for about
// 0.8.
void UIController::ShowBanner(const Ref<SceneObject>& banner) {
    using enum Tessaly::EasingType;
    constexpr Vec3 above{0, 200, 0};
    Tessaly::ActionHandler& actions = *banner->Get<Tessaly::ActionHandler>();
    // If the banner is still on show it starts over, and the earlier disable can't cut the new
    // showing short.
    actions.ClearActions();
    banner->SetActive(true);
    // Building a step with a given start also puts the banner there, so the way in is built last.
    actions.Delay(1.3f)->MoveTo(banner, Vec3::zero, above, 0.5f, SINE_OUT)->Disable(banner);
    actions.MoveTo(banner, above, Vec3::zero, 0.5f, BOUNCE_OUT);
}

// The ID is taken by value, since the routine goes on after the caller has returned and a
// reference might no longer be valid.
Routine UIController::OpenTutorialLater(std::string tutorialID, float delay) {
    co_await Seconds(delay);
    // This one lesson belongs to the weapon tutorial; other IDs go to the general helper, which is
    // switched on first.
    if (tutorialID == "WEAPON_SLOWMO") {
        WeaponTutorial->ShowVignette();
    } else {
        tutorialHelper->object->SetActive(true);
        tutorialHelper->ShowTutorial(tutorialID);
    }
}

// Takes the weapon lesson through two steps at weapon changes on the first career level. While
// FirstWeapon is set, a call clears it and brings up the button; a later call without a weapon
// marks the first one as consumed and ends the tutorial. Once both flags have changed, further
// calls do nothing.
void UIController::AdvanceWeaponTutorial(bool hasWeapon) {
    if (WeaponTutorial->FirstWeapon) {
        WeaponTutorial->FirstWeapon = false;
        weaponButton->SetActive(true);
        InvokeHelper::Invoke(
            [tutorial = WeaponTutorial] {
                // The call comes 0.45 seconds later, when the tutorial may be gone. The lambda
                // holds its own reference and doesn't need this controller.
                if (tutorial)
                    tutorial->ToggleHighlight(true);
            },
            0.45f);
    } else if (!WeaponTutorial->FirstWeaponConsumed && !hasWeapon) {
        WeaponTutorial->FirstWeaponConsumed = true;
        WeaponTutorial->EndTutorial();
    }
}

void UIController::OnFinishedLap(const Ref<LapCheck>& kart) {
    // Laps of other karts are reported here too, so the banner depends on whose lap it was.
    if (kart->IsMe() && kart->IsFinalLap())
        ShowBanner(finalLapIndicator);
}

void UIController::RevealAfterFirstLap(const Ref<LapCheck>&) {
    // Comes off at once, so that later laps don't repeat the reveal.
    LapCheck::OnFinishedLap.Remove(this, &UIController::RevealAfterFirstLap);
    normalRoot->Get<CanvasGroup>()->alpha = 1;
    // The lap display is brought up to date from the kart bound in SetKart.
    normalRoot->InChildren<LapDisplayController>(Inactive::Include)->OnLapCompleted(lapCheck);
}

void UIController::OnTimeAdded(float) {
    ShowBanner(timeAddedIndicator);
}

void UIController::OnPositionChanged(int position, int) {
    positionController->SetPosition(position);
}

void UIController::OnWeaponChanged(const Ref<WeaponDef>& weapon, int phase, int usesLeft) {
    // Changes the group and leaves the object's active state to the lessons and to DisableUIOnEnd.
    // The button can be seen just when both allow it.
    SetShown(*weaponButton->Get<CanvasGroup>(), static_cast<bool>(weapon));
    weaponImage->object->SetActive(static_cast<bool>(weapon));
    // Any phase but 0 takes the second icon. Without a weapon the former sprite stays on the
    // image, which is inactive by then.
    if (weapon)
        weaponImage->SetSprite(phase != 0 ? weapon->phase2Icon : weapon->weaponIcon);
    // A single use needs no number: 0 or 1 gives an empty text, 3 gives "x3".
    weaponUsesText->SetText(usesLeft < 2 ? "" : "x" + std::to_string(usesLeft));
    if (isFirstCareerLevel)
        AdvanceWeaponTutorial(static_cast<bool>(weapon));
}

void UIController::OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID) {
    // Damage with these IDs brings up no banner, even when both players are found.
    const bool isNobodysDoing = weaponID == "NONE" || weaponID == "MINECART" || weaponID == "AXE";
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    const std::shared_ptr<Player> shooter = room->GetPlayer(shooterID);
    const std::shared_ptr<Player> target = room->GetPlayer(targetID);
    if (isNobodysDoing || !shooter || !target)
        return;

    // The target is tested first, so a player hit by their own weapon sees a hit taken, and it
    // isn't counted among the hits dealt.
    if (target->IsMe) {
        uiHitController->ShowHit(*shooter->User, weaponID);
    } else if (shooter->IsMe) {
        // Just noted here and shown by OnFrame, because a banner for each hit would restart the
        // one before it.
        ++fragCount;
        fragUser = target->User;
        fragWeapon = weaponID;
    }
}
