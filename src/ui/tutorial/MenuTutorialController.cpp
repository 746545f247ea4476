#include "ui/tutorial/MenuTutorialController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/input/Input.h"
#include "garage/parts/UpgradeMenuController.h"
#include "progression/career/FtueCupController.h"
#include "race/goals/RaceGoalManager.h"
#include "ui/keys/KeyPointer.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialLayer.h"
#include "ui/tutorial/TutorialQueue.h"
#include "ui/tutorial/TutorialUITarget.h"

#include <algorithm>
#include <ranges>

namespace {

constexpr const char* firstKart = "KART_KART";
/// No screen of its own: the garage while it shows the parts.
constexpr const char* partsMenuState = "UPGRADEMENU";

std::string MenuStateForTutorials() {
    const std::string& menuState = MenuStateController::Instance()->CurrentMenuState();
    const Ref<UpgradeMenuController>& parts = UpgradeMenuController::Instance();
    return menuState.ends_with(Menus::garage) && parts && parts->IsShown() ? partsMenuState : menuState;
}

/// The lesson on upgrading ends only once the server has done it.
bool HasUpgraded(const TutorialStep& step) {
    return step.StepID == "UPGRADEBUTTON" &&
           std::ranges::any_of(User::Me()->GetParts(firstKart),
                               [](const BackendPart& part) { return part.GetCurrentLevelUI() > 0; });
}

bool HasAllScreens(const MenuTutorial& tutorial) {
    return std::ranges::all_of(tutorial.Steps, [](const TutorialStep& step) {
        const std::string screen = step.OwnMenuState();
        return screen.empty() || screen == partsMenuState || MenuStateController::HasTemplate(screen);
    });
}

bool HasBars(const MenuStateController& menu) {
    using enum MenuStateItem::MenuStateType;
    const Ref<MenuStateItem> screen = menu.GetMenuState(menu.CurrentMenuState());
    return screen && screen->type != EMPTY && screen->type != NO_TOP_BAR;
}

Ref<AnimatedButton> ButtonThatLeadsTo(const std::string& menuState) {
    for (const Ref<MenuLink>& link : Scenes::FindAll<MenuLink>())
        if (link->menuState == menuState)
            return link->Get<AnimatedButton>();
    return {};
}

} // namespace

void MenuTutorialController::Describe(Description<MenuTutorialController>& d) {
    d.Field("Tutorials", &MenuTutorialController::Tutorials);
    d.Field("genericGuideStep", &MenuTutorialController::genericGuideStep);
    d.Field("chestWaitStep", &MenuTutorialController::chestWaitStep);
    d.Field("forceButtonSteps", &MenuTutorialController::forceButtonSteps);
    d.Field("TutorialTargetTemplate", &MenuTutorialController::TutorialTargetTemplate);
    d.Field("layer", &MenuTutorialController::layer, Mark::Required);
    d.Method("OpenShopTutorial", &MenuTutorialController::OpenShopTutorial);
}

bool MenuTutorialController::FtueGatesActive() {
    return !FtueCupController::Instance()->IsFtueCupFinished() && !Shared::GetDisableFtueGates();
}

bool MenuTutorialController::IsTrainingCompleted() {
    constexpr int trainingLevels = 3;
    int levelsWon = 0;
    RaceGoalManager::Instance()->GetCupCollectedMedals(0, &levelsWon);
    return levelsWon > trainingLevels;
}

void MenuTutorialController::OnAwake() {
    layer->closeButton->clicked.Add(this, &MenuTutorialController::OnCloseButton);
    MenuStateController::OnMenuStateChanged.Add(this, &MenuTutorialController::OnMenuStateChanged);
    ChestOpenMenuController::OnChestCollected.Add(this, &MenuTutorialController::OnChestCollected);
    ChestOpenMenuController::onAllCardsDisplayed.Add(this, &MenuTutorialController::OnChestOpen);
    PopupManager::OnPopupClosed.Add(this, [this](const PopupManager::Popups&) {
        // The popup that was to complete it has gone without the press, or the server was away for that.
        if (IsTutorial() && CurrentStep()->SkipSetup)
            HasUpgraded(*CurrentStep()) ? CompleteTutorialStep(false, false) : InterruptTutorialStep();
        CheckTutorials();
    });
    // A popup lies over the tutorial, and its buttons must answer.
    PopupManager::OnPopupOpened.Add(this, [](const std::string&) { AnimatedButton::ResetForced(); });
}

