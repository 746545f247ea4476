#include "engine/documents/Texts.h"
#include "support/Display.h"
#include "support/MenuTest.h"
#include "support/ScreenLook.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/MenuTutorialLayer.h"
#include "ui/tutorial/TutorialUITarget.h"

namespace {

class TutorialScreens : public MenuTest {
protected:
    TutorialScreens() : MenuTest(ScreenLook::Options()) {}

    static void Look(const std::string& view) {
        Frames(50);
        ScreenLook::Check(*MenuTutorialController::Instance()->object, view);
        ScreenLook::Shrink();
        Frames(2);
    }
};

TEST_F(TutorialScreens, AllThatTheGuideSaysFitsItsBubble) {
    LogIn();
    OpenScene("mainmenu");
    Frames(30);
    MenuTutorialLayer& layer = *Scenes::FindFirst<MenuTutorialLayer>();
    for (const MenuTutorial& tutorial : MenuTutorialController::Instance()->Tutorials) {
        for (const TutorialStep& step : tutorial.Steps) {
            if (step.LocalizationTag.empty())
                continue;
            ScreenLook::Shrink();
            Frames();
            const Ref<TutorialUITarget> target = TutorialUITarget::Find(step.StepID);
            layer.Show(step, target ? target->rect : nullptr, true);
            layer.ToggleCloseButton(!target);
            Frames(40);
            for (const char* language : {"en", "ru", "zh"}) {
                Texts::SetLanguage(language);
                ScreenLook::Check(*layer.object, step.LocalizationTag);
            }
        }
    }
}

TEST_F(TutorialScreens, TheFirstCupLocksTheOtherModesAndLeavesTheWayBack) {
    entry = Game::Entry::FromTheStart;
    EnterMenu([](Account& player) { player.SkillRating = 0; });
    ScreenLook::Shrink();
    for (const auto& [button, screen, content] :
         {std::tuple{"Career", "CAREER_CUPS", "CityCup"}, {"CustomRace", "CUSTOM_RACE", "Create"}}) {
        for (const bool usesKeys : {false, true}) {
            SCOPED_TRACE(fmt::format("{}, by key: {}", screen, usesKeys));
            Frames(50);
            ASSERT_EQ(Tap(Shown(button)), screen);
            Look(std::string("Locked") + button);
            EXPECT_TRUE(Display::Shows(Texts::Of("TUTORIAL_VIEW_LOCKED")));
            EXPECT_EQ(Tap(Shown(content)), screen);
            Display::Press(Key::Enter);
            EXPECT_EQ(Settle(), screen);
            EXPECT_EQ(OpenPopupName(), "");

            if (usesKeys)
                Display::Press(Key::Escape);
            ASSERT_EQ(usesKeys ? Settle() : Tap(Shown("TopBar/Back")), "MULTIPLAYER");
            Look("Reminder");
            EXPECT_FALSE(Display::Shows(Texts::Of("TUTORIAL_VIEW_LOCKED")));
        }
    }
    EXPECT_EQ(Tap(Shown("LeagueRace")), "MATCHMAKING");
}

TEST_F(TutorialScreens, TheCareerIsShownOnceUpToItsLevels) {
    EnterMenu();
    ScreenLook::Shrink();
    MenuTutorialController::QueueTutorial("MODE_ADVENTURE");
    MenuTutorialController::Instance()->CheckTutorials();
    Look("CareerButton");
    ASSERT_EQ(Tap(Shown("Career")), "CAREER_CUPS");
    Look("CareerCup");
    EXPECT_EQ(Tap(Shown("CityCup")), "CAREER_LEVELS");
    EXPECT_FALSE(MenuTutorialController::Instance()->IsTutorial());
}

TEST_F(TutorialScreens, TheGuideLeadsToTheTeamsAndLetsThePlayerFoundOne) {
    EnterMenu([](Account& player) { player.SkillRating = 100; });
    ScreenLook::Shrink();
    MenuTutorialController::QueueTutorial("TUTORIAL_TEAMS");
    MenuTutorialController::Instance()->CheckTutorials();
    Look("TeamsButton");
    ASSERT_EQ(Tap(Shown("Teams")), "CLAN_MENU_SEARCH");
    Look("TeamsFound");
    Frames(100);
    Display::Press(Key::Enter);
    EXPECT_FALSE(MenuTutorialController::Instance()->IsTutorial());
    Frames(20);
    Tap(Shown("Create"));
    EXPECT_EQ(OpenPopupName(), "CreateClanPopup");
}

} // namespace
