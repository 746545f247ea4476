/*
 * Plays the career menus from the main screen to the finish of a race, with a player whose medals
 * were written into the server's record beforehand. BeginWith has to come first in a test, since
 * it goes online, writes that record and logs in; after it, Tap and AwaitScreen lead from screen
 * to screen and OpenMap and RaceChosenLevel bundle the usual ways. What is checked comes from
 * three places: the scene's objects and texts, the singletons of the running game, and the
 * player's record on the server. Screens change over several frames, so a tap that leads elsewhere
 * is followed by a wait before the next one.
 */
#include "engine/assets/Assets.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/menus/CareerUIIndicator.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

// Levels are counted through all cups here, eight to a cup, while the player's record names them
// by cup and track, both from zero.
class CareerMap : public OnlineRaceTest {
protected:
    /// The medals of the levels from the first on.
    void BeginWith(const std::vector<int>& bits) {
        // The order matters: the record is changed before the login, so that the login brings the
        // medals into the game. Index 9, for example, becomes cup 1, track 1. A level with 0 bits
        // gets no entry, like one that was never passed.
        GoOnline(Players::One);
        ChangePlayer([&](Account& player) {
            for (int level = 0; level < std::ssize(bits); ++level)
                if (bits[level] != 0)
                    player.Career.push_back({level / 8, level % 8, bits[level]});
        });
        Backend::Instance()->Login();
        Await([] { return !Backend::Instance()->IsLoggingIn; });
        AwaitScreen("MULTIPLAYER");
    }

    // The name of the state alone is not enough, because it can be right while the menu is still
    // changing or a level is loading. The steps at the end give the new screen time to settle
    // before it is tapped.
    void AwaitScreen(const std::string& id) {
        Await([&] {
            const Ref<MenuStateController>& menu = MenuStateController::Instance();
            return menu && menu->CurrentMenuState() == id && !menu->IsChanging() &&
                   !LevelManager::Instance()->IsLoading();
        });
        Step(50);
    }

    void Tap(const std::string& name) {
        const Ref<SceneObject> object = Scenes::Find(name);
        // A failed assertion leaves this helper but not the test that called it, which goes on and
        // then fails at its next wait or check.
        ASSERT_TRUE(object) << name;
        Finger().Tap(object);
        Step(25);
    }

    void OpenMap(const std::string& cup) {
        Tap("Career");
        AwaitScreen("CAREER_CUPS");
        Tap(cup);
        AwaitScreen("CAREER_LEVELS");
    }

    // Expects the screen of the levels with the wanted level chosen, and returns a while after the
    // finish, before the results have been left.
    void RaceChosenLevel() {
        Tap("Start");
        AwaitScreen("GARAGE");
        Tap("Onward");
        Await([] { return GameManager::Instance() && !GameManager::Instance()->MultiplayerCars().empty(); });
        // The race has to exist before its laps can be cut to one, hence the wait for its cars.
        RaceController::Instance()->LapCount = 1;
        Await([] { return TestRace::State() == RaceState::FINISHED; }, 200);
        Step(100);
    }

    /// By their numbers.
    static std::vector<int> OpenLevels() {
        // Numbers whose object isn't found are passed over, so the result covers the map that is
        // shown and not the whole career. "Level{:02}" makes "Level03" of 3.
        std::vector<int> open;
        for (int number = 1; number <= 32; ++number)
            if (const auto level = Scenes::Find(fmt::format("Level{:02}", number));
                level && level->Get<Button>()->Interactable())
                open.push_back(number);
        return open;
    }

    // The ID counts from zero and the names of the level buttons from one.
    static int ChosenLevel() { return LevelManager::Instance()->GetCurrentCareerLevelID() + 1; }
    bool HasClaimed(const std::string& chest) { return std::ranges::count(StoredPlayer().ClaimedChests, chest) > 0; }
};

