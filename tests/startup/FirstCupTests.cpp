#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "garage/drivers/TutorialCustomizationController.h"
#include "localserver/store/Database.h"
#include "localserver/store/Migrations.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/goals/RaceGoalManager.h"
#include "support/Display.h"
#include "support/ScreenLook.h"
#include "support/SloppyDriver.h"
#include "support/StartTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

constexpr int firstCupIndex = 4;

class FirstCup : public StartTest {
protected:
    FirstCup() : StartTest(ScreenLook::Options()) { entry = Game::Entry::FromTheStart; }

    static FtueCupController& Cup() { return *FtueCupController::Instance(); }
    static const Json& OwnDriver() { return User::Me()->UserData["CHARACTER"]; }

    static PlayerChange Passed(std::vector<int> levels, int trophies = 0) {
        return [=](Account& player) {
            player.SkillRating = trophies;
            player.Career.clear();
            for (const int level : levels)
                player.Career.push_back({firstCupIndex, level, 1});
        };
    }

    static void AwaitChests() {
        ASSERT_TRUE(RunUntilReally([] { return !Cup().IsGrantingChests(); }));
    }

    void AnswerAllQuestions() {
        ScreenLook::Shrink();
        Consent();
        ASSERT_TRUE(AwaitPopup("PersonalizedAdsPopup"));
        Press("Decline");
        ASSERT_TRUE(AwaitPopup("DownloadingAssetsPopup"));
        Press("Go");
    }

    void LaunchToTheDriverChoice() {
        Launch();
        AnswerAllQuestions();
        ASSERT_TRUE(AwaitPopup("CharacterSelectionPopup"));
    }

    static void AwaitCreator() {
        ASSERT_TRUE(RunUntilReally([] { return bool(RaceController::Instance()); }));
        ASSERT_TRUE(RunUntil([] { return Display::Shows(Texts::Of("CREATOR_TITLE")); }));
        Frames(2);
    }

    static void Look(const SceneObject& root, const std::string& view) {
        ScreenLook::Check(root, view);
        ScreenLook::Shrink();
    }
};

TEST_F(FirstCup, LeadsANewPlayerFromTheDriverChoiceThroughARaceToTheNextOne) {
    std::vector<std::string> choices;
    CharacterSelectionController::CharacterAppearanceChanged.Add(this, [&](std::string id) { choices.push_back(id); });
    CharacterSelectionPopupHelper::DriverChosen.Add(this, [&] { choices.push_back("chosen"); });
    LaunchToTheDriverChoice();
    Press("Girl");
    Press("Skin0");
    Look(*Popup()->object, "DriverChoice");
    Press("Choose");
    Display::Press(Key::Enter);
    AwaitCreator();
    EXPECT_THAT(choices, ElementsAre("male", "female", "skin0", "chosen"));
    EXPECT_EQ(OwnDriver()["HAIR"], Json("HairBob"));

    // The race waits however long it takes, and a tile goes round: twice is the same head again.
    Frames(300);
    EXPECT_FALSE(RaceController::Instance()->HasStarted());
    for (const char* tile : {"Head", "Head", "Top"})
        Finger().Tap(Display::Piece("Customization")->Find(tile));
    Frames(20);
    for (const char* language : {"ru", "zh", "en"}) {
        Texts::SetLanguage(language);
        Look(*Display::Piece("Customization"), "Creator");
    }
    Display::Press(Key::Enter);
    ASSERT_TRUE(RunUntil([] { return Display::Shows(Texts::Of("BUTTON_GOT_IT")); }));
    const Json saved = StoredPlayer().UserData["CHARACTER"];
    for (const auto& [slot, item] : {std::pair{"HEAD", "HeadRound"},
                                     {"HAIR", "HairBob"},
                                     {"BODY", "TopSailor"},
                                     {"SKIN", "SkinDeep"},
                                     {"HAIRCOLOR", "HairGinger"}})
        EXPECT_EQ(saved[slot], Json(item)) << slot;
    EXPECT_EQ(GameHelper::Instance()->GetPlayer()->User->UserData["CHARACTER"], saved);

    SloppyDriver driver(TestRace::OwnKart()->object, 0.2f);
    ASSERT_TRUE(RunUntil(
        [&] {
            driver.Drive();
            Input::FeedKey(Key::Enter, Time::scale == 0 && Time::Frame() % 2 == 0);
            return TestRace::State() == RaceState::FINISHED;
        },
        300));
    TestRace::ShowResults();
    ASSERT_TRUE(AwaitPopup("InputPopup"));
    Press("Ok");
    Frames(150);
    EXPECT_EQ(Display::Shows(Texts::Of("BUTTON_RACE_AGAIN")), !RaceGoalManager::Instance()->IsRaceExtraGoal1Met());
    Display::Press(Key::Enter);
    ASSERT_TRUE(AwaitHome());
    EXPECT_THAT(User::Me()->ClaimedChests, ElementsAre("ftueLeagueChest1"));
    EXPECT_FALSE(Cup().IsFtueCupFinished());

    Launch();
    ASSERT_TRUE(AwaitHome());
    MatchmakingHelper::Instance()->SetQueue(std::string(MatchmakingHelper::rankedQueue));
    MenuStateController::OpenMenu("MATCHMAKING");
    ASSERT_TRUE(RunUntilReally([] { return bool(RaceController::Instance()); }));
    EXPECT_EQ(Cup().GetFtueCupRaceIndex(), 1);
}