// Lists make their tiles anew. A step that went on pointing at the old one would block the screen for good.
void MenuTutorialController::OnFrame() {
    const bool isLost = hasFoundTarget && !(target && target->IsActiveAndEnabled());
    if (!isLost || MenuStateController::Instance()->IsChanging())
        return;
    const TutorialStep& step = *shownStep;
    HideStep();
    ActivateTutorialStep(step);
}

void MenuTutorialController::OnDestroy() {
    ReleaseTarget();
}

void MenuTutorialController::QueueTutorial(const std::string& id, bool refreshNext) {
    TutorialQueue::Add(id);
    if (refreshNext && Instance())
        Instance()->RefreshNextTutorial();
}

void MenuTutorialController::DequeueTutorial(const std::string& id, bool refreshNext) {
    TutorialQueue::Remove(id);
    if (refreshNext && Instance())
        Instance()->RefreshNextTutorial();
}

void MenuTutorialController::QueueOnce(const std::string& id, std::string_view settingsKey) {
    if (Settings::Int(settingsKey) != 0)
        return;
    // It is saved with the queue.
    Settings::Set(settingsKey, 1);
    QueueTutorial(id);
}

bool MenuTutorialController::IsRunning(std::string_view id) {
    return Instance() && Instance()->IsTutorial() && Instance()->currentTutorialID == id;
}

const TutorialStep* MenuTutorialController::CurrentStep() const {
    return currentTutorial ? &currentTutorial->Steps[currentStepIndex] : nullptr;
}

const MenuTutorial* MenuTutorialController::GetTutorial(std::string_view id) const {
    const auto found = std::ranges::find(Tutorials, id, &MenuTutorial::ID);
    return found != Tutorials.end() ? &*found : nullptr;
}

bool MenuTutorialController::IsBlocked(const SceneObject& control) const {
    const bool isTarget = targetButton && targetButton->object == &control;
    return layer->IsBlocking() && !isTarget && !control.IsWithin(*object) && !control.InParents<PopupController>();
}

const MenuTutorial* MenuTutorialController::NextTutorial() {
    if (!nextTutorial)
        RefreshNextTutorial();
    return nextTutorial;
}

void MenuTutorialController::RefreshNextTutorial() {
    nextTutorial = nullptr;
    const std::vector<std::string> queue = TutorialQueue::Entries();
    for (const std::string& id : std::views::reverse(queue)) {
        nextTutorial = GetNextValidTutorial(id);
        // The new entry first: a crash between the two must not lose the tutorial.
        if (nextTutorial && nextTutorial->ID != id)
            TutorialQueue::Add(nextTutorial->ID);
        if (!nextTutorial || nextTutorial->ID != id)
            TutorialQueue::Remove(id);
        if (nextTutorial)
            return;
    }
}

const MenuTutorial* MenuTutorialController::GetNextValidTutorial(const std::string& id) const {
    const MenuTutorial* tutorial = GetTutorial(id);
    while (tutorial && !IsValidTutorial(*tutorial))
        tutorial = GetTutorial(tutorial->nextID);
    return tutorial;
}

bool MenuTutorialController::IsValidTutorial(const MenuTutorial& tutorial) {
    if (tutorial.ID == "EQUIPTUTORIAL")
        return User::Me()->GetSelectedParts(firstKart).empty();
    if (tutorial.ID == "ENGINETUTORIAL")
        return std::ranges::none_of(User::Me()->GetParts(firstKart),
                                    [](const BackendPart& part) { return part.GetCurrentLevelUI() > 1; });
    return HasAllScreens(tutorial);
}