// Three levels with one medal each make 3 of the 5 that the lock before level 5 asks for. Winning
// the two missing medals of level 3 makes it 5, which opens that lock and moves the choice on to
// level 5.
TEST_F(CareerMap, OpensALockWithTheMedalsOfARaceAndKeepsThem) {
    BeginWith({1, 1, 1});
    OpenMap("CityCup");
    EXPECT_THAT(OpenLevels(), testing::ElementsAre(1, 2, 3, 4));
    EXPECT_EQ(ChosenLevel(), 4);
    EXPECT_TRUE(Display::Shows("3 / 5"));
    EXPECT_FALSE(Display::Shows("3 / 11")) << "a lock that isn't reached tells nothing";

    Tap("Level03");
    EXPECT_TRUE(Display::Shows("Rush Hour"));
    EXPECT_TRUE(Display::Shows("Collect 15 bolts"));
    CareerLevelDef& level = *GameManager::careerLevel;
    level.startTime = 100;
    // With one goal in all three places, meeting it earns bits 1, 2 and 4 together, the 7 that is
    // expected at the end.
    level.extraGoal1 = level.extraGoal2 = level.raceGoal;
    RaceChosenLevel();
    EXPECT_TRUE(Display::Shows(Texts::Of("CAREER_LEVEL_PASSED")));
    Display::Press(Key::Enter);
    Await([] { return LevelManager::Instance()->IsResults(); });
    // The condition itself presses the key, so it is pressed again at each poll until the main
    // menu is reached, however many pages lie between.
    Await([] {
        Display::Press(Key::Enter);
        return LevelManager::Instance()->IsMainMenu();
    });
    AwaitScreen("CAREER_LEVELS");
    EXPECT_THAT(OpenLevels(), testing::ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(ChosenLevel(), 5);

    // With the server gone and the game started anew, the bits can only come from what was kept on
    // the device. Cup 0, track 2 is level 3.
    StopServer();
    StartGame(0);
    EXPECT_EQ(RaceGoalManager::Instance()->GetCareerBits(0, 2), 7);
}

TEST_F(CareerMap, GivesAChestOnceAndOnlyToWhoHasReachedIt) {
    BeginWith({1, 1, 1, 1});
    EXPECT_EQ(CareerUIIndicator::GetClaimableCareerChestCount(), 1);
    Tap("Career");
    AwaitScreen("CAREER_CUPS");
    EXPECT_EQ(Scenes::Find("CityCup")->Find("Chests")->InChildren<Text>()->GetText(), "1");
    Tap("CityCup");
    AwaitScreen("CAREER_LEVELS");
    // Raised on the button directly instead of by a finger, so that it is the button's listener
    // that has to turn the player away from a chest not yet reached.
    Scenes::Find("careerChest1_2")->Get<Button>()->clicked.Raise();
    Step(25);
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CAREER_LEVELS");

    Tap("careerChest1_1");
    AwaitScreen("CHEST_OPEN");
    EXPECT_TRUE(HasClaimed("careerChest1_1"));
    Await(
        [] {
            Display::Press(Key::Enter);
            return MenuStateController::Instance()->CurrentMenuState() != "CHEST_OPEN";
        },
        60);
    AwaitScreen("CAREER_LEVELS");
    EXPECT_EQ(CareerUIIndicator::GetClaimableCareerChestCount(), 0);
    // The chest stands on the map still, but a second tap must not open it again.
    Tap("careerChest1_1");
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CAREER_LEVELS");
}

TEST_F(CareerMap, StaysWhenTheServerRefusesAChest) {
    BeginWith({1, 1, 1, 1});
    OpenMap("CityCup");
    // Changed behind the game's back after the login: the game still takes the chest for claimable
    // and asks for it, and the server finds it already claimed.
    ChangePlayer([](Account& player) { player.ClaimedChests.push_back("careerChest1_1"); });
    Tap("careerChest1_1");
    Await([] { return PopupManager::Instance()->IsPopupActive(); });
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CAREER_LEVELS");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_ONETIME_CHEST"))));
    // The record that comes then tells that the player has it.
    Await([] { return Scenes::Find("careerChest1_1")->Find("Taken")->ActiveInHierarchy(); });
}

// The second cup depends on the last level of the first. Medals in levels 1 to 5 don't reach level
// 8, so the cup is closed until the first cup is cut down to five levels.
TEST_F(CareerMap, OfACupOpensWithTheLastLevelOfTheOneBeforeHoweverLongThatIs) {
    BeginWith({1, 1, 1, 1, 1});
    Tap("Career");
    AwaitScreen("CAREER_CUPS");
    Tap("CanyonCup");
    EXPECT_TRUE(Display::Shows(Texts::Of("TOOLTIP_FINISH_PREVIOUS_CUP")));
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CAREER_CUPS");

    LevelManager::Instance()->CareerCups[0]->careerLevelDefs.resize(5);
    Display::Press(Key::Escape);
    AwaitScreen("MULTIPLAYER");
    OpenMap("CanyonCup");
    // Numbers run on from cup to cup, so after a first cup of five the second begins with 6.
    EXPECT_THAT(OpenLevels(), testing::ElementsAre(6));
}

