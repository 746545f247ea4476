#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "ui/tutorial/MenuTutorial.h"

class AnimatedButton;
class MenuTutorialLayer;
class TutorialUITarget;

/// Leads a new player through the menus, one control at a time, and goes with the menu's scene. Whenever the screen
/// changes or a popup closes it starts the newest tutorial of the queue. A player who is not on a step's screen gets
/// a guide step, which points at the way there.
class MenuTutorialController : public SingletonBehaviour<MenuTutorialController> {
public:
    /// Each tells the tutorial's id.
    static inline Event<std::string> OnMenuTutorialOpened, OnMenuTutorialClosed;
    /// Each tells the step's id. Guide steps raise neither.
    static inline Event<std::string> OnMenuTutorialStepStart, OnMenuTutorialStepEnd;

    /// The home screen sets it as it opens: the number of the first cup's chest that waits in the first slot,
    /// `readyFtueChest` for one that can be opened, or 0.
    static inline int nextFtueChest = 0;
    static constexpr int readyFtueChest = 5;
    /// The career's first level has been won.
    static inline bool startCareerTutorial = false;
    /// The part selector is to show its hint, once.
    static inline bool equipPopupTutorial = false;

    static void Describe(Description<MenuTutorialController>& d);
    /// Most of the menu is locked until the first cup is finished.
    static bool FtueGatesActive();
    /// More than three levels of the career's first cup are won.
    static bool IsTrainingCompleted();
    /// Also outside the menu. It starts at the next check.
    static void QueueTutorial(const std::string& id, bool refreshNext = true);
    /// Unless the key tells that it has been queued on this device before.
    static void QueueOnce(const std::string& id, std::string_view settingsKey);
    static void DequeueTutorial(const std::string& id, bool refreshNext = true);
    static bool IsRunning(std::string_view id);

    bool DontDestroy() const override { return false; }
    void OnAwake() override;
    void OnFrame() override;
    void OnDestroy() override;

    bool IsTutorial() const { return currentTutorial != nullptr; }
    /// A step shows, or is about to.
    bool IsTutorialStep() const { return shownStep != nullptr; }
    /// Of the running tutorial, or else of the last.
    const std::string& CurrentTutorialID() const { return currentTutorialID; }
    /// Null while no tutorial runs.
    const TutorialStep* CurrentStep() const;
    /// Null for an unknown id.
    const MenuTutorial* GetTutorial(std::string_view id) const;
    /// Whether the tutorial keeps the player from this object, so that no key may press it either.
    bool IsBlocked(const SceneObject& control) const;

    /// Starts what is queued, and shows the step or the way to it.
    void CheckTutorials(bool fromMenuChange = false);
    /// The same at the end of the frame, for a screen that is only just opening: the ways on from it aren't there yet.
    void CheckOnceLaidOut();
    /// Takes the place of a running one. The next check shows it.
    void StartTutorial(std::string_view id);
    void CompleteTutorialStep(bool disableElements = true, bool checkForNextStep = true);
    /// Hides the step. The next check shows it again.
    void InterruptTutorialStep();
    void EndTutorial(bool queueNext);
    /// Ends the tutorial, whatever step it is at, and goes on to the next.
    void OnCloseButton();

    /// The back key presses the back button if the hand points at it. True if the menu is to leave the key alone.
    bool TakeBackKey();

    /// For a screen that opens: during the first cup it is covered, and only the way back is left. True if so.
    bool CheckMenuLockedTutorial();
    /// Teaches what `nextFtueChest` tells.
    void LeagueChestTutorial();
    /// During the first cup, points at the race button when nothing else is to be done at home.
    void CheckLeagueReminderTutorial();
    /// Starts that reminder whatever else is to be done. The next check shows it.
    void LeagueStartTutorial();
    void OpenGarageFromChestView();
    void OpenShopTutorial();

    std::vector<MenuTutorial> Tutorials;
    /// A `TutorialUITarget` that fills its parent, for controls that are made in code.
    Ref<SceneObject> TutorialTargetTemplate;

private:
    const MenuTutorial* NextTutorial();
    void RefreshNextTutorial();
    const MenuTutorial* GetNextValidTutorial(const std::string& id) const;
    static bool IsValidTutorial(const MenuTutorial& tutorial);

    bool IsShownStepCompletedBy(const std::string& menuState) const;
    void GuideToCurrentStep(const std::string& menuState);
    /// A guide shows the way, but only a locked screen leaves no other.
    void ShowGuideStep(const std::string& id, const Ref<AnimatedButton>& overrideTarget = {}, bool isForced = false);
    void ActivateTutorialStep(const TutorialStep& step, const Ref<AnimatedButton>& overrideTarget = {});
    Routine ShowStep(Ref<AnimatedButton> overrideTarget);
    void AimAtTarget(const Ref<AnimatedButton>& overrideTarget);
    bool IsGuideStep() const { return shownStep == &genericGuideStep; }
    bool IsForced(const TutorialStep& step) const;
    void OnTargetPressed();
    void ReleaseTarget();
    void HideStep();

    void OnMenuStateChanged(const std::string& menuState);
    static void OnChestCollected(const std::string& chestName);
    static void QueueOwedTutorial();
    void OnChestOpen(const std::string& chestName);
    void StartOnThisScreen(std::string id, float delay, bool showsAtOnce = true);
    std::string TakeLeagueReminder();
    void ActivateOpenFirstChestTutorial(const std::string& closedID);
    Routine WaitForChest();
    Routine ShowViewLocked();
    void StopWaiting();

    /// Serves for all guide steps.
    TutorialStep genericGuideStep;
    /// Shown while the first chest unlocks.
    TutorialStep chestWaitStep;
    /// Steps whose `ForceButton` counts although their path is more than the screen that is open.
    std::vector<std::string> forceButtonSteps;
    Ref<MenuTutorialLayer> layer;

    const MenuTutorial* currentTutorial = nullptr;
    const MenuTutorial* nextTutorial = nullptr;
    std::string currentTutorialID;
    std::size_t currentStepIndex = 0;
    const TutorialStep* shownStep = nullptr;
    Ref<TutorialUITarget> target;
    Ref<AnimatedButton> targetButton;
    bool hasFoundTarget = false;
    bool lockTutorialCheck = false;
    bool leagueReminderHasText = false;
    RoutineHandle stepRoutine;
    /// Blocks the screen until a tutorial starts on it.
    RoutineHandle waiting;
};