void MenuTutorialController::CheckTutorials(bool fromMenuChange) {
    if (lockTutorialCheck)
        return;
    const std::string menuState = MenuStateForTutorials();
    if (shownStep && fromMenuChange && IsShownStepCompletedBy(menuState)) {
        CompleteTutorialStep();
        if (shownStep)
            return;
    } else if (shownStep && fromMenuChange && !(IsTutorial() && menuState.contains(CurrentStep()->OwnMenuState()))) {
        InterruptTutorialStep();
    }
    if (!IsTutorial() && !shownStep && !waiting.Running() && NextTutorial())
        StartTutorial(nextTutorial->ID);
    if (!IsTutorial())
        return;

    if (!menuState.contains(CurrentStep()->OwnMenuState())) {
        GuideToCurrentStep(menuState);
    } else if (!shownStep || IsGuideStep()) {
        HideStep();
        ActivateTutorialStep(*CurrentStep());
    }
}

void MenuTutorialController::CheckOnceLaidOut() {
    Start([this]() -> Routine {
        co_await EndOfFrame();
        CheckTutorials();
    });
}

bool MenuTutorialController::IsShownStepCompletedBy(const std::string& menuState) const {
    const TutorialStep* step = CurrentStep();
    return step && (step->LooseCompletion || (IsGuideStep() && menuState.contains(step->OwnMenuState())));
}

void MenuTutorialController::GuideToCurrentStep(const std::string& menuState) {
    InterruptTutorialStep();
    const MenuStateController& menu = *MenuStateController::Instance();
    // The tutorial waits behind a screen that has only a way on of its own.
    if (menu.preventNav || !HasBars(menu))
        return;
    const std::string onward = CurrentStep()->MenuStateAfter(menuState);
    genericGuideStep.MenuStatePath = CurrentStep()->OwnMenuState();
    if (onward == menu.previousMenuState && menuState != MenuStateController::defaultMenuState)
        ShowGuideStep("BACK");
    else if (onward == MenuStateController::defaultMenuState)
        ShowGuideStep("HOME");
    else if (onward == partsMenuState && menuState == Menus::garage)
        ShowGuideStep("UPGRADE_TUTORIAL");
    else if (const Ref<AnimatedButton> link = ButtonThatLeadsTo(onward))
        ShowGuideStep("GUIDE-" + onward, link);
    else if (menuState == MenuStateController::defaultMenuState)
        // The game was closed on a screen that no link leads back to. Nobody could see what home waits for.
        EndTutorial(false);
}

void MenuTutorialController::ShowGuideStep(const std::string& id, const Ref<AnimatedButton>& overrideTarget,
                                           bool isForced) {
    genericGuideStep.StepID = id;
    genericGuideStep.ForceButton = isForced;
    ActivateTutorialStep(genericGuideStep, overrideTarget);
}

void MenuTutorialController::StartTutorial(std::string_view id) {
    const MenuTutorial* tutorial = GetTutorial(id);
    if (!tutorial || tutorial->Steps.empty() || !HasAllScreens(*tutorial))
        return;
    if (shownStep)
        HideStep();
    currentTutorial = tutorial;
    currentTutorialID = tutorial->ID;
    currentStepIndex = 0;
    OnMenuTutorialOpened.Raise(currentTutorialID);
}

void MenuTutorialController::ActivateTutorialStep(const TutorialStep& step, const Ref<AnimatedButton>& overrideTarget) {
    if (step.SkipSetup)
        return;
    layer->SetImmediateRayCastBlock();
    shownStep = &step;
    stepRoutine = Start(ShowStep(overrideTarget));
}

Routine MenuTutorialController::ShowStep(Ref<AnimatedButton> overrideTarget) {
    constexpr float settlingTime = 0.3f;
    co_await Seconds(settlingTime);
    const Ref<MenuStateController> menu = MenuStateController::Instance();
    // At home trophies and coins fly to counters that a lesson would darken.
    while (menu->IsChanging() || PopupManager::Instance()->IsPopupActive() ||
           (menu->CurrentMenuState() == MenuStateController::defaultMenuState && AreRewardsFlying()))
        co_await NextFrame();

    const TutorialStep& step = *shownStep;
    if (!step.DisableOverlay)
        AimAtTarget(overrideTarget);
    const Ref<RectTransform> hole = target ? target->rect : targetButton ? targetButton->scaleRoot : nullptr;
    const bool isForced = IsForced(step);
    if (isForced && targetButton)
        targetButton->SetAsForced();
    layer->LockIndicator(step.lockIndicator || IsGuideStep());
    layer->Show(step, hole, isForced);
    layer->ToggleCloseButton(IsGuideStep() ? !hole : !targetButton);
    if (targetButton)
        KeyPointer::Offer(targetButton);
    if (!IsGuideStep())
        OnMenuTutorialStepStart.Raise(step.StepID);
}

