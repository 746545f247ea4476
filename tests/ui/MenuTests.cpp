#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "race/core/LevelManager.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"

#include <gmock/gmock.h>

namespace {

using MainMenu = GameTest;

TEST_F(MainMenu, RacesTheKartThatIsOnShowOnTheChosenTrack) {
    OpenScene("mainmenu");
    Frames(25);
    Display::Press(Key::Left);
    Display::Press(Key::Down);
    const std::string lastKart = KartManager::Instance()->karts.back()->kartID;
    ASSERT_EQ(Scenes::FindAll<KartDef>().size(), 1);
    EXPECT_EQ(Scenes::FindFirst<KartDef>()->kartID, lastKart);

    Display::Press(Key::Enter);
    Display::Press(Key::Enter);
    TestRace::AwaitGrid();
    EXPECT_EQ(Scenes::ActiveName(), "Test_Loop");
    EXPECT_EQ(TestRace::OwnKart()->InChildren<KartDef>()->kartID, lastKart);
}

TEST_F(MainMenu, AsksBeforeItQuitsAndKeysStayWithTheQuestion) {
    OpenScene("mainmenu");
    Frames(25);
    Display::Press(Key::Escape);
    Display::Press(Key::Right);
    EXPECT_EQ(KartManager::Instance()->SelectedKartIndex(), 0);
    Display::Press(Key::Escape);
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
    EXPECT_FALSE(Program::IsEndRequested());

    Display::Press(Key::Escape);
    Display::Press(Key::Enter);
    EXPECT_TRUE(Program::IsEndRequested());
    EXPECT_FALSE(LevelManager::Instance()->IsLoading());
}

using Popups = GameTest;

TEST_F(Popups, OneTakesThePlaceOfAnotherEvenWhileTheGameStandsStill) {
    PopupManager& popups = *PopupManager::Instance();
    Time::scale = 0;
    std::vector<std::optional<std::string>> answers;
    popups.TextPopup("First", "Note", [&](bool) { answers.push_back("never"); });
    popups.ClosePopup();
    popups.WaitingPopup("Second", "Wait");
    Frames(30);
    EXPECT_THAT(Display::Words(), testing::ElementsAre("Wait", "Second"));

    for (const Key key : {Key::Enter, Key::Escape}) {
        popups.InputPopup("Third", "Name", [&](std::optional<std::string> typed) { answers.push_back(typed); });
        Input::FeedText("Ada");
        Frames(2);
        Display::Press(key);
    }
    EXPECT_THAT(answers, testing::ElementsAre("Ada", std::nullopt));
    Frames(15);
    EXPECT_THAT(Display::Words(), testing::IsEmpty());
}

TEST_F(Popups, TheSameErrorIsNotShownTwiceAndAMissingOneOpensNothing) {
    PopupManager& popups = *PopupManager::Instance();
    const Ref<PopupController> error = popups.ErrorPopup("No way");
    EXPECT_FALSE(popups.ErrorPopup("No way"));
    EXPECT_FALSE(popups.OpenPopup("Missing"));
    EXPECT_EQ(popups.CurrentOpenPopup(), error);
    EXPECT_EQ(TakeErrors().size(), 3);
}

} // namespace