TEST_F(CareerMap, ListsCupsThatSnapIntoPlaceAboveTotalsThatCanBeReached) {
    BeginWith(std::vector(32, 7));
    // It would open where a chest waits.
    ChangePlayer([](Account& player) {
        for (const Ref<CareerCupDef>& cup : LevelManager::Instance()->CareerCups)
            for (const NodeData& node : cup->nodeDatas)
                if (node.type == NodeType::REWARD)
                    player.ClaimedChests.push_back(node.rewardID);
    });
    Refresh();
    Tap("Career");
    AwaitScreen("CAREER_CUPS");
    EXPECT_TRUE(Display::Shows("32/32"));
    EXPECT_TRUE(Display::Shows("64/64")) << "medals that were missed in the first cup can't be won later";

    const Ref<ScrollView> shelf = Scenes::Find("Shelf")->Get<ScrollView>();
    // The cases build on each other: a short drag falls back to 0, a long one snaps to 1, and a
    // short one the other way returns to that 1. The drag is split in two moves, and the finger
    // rests before it lifts.
    for (const auto [pixels, position] : {std::pair(-60.0f, 0), {-170.0f, 1}, {60.0f, 1}}) {
        Finger().Press(Scenes::Find("CanyonCup")).MoveBy({pixels / 2, 0}).MoveBy({pixels / 2, 0}).Hold(20).Lift();
        Step(50);
        EXPECT_NEAR(shelf->Position().x, position, 0.01) << pixels;
    }
    Tap("MoonCup");
    AwaitScreen("CAREER_LEVELS");
    // Moves the shelf away while it is out of sight, so that the position found on the return must
    // come from the cup that was left and not from where the shelf happened to stand.
    shelf->SetPosition({0, 1});
    Display::Press(Key::Escape);
    AwaitScreen("CAREER_CUPS");
    EXPECT_NEAR(shelf->Position().x, 1, 0.01) << "it opens at the cup that was left";

    shelf->TurnWheel(1);
    Step(50);
    EXPECT_NEAR(shelf->Position().x, 0, 0.01);
}

TEST_F(CareerMap, HasABadgeForTheCupsThatAreWithinReachAndNotBegun) {
    BeginWith({1});
    // Exactly the rating the third cup asks for, so equality has to suffice. The first cup has
    // been begun and the added one is secret, which leaves the second and third: "2".
    User::Me()->SkillRating = LevelManager::Instance()->CareerCups[2]->requiredTrophies;
    const Ref<CareerCupDef> hidden = Assets::Make<CareerCupDef>();
    hidden->secret = true;
    LevelManager::Instance()->CareerCups.push_back(hidden);
    const Ref<CareerUIIndicator> badge = Scenes::Find("Career")->InChildren<CareerUIIndicator>();
    badge->showCareerChestAmountInsteadOfNewCupsAmount = badge->showExclamationMarkInsteadOfNumber = false;
    Step(25);
    EXPECT_TRUE(badge->displayRoot->ActiveSelf());
    EXPECT_EQ(badge->newCupsText->GetText(), "2");
}

TEST_F(CareerMap, LeadsThroughTheSearchIntoAnOnlineLevel) {
    // Eleven levels are the eight of the first cup and three of the second, so the map chooses cup
    // 1, track 3, the level whose goals are read after the race.
    BeginWith({1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1});
    OpenMap("CanyonCup");
    ASSERT_EQ(GameManager::careerLevel->gameType, GameType::MULTIPLAYER);
    RaceChosenLevel();
    EXPECT_TRUE(GameManager::IsOnline());
    EXPECT_TRUE(RaceGoalManager::Instance()->GetGoalStates(1, 3)[0]);
    EXPECT_FALSE(RaceGoalManager::Instance()->IsMultiplayerCareer()) << "the next online race is none of the career";
}

} // namespace