void MenuTutorialController::AimAtTarget(const Ref<AnimatedButton>& overrideTarget) {
    const auto complete = [this] { OnTargetPressed(); };
    if (overrideTarget) {
        targetButton = overrideTarget;
        targetButton->AddOneTimeAction(complete);
        return;
    }
    target = TutorialUITarget::Find(shownStep->StepID);
    if (!target) {
        Log::Info("No target rect found! Using fullscreen button " + shownStep->StepID);
        return;
    }
    hasFoundTarget = true;
    targetButton = target->activateButton;
    target->SetInteractAction(complete);
}

bool MenuTutorialController::IsForced(const TutorialStep& step) const {
    return step.ForceButton && (std::ranges::count(forceButtonSteps, step.StepID) > 0 ||
                                MenuStateController::Instance()->CurrentMenuState() == step.MenuStatePath);
}

void MenuTutorialController::OnTargetPressed() {
    if (IsGuideStep())
        HideStep();
    else
        CompleteTutorialStep();
}

void MenuTutorialController::CompleteTutorialStep(bool disableElements, bool checkForNextStep) {
    const TutorialStep* completed = CurrentStep();
    if (!completed)
        return;
    // Before the end is told: whoever hears of it may block the screen again.
    if (disableElements)
        HideStep();
    else
        ReleaseTarget();
    if (currentStepIndex + 1 < currentTutorial->Steps.size())
        ++currentStepIndex;
    else
        EndTutorial(true);
    if (checkForNextStep && !completed->skipCheckingNextStep)
        CheckTutorials();
    OnMenuTutorialStepEnd.Raise(completed->StepID);
}

void MenuTutorialController::InterruptTutorialStep() {
    if (IsTutorial() && CurrentStep()->CantBeContinuedFrom && currentStepIndex > 0)
        --currentStepIndex;
    HideStep();
}

void MenuTutorialController::EndTutorial(bool queueNext) {
    if (const MenuTutorial* ended = std::exchange(currentTutorial, nullptr)) {
        if (queueNext && !ended->nextID.empty())
            QueueTutorial(ended->nextID, false);
        DequeueTutorial(ended->ID, false);
    }
    nextTutorial = nullptr;
    if (!queueNext) {
        OnMenuTutorialClosed.Remove(this, &MenuTutorialController::ActivateOpenFirstChestTutorial);
        StopWaiting();
        HideStep();
    }
    OnMenuTutorialClosed.Raise(currentTutorialID);
}

void MenuTutorialController::OnCloseButton() {
    HideStep();
    if (!IsTutorial())
        return;
    // No chest has been started that could be waited for.
    OnMenuTutorialClosed.Remove(this, &MenuTutorialController::ActivateOpenFirstChestTutorial);
    EndTutorial(true);
    CheckTutorials();
}

bool MenuTutorialController::TakeBackKey() {
    const bool pointsBack = IsGuideStep() && (shownStep->StepID == "BACK" || shownStep->StepID == "HOME");
    if (!pointsBack || !targetButton)
        return IsTutorial();
    if (!PopupManager::Instance()->IsPopupActive())
        targetButton->OnPointerClick({});
    return true;
}

void MenuTutorialController::ReleaseTarget() {
    stepRoutine.Stop();
    if (target)
        target->SetInteractAction(nullptr);
    else if (targetButton)
        targetButton->RemoveOneTimeAction();
    // A step without one has offered nothing. Its popup may have.
    if (targetButton)
        KeyPointer::Offer(nullptr);
    AnimatedButton::ResetForced();
    shownStep = nullptr;
    target = nullptr;
    targetButton = nullptr;
    hasFoundTarget = false;
}

void MenuTutorialController::HideStep() {
    ReleaseTarget();
    layer->DisableTutorial();
}
