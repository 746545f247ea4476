#pragma once

#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <memory>
#include <string>

class BatteryDisplay;
class CanvasGroup;
class Image;
class KartPhysicsSettings;
class LapCheck;
class LocalizedText;
class PositionUIController;
class RaceVignette;
class StartBoostController;
class StartBoostFeedback;
class SteeringTutorialHelper;
class TargetLockController;
class Text;
class TutorialHelper;
class UIHitController;
class UIRangeIndicator;
class UITimerIndicator;
class WeaponDef;
class WeaponTutorialHelper;
struct RaceIntroTutorial;
class User;

/// The root of the race display. It lays the display out for the kind of race, binds it to the player's kart, and is
/// what the rest of the game talks to. Its buttons only raise events: others decide what they mean.
class UIController : public Component {
public:
    static void Describe(Description<UIController>& d);
    /// Empty outside races.
    static const Ref<UIController>& Instance() { return instance; }

    /// A group that is hidden so still runs, but neither pointers nor keys reach its buttons.
    static void SetShown(CanvasGroup& group, bool shown);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;

    void SetKart(const Ref<SceneObject>& kart);
    /// Does nothing while the display is shown.
    void ShowUI(const RaceIntroTutorial* tutorial = nullptr);
    void HideUI();
    void SetGameUiActive(bool active);
    void SetCustomizationMenuActive(bool active);
    void OpenTutorial(std::string tutorialID, float delay);

    void EnableResetOnStart();
    void DisableUIOnEnd();
    /// They stay hidden for those who steer by tilting or only watch.
    void EnableArrows();
    void DisableArrows();
    void DisableStartBoost();
    Ref<StartBoostController> GetStartBoostController() const;
    void ActivateWrongWayElements(bool active);

    void SetTimerIndicator(float timer);
    void DisableTimerIndicator();
    void SetRangeIndicator(float timer, float start, float end);
    void DisableRangeIndicator();

    void PlayLightningPickupAnimation();
    void OnChargeReceived();
    void OnChargeLost();
    void OnDriftPartChargeReceived();

    void OnContinueButton() { OnRaceFinishedButton.Raise(); }
    void OnResetButton() { OnRestartButton.Raise(); }
    void RestartButton() { OnRestartButton.Raise(); }
    void ExitButton() { OnExitButton.Raise(); }
    void OnItemButton();

    static inline Event<> OnRaceFinishedButton;
    static inline Event<> OnRestartButton;
    static inline Event<> OnExitButton;

    /// All that the intro hides.
    Ref<CanvasGroup> displayGroup;
    Ref<SceneObject> gameUi, customizationMenu;
    /// For races that are about places, and for those that are about time.
    Ref<SceneObject> normalRoot, timerRoot;
    /// The start's tutorial hides these two.
    Ref<SceneObject> topRight, countNumber;
    Ref<SceneObject> resetButton, exitButton, emoteRoot;
    /// Shown only with a weapon on it.
    Ref<SceneObject> weaponButton;
    /// Says what holding the reset button's key does.
    Ref<LocalizedText> resetNotice;
    /// They tell a new player how to drive.
    Ref<SceneObject> tips;
    Ref<SceneObject> ControlLeft, ControlRight;
    Ref<Image> leftIndicator, rightIndicator;
    Color indicatorColorActive, indicatorColorDisabled;
    bool useTiltControls = false;
    Ref<Image> weaponImage;
    Ref<Text> weaponUsesText;
    Ref<BatteryDisplay> battery;
    Ref<PositionUIController> positionController;
    Ref<CanvasGroup> placementCanvasGroup;
    /// Metres before the finish from which the place is kept a secret.
    float placementFadeDistance = 150;
    Ref<SceneObject> finalLapIndicator, timeAddedIndicator, wrongWayElements;
    /// What only online races show.
    Ref<SceneObject> onlineRoot;
    Ref<UIHitController> uiHitController;
    Ref<TargetLockController> targetLockController;
    Ref<UITimerIndicator> uiTimer;
    Ref<UIRangeIndicator> uiRange;
    Ref<TutorialHelper> tutorialHelper;
    Ref<SteeringTutorialHelper> steeringTutorialHelper;
    Ref<StartBoostFeedback> RaceTutorialText;
    Ref<WeaponTutorialHelper> WeaponTutorial;
    Ref<RaceVignette> Vignette;

private:
    void SetUpCareerLevel();
    void LayOutForGameType();
    void HideWhatIsNotYetTaught();
    void HighlightArrows();
    /// They are for touches and clicks, and in the way of who steers otherwise.
    void FadeArrows();
    void FadePlacementNearGoal();
    void ShowBanner(const Ref<SceneObject>& banner);
    Routine OpenTutorialLater(std::string tutorialID, float delay);
    void AdvanceWeaponTutorial(bool hasWeapon);

    void OnFinishedLap(const Ref<LapCheck>& kart);
    void RevealAfterFirstLap(const Ref<LapCheck>& kart);
    void OnTimeAdded(float seconds);
    void OnPositionChanged(int position, int gained);
    void OnWeaponChanged(const Ref<WeaponDef>& weapon, int phase, int usesLeft);
    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID);

    static inline Ref<UIController> instance;

    Ref<KartPhysicsSettings> physicsSettings;
    Ref<LapCheck> lapCheck;
    bool uiVisible = false;
    bool isFirstCareerLevel = false;
    bool placementFaded = false;
    bool areArrowsNeeded = true;
    float arrowAlpha = 1;

    /// The player's hits since the last frame, and the last of them.
    int fragCount = 0;
    std::shared_ptr<User> fragUser;
    std::string fragWeapon;
};
