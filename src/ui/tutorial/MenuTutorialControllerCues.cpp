// The tutorials that don't wait in the queue: what the player does or wins starts them.

#include "ui/tutorial/MenuTutorialController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialLayer.h"
#include "ui/tutorial/TutorialUITarget.h"

#include <algorithm>

namespace {

constexpr float shortCueDelay = 0.3f;
/// The player has a look at the chest's cards first.
constexpr float cardsCueDelay = 2;
constexpr const char* firstFtueChest = "ftueLeagueChest1";

/// What a chest of the first cup brings is explained: by the cue beside its cards, and then by the tutorial.
struct ChestLesson {
    std::string_view chest;
    const char *tutorial, *cue;
};

constexpr ChestLesson chestLessons[] = {{firstFtueChest, "ENGINETUTORIAL", "ENGINECHEST"},
                                        {"ftueLeagueChest2", "CUSTOMIZATIONTUTORIAL", "SKINCHEST"}};
/// The tutorial of a chest whose cards haven't all been seen yet: the game may be closed before.
constexpr std::string_view owedTutorialKey = "tutorial_of_opening_chest";

const ChestLesson* LessonOf(std::string_view chest) {
    const auto found = std::ranges::find(chestLessons, chest, &ChestLesson::chest);
    return found == std::end(chestLessons) ? nullptr : found;
}

bool IsAtHome() {
    return MenuStateController::Instance()->CurrentMenuState() == MenuStateController::defaultMenuState;
}

std::string ChestInFirstSlot() {
    return ChestSlotManager::GetChestForSlot(0).value_or(BackendChest()).Name;
}

bool IsFirstSlot(ChestSlotState state) {
    return MultiplayerMenuController::Instance()->chestManager->GetSlotState(0) == state;
}

} // namespace

void MenuTutorialController::OnMenuStateChanged(const std::string&) {
    if (waiting.Running()) {
        StopWaiting();
        nextFtueChest = 0;
    }
    if (lockTutorialCheck)
        return;
    if (IsAtHome())
        QueueOwedTutorial();
    CheckTutorials(true);
    if (IsAtHome() && !IsTutorial() && !IsTutorialStep() && nextFtueChest > 0)
        LeagueChestTutorial();
    else
        CheckLeagueReminderTutorial();
}

void MenuTutorialController::OnChestCollected(const std::string& chestName) {
    if (const ChestLesson* lesson = LessonOf(chestName)) {
        Settings::Set(owedTutorialKey, lesson->tutorial);
        Settings::Save();
    }
}

void MenuTutorialController::QueueOwedTutorial() {
    const std::string tutorial = Settings::Text(owedTutorialKey);
    if (tutorial.empty())
        return;
    // It is saved with the queue.
    Settings::Remove(owedTutorialKey);
    QueueTutorial(tutorial);
}

void MenuTutorialController::OnChestOpen(const std::string& chestName) {
    if (const ChestLesson* lesson = LessonOf(chestName)) {
        QueueOwedTutorial();
        StartOnThisScreen(lesson->cue, cardsCueDelay);
    }
}

void MenuTutorialController::OpenGarageFromChestView() {
    if (!waiting.Running())
        StartOnThisScreen("GARAGE_FROM_CHEST", cardsCueDelay);
}

void MenuTutorialController::OpenShopTutorial() {
    StartOnThisScreen("OPEN_SHOP", shortCueDelay);
}

void MenuTutorialController::CheckLeagueReminderTutorial() {
    const bool isIdle = !IsTutorial() && !IsTutorialStep() && !waiting.Running();
    if (!isIdle || !IsAtHome() || !FtueGatesActive() || ChestInFirstSlot() == firstFtueChest)
        return;
    StartOnThisScreen(TakeLeagueReminder(), shortCueDelay);
}

void MenuTutorialController::LeagueStartTutorial() {
    if (!Shared::GetDisableFtueGates())
        StartOnThisScreen(TakeLeagueReminder(), shortCueDelay, false);
}

/// The guide speaks at most once; after that the hand is enough.
std::string MenuTutorialController::TakeLeagueReminder() {
    return std::exchange(leagueReminderHasText, false) ? "RACE_BUTTON" : "RACE_BUTTON_NOTEXT";
}

void MenuTutorialController::LeagueChestTutorial() {
    const int chest = std::exchange(nextFtueChest, 0);
    if (chest == 1) {
        OnMenuTutorialClosed.Remove(this, &MenuTutorialController::ActivateOpenFirstChestTutorial);
        OnMenuTutorialClosed.Add(this, &MenuTutorialController::ActivateOpenFirstChestTutorial);
    } else if (chest < readyFtueChest) {
        leagueReminderHasText = chest == 3;
    }
    StartOnThisScreen(chest == 1   ? "FTUE_CHEST_1"
                      : chest == 2 ? "FTUE_CHEST_2"
                      : chest == 4 ? "FTUE_CHEST_LOOSE"
                                   : "FTUE_CHEST_GENERIC",
                      shortCueDelay);
}

void MenuTutorialController::ActivateOpenFirstChestTutorial(const std::string& closedID) {
    OnMenuTutorialClosed.Remove(this, &MenuTutorialController::ActivateOpenFirstChestTutorial);
    if (closedID != "FTUE_CHEST_1")
        return;
    layer->SetImmediateRayCastBlock();
    waiting = Start(WaitForChest());
}

// The chest takes seconds. If the server refused to start it, the player gets the menu back.
Routine MenuTutorialController::WaitForChest() {
    constexpr double patience = 20;
    const double end = Time::RealNow() + patience;
    co_await Until([end] {
        const bool hasFailed = PopupManager::Instance()->IsPopupActive() || Time::RealNow() > end;
        return hasFailed || !IsFirstSlot(ChestSlotState::START_UNLOCK);
    });
    if (IsFirstSlot(ChestSlotState::UNLOCKING)) {
        const Ref<TutorialUITarget> slot = TutorialUITarget::Find(chestWaitStep.StepID);
        layer->Show(chestWaitStep, slot ? slot->rect : nullptr, false);
        layer->SetImmediateRayCastBlock();
        co_await Until([] { return !IsFirstSlot(ChestSlotState::UNLOCKING); });
    }
    HideStep();
    if (!IsFirstSlot(ChestSlotState::READY))
        co_return;
    StartTutorial("FTUE_CHEST_GENERIC");
    CheckTutorials();
}

void MenuTutorialController::StartOnThisScreen(std::string id, float delay, bool showsAtOnce) {
    waiting.Stop();
    layer->SetImmediateRayCastBlock();
    waiting = Start([this, id = std::move(id), delay, showsAtOnce]() -> Routine {
        co_await Seconds(delay);
        HideStep();
        StartTutorial(id);
        if (showsAtOnce)
            CheckTutorials();
    });
}

void MenuTutorialController::StopWaiting() {
    waiting.Stop();
    if (!IsTutorialStep())
        layer->EnableBlocks(false);
}

bool MenuTutorialController::CheckMenuLockedTutorial() {
    if (!FtueGatesActive())
        return false;
    lockTutorialCheck = true;
    StopWaiting();
    InterruptTutorialStep();
    ShowGuideStep("BACK", {}, true);
    Start(ShowViewLocked());
    return true;
}

Routine MenuTutorialController::ShowViewLocked() {
    co_await Until([this] { return !stepRoutine.Running(); });
    lockTutorialCheck = false;
    if (IsGuideStep())
        layer->ShowViewLocked();
}