TEST_F(FirstCup, BeginsAgainForWhoLeavesBeforeTheFirstFinish) {
    for (int start = 0; start < 2; ++start) {
        LaunchToTheDriverChoice();
        Press("Choose");
        AwaitCreator();
        EXPECT_TRUE(Cup().IsFirstFtueCupRace());
    }
}

TEST_F(FirstCup, EndsWithItsLastLevelOrWithItsTrophies) {
    LogIn(Passed({}));
    const int endRank = Shared::sharedData().Rank.FtueEndRank;
    User::Me()->SkillRating = endRank - 1;
    EXPECT_FALSE(Cup().IsFtueCupFinished());
    User::Me()->SkillRating = endRank;
    EXPECT_TRUE(Cup().IsFtueCupFinished());

    ChangePlayer(Passed({0, 1, 2}));
    LogIn();
    AwaitChests();
    EXPECT_FALSE(Cup().IsFtueCupFinished());
    ChangePlayer(Passed({0, 1, 2, 3}));
    LogIn();
    AwaitChests();
    EXPECT_EQ(User::Me()->ClaimedChests.size(), 4u);
    User::Me()->SkillRating = 0;
    EXPECT_TRUE(Cup().IsFtueCupFinished());
}

TEST_F(FirstCup, AsksAgainForAChestThatWasRefusedAndNeverForOneThatCame) {
    LogIn(Passed({}));
    // The server has lost the first medal that the game remembers.
    ChangePlayer(Passed({0, 2}));
    Backend::Instance()->Login([&](const HttpRequest&) { ChangePlayer(Passed({2})); });
    ASSERT_TRUE(RunUntilReally([] { return Cup().IsGrantingChests(); }));
    AwaitChests();
    EXPECT_THAT(User::Me()->ClaimedChests, ElementsAre("ftueLeagueChest3"));
    EXPECT_EQ(Cup().GetNextLevel(), Cup().GetFtueCup()->careerLevelDefs[1]);
    TakeErrors();

    LogIn();
    AwaitChests();
    EXPECT_THAT(User::Me()->ClaimedChests, UnorderedElementsAre("ftueLeagueChest1", "ftueLeagueChest3"));
    EXPECT_EQ(User::Me()->Chests.size(), 2u);
}

TEST_F(FirstCup, CountsAsFinishedInAGameThatLacksIt) {
    Launch();
    std::erase(LevelManager::Instance()->CareerCups, Cup().GetFtueCup());
    Cup().OnAwake();
    AnswerAllQuestions();
    ASSERT_TRUE(AwaitHome());
    Frames(100);
    EXPECT_TRUE(Display::Shows(Texts::Of("TITLE_LEAGUE_RACE")));
    EXPECT_TRUE(User::Me()->ClaimedChests.empty());

    ASSERT_TRUE(StartCareerLevel(0));
    TestRace::AwaitGrid();
    TestRace::Start();
    EXPECT_FALSE(Cup().IsFtueCupRace());
}

TEST_F(FirstCup, OffersItsCreatorOnlyToWhoHasNoTrophies) {
    LogIn(Passed({0}, 10));
    TestRace::Load();
    TestRace::Start();
    const auto creator = Scenes::FindFirst<TutorialCustomizationController>();
    EXPECT_FALSE(creator->TrySetCustomizationState());
    EXPECT_FALSE(Display::Shows(Texts::Of("CREATOR_TITLE")));
    User::Me()->SkillRating = 0;
    EXPECT_TRUE(creator->TrySetCustomizationState());
    Frames(2);
    EXPECT_TRUE(Display::Shows(Texts::Of("CREATOR_TITLE")));
    EXPECT_FALSE(Display::Piece("Display")->ActiveSelf());
}

TEST_F(FirstCup, IsNotForAnAccountFromBeforeItExisted) {
    PlayOnce();
    StopServer();
    {
        constexpr std::size_t firstCupMigration = 4;
        Database file(ScratchFolder() + "/server/players.sqlite", migrations);
        file.Run(migrations[firstCupMigration]);
    }
    StartServer();
    Launch();
    ASSERT_TRUE(AwaitHome());
    EXPECT_TRUE(Cup().IsFtueCupFinished());
    EXPECT_TRUE(User::Me()->Chests.empty());
}

} // namespace
