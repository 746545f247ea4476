#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "support/Display.h"
#include "support/Goods.h"
#include "support/InterfaceTest.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/TutorialOverlay.h"
#include "ui/tutorial/TutorialQueue.h"
#include "ui/tutorial/TutorialUITarget.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class MenuTutorials : public PlayerTest {
protected:
    static MenuTutorialController& Tutorial() { return *MenuTutorialController::Instance(); }
    static const std::string& Screen() { return MenuStateController::Instance()->CurrentMenuState(); }

    /// Long enough for a screen to change and a step to show.
    static void Settle() { Frames(50); }

    static void Enter(const std::string& screen = "MULTIPLAYER") {
        MenuStateController::nextStart = screen;
        OpenScene("mainmenu");
        Settle();
    }

    static void Tap(std::string_view name) {
        Finger().Tap(Scenes::Find(name));
        Settle();
    }

    static void Close() {
        ASSERT_TRUE(RunUntil([] { return Scenes::Find("CloseTutorial")->Get<Button>()->IsInteractable(); }));
        Tap("CloseTutorial");
    }
};

TEST_F(MenuTutorials, TheNewestThatStillAppliesStartsAndWhatLeadsNowhereIsForgotten) {
    LogIn([](Account& player) { GivePart(player, "PART_ENGINE", 0, 1000); });
    struct Case {
        const char* stored;
        const char* started;
        std::vector<std::string> left;
    };
    const Case cases[] = {
        {R"(["MODE_CUSTOM", "RACE_BUTTON"])", "RACE_BUTTON", {"MODE_CUSTOM", "RACE_BUTTON"}},
        {R"(["MODE_CUSTOM", "ENGINETUTORIAL"])", "EQUIPTUTORIAL", {"MODE_CUSTOM", "EQUIPTUTORIAL"}},
        {R"(["RACE_BUTTON", 7, "UNKNOWN"])", "RACE_BUTTON", {"RACE_BUTTON"}},
        {R"(["UNKNOWN", "GONE"])", "", {}},
        {R"({"no": "list"})", "", {}},
        {"", "", {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.stored);
        Settings::Set("tutorial_queue", each.stored);
        Enter();
        EXPECT_EQ(Tutorial().CurrentTutorialID(), each.started);
        EXPECT_EQ(TutorialQueue::Entries(), each.left);
    }
}

TEST_F(MenuTutorials, ShowTheWayFromAnotherScreenAndThenLetNothingElseBePressed) {
    LogIn();
    std::vector<std::string> told;
    MenuTutorialController::OnMenuTutorialStepStart.Add(this, [&](std::string id) { told.push_back(id); });
    MenuTutorialController::OnMenuTutorialClosed.Add(this, [&](std::string id) { told.push_back(id); });
    MenuTutorialController::QueueTutorial("CUSTOMIZATIONTUTORIAL");
    MenuTutorialController::QueueTutorial("CUSTOMIZATIONTUTORIAL");
    Enter("SINGLE_RACE");
    Tap("Track");
    ASSERT_EQ(Screen(), "LEVEL_SELECT") << "a guide leaves the player the choice";
    for (const char* screen : {"SINGLE_RACE", "MULTIPLAYER"}) {
        Display::Press(Key::Escape);
        Settle();
        ASSERT_EQ(Screen(), screen);
    }

    Tap("SingleRace");
    for (const Key key : {Key::Enter, Key::Escape})
        Display::Press(key);
    Settle();
    ASSERT_EQ(Screen(), "MULTIPLAYER");
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
    Finger().Tap(TutorialUITarget::Find("DRIVER_TAB")->object);
    Settle();
    ASSERT_EQ(Screen(), "CHARACTER_MENU");
    EXPECT_THAT(TutorialQueue::Entries(), ElementsAre("CUSTOMIZATIONTUTORIAL"));

    Tap("HatsTab");
    EXPECT_THAT(told, ElementsAre("DRIVER_TAB", "HATS_TAB", "CUSTOMIZATIONTUTORIAL"));
    EXPECT_THAT(TutorialQueue::Entries(), IsEmpty());
    Tap("Back");
    EXPECT_EQ(Screen(), "MULTIPLAYER");
}

TEST_F(MenuTutorials, WaitBehindAScreenThatOnlyLeadsOn) {
    LogIn();
    MenuTutorialController::QueueTutorial("CUSTOMIZATIONTUTORIAL");
    Enter();
    for (const char* screen : {"LEAGUE_UP", "CHEST_OPEN"}) {
        MenuStateController::OpenMenu(screen);
        Settle();
        EXPECT_FALSE(Display::Shows(Texts::Of("BUTTON_GOT_IT"))) << screen;
    }
}

TEST_F(MenuTutorials, ATargetThatGoesAwayLeavesTheCloseButton) {
    LogIn();
    MenuTutorialController::QueueTutorial("CUSTOMIZATIONTUTORIAL");
    Enter();
    TutorialUITarget::Find("DRIVER_TAB")->object->SetActive(false);
    Settle();
    Close();
    EXPECT_FALSE(Tutorial().IsTutorial());
    Tap("SingleRace");
    EXPECT_EQ(Screen(), "SINGLE_RACE");
}

TEST_F(MenuTutorials, APopupOverAForcedStepCanBeAnswered) {
    LogIn();
    MenuTutorialController::QueueTutorial("CUSTOMIZATIONTUTORIAL");
    Enter();
    PopupManager::Instance()->TextPopup("News", "Hello");
    Settle();
    Tap("Ok");
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
    Tap("SingleRace");
    EXPECT_EQ(Screen(), "MULTIPLAYER");
    EXPECT_EQ(Tutorial().CurrentStep()->StepID, "DRIVER_TAB");
}

TEST_F(MenuTutorials, EachModeExplainsItselfOnce) {
    hasSeenTutorials = false;
    LogIn();
    for (const char* screen : {"TIME_TRIAL", "CUSTOM_RACE"}) {
        SCOPED_TRACE(screen);
        Enter(screen);
        ASSERT_TRUE(Tutorial().IsTutorialStep());
        Close();
        Enter(screen);
        EXPECT_FALSE(Tutorial().IsTutorial());
    }
}

TEST_F(MenuTutorials, OfTheTimeTrialHoldsUpNobodyWhoClosedTheGameOnIt) {
    hasSeenTutorials = false;
    LogIn();
    Enter("TIME_TRIAL");
    ASSERT_TRUE(Tutorial().IsTutorialStep());
    LogIn();
    Enter();
    EXPECT_FALSE(Tutorial().IsTutorial());
    Tap("Garage");
    EXPECT_FALSE(Tutorial().IsTutorial());
}

TEST_F(MenuTutorials, TheRaceReminderThatIsAskedForWaitsForTheNextCheck) {
    LogIn();
    Enter();
    Tutorial().LeagueStartTutorial();
    Settle();
    EXPECT_TRUE(MenuTutorialController::IsRunning("RACE_BUTTON_NOTEXT"));
    EXPECT_FALSE(Tutorial().IsTutorialStep());
    Tutorial().CheckTutorials();
    EXPECT_TRUE(Tutorial().IsTutorialStep());
}

TEST_F(MenuTutorials, TrainingEndsWithTheFourthLevelWonInTheCareersFirstCup) {
    constexpr int won = 1, wonWithExtras = 7;
    LogIn([](Account& player) { player.Career = {{0, 0, wonWithExtras}, {0, 1, won}, {0, 2, won}, {1, 0, won}}; });
    EXPECT_FALSE(MenuTutorialController::IsTrainingCompleted());
    ChangePlayer([](Account& player) { player.Career.push_back({0, 5, won}); });
    LogIn();
    EXPECT_TRUE(MenuTutorialController::IsTrainingCompleted());
}

using TutorialShade = InterfaceTest;

TEST_F(TutorialShade, CoversAllButItsHoleWhereverThatMoves) {
    Show(
        R"({"name": "Shade", "rect": {"stretch": [0, 0, 0, 0]}}, {"name": "Hole", "rect": {"sizeDelta": [220, 120]}})");
    const Ref<TutorialOverlay> shade = Named("Shade")->Add<TutorialOverlay>();
    EXPECT_EQ(shade->Built().VertexCount(), 0);
    shade->holeRect = RectOf("Hole");
    Frames(2);
    EXPECT_NEAR(AreaOf(shade->Built()), 1280 * 720 - 200 * 100, 1);
    RectOf("Hole")->SetAnchoredPosition({640, 0});
    Frames();
    EXPECT_NEAR(AreaOf(shade->Built()), 1280 * 720 - 90 * 100, 1);
}

} // namespace
