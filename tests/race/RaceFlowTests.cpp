#include "engine/assets/Assets.h"
#include "engine/documents/Settings.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartResetController.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/ai/Autopilot.h"
#include "race/ai/KartAIController.h"
#include "race/ai/SelfPlayingAI.h"
#include "race/core/GameInitializer.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceObjectActivator.h"
#include "race/core/SpawnManager.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "startup/LoadingTransitionController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/pickups/CoinController.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class RaceFlow : public GameTest {
protected:
    static double SecondsUntil(RaceState state) {
        const double begin = Time::Now();
        RunUntil([&] { return TestRace::State() == state; }, 60);
        return Time::Now() - begin;
    }

    static void Tap() {
        Input::BeginTouch(0, {640, 500});
        Frames();
        Input::EndTouch(0);
    }
};

TEST_F(RaceFlow, TheIntroTakesSevenSecondsAndTheCountdownThree) {
    TestRace::Load();
    const Vec3 grid = TestRace::Karts()[1]->transform->Position();
    EXPECT_NEAR(SecondsUntil(RaceState::STARTING), 7, 0.05);
    EXPECT_NEAR(SecondsUntil(RaceState::RACE), 3, 0.05);
    EXPECT_LT(Distance(TestRace::Karts()[1]->transform->Position(), grid), 0.2f);
    EXPECT_EQ(TestRace::OwnKart()->GetCurrentPosition(), 2);
    EXPECT_LT(TestRace::OwnKart()->GetRaceProgress(), 0);
}

TEST_F(RaceFlow, TheLoadingPictureStaysWhileARaceIsPrepared) {
    LoadingTransitionController& cover = *LoadingTransitionController::Instance();
    bool isPrepared = false;
    cover.LoadingTransitionOpen({});
    Frames(30);
    cover.StayFor(LevelManager::Instance()->Start([&]() -> Routine { co_await Until([&] { return isPrepared; }); }));
    cover.LoadingTransitionClose();
    Frames(30);
    EXPECT_EQ(cover.transitionRoot->alpha, 1);
    isPrepared = true;
    Frames(30);
    EXPECT_FALSE(cover.transitionRoot->object->ActiveSelf());
}

TEST_F(RaceFlow, ATapDropsTheIntroButNotTheCountdown) {
    TestRace::Load();
    EXPECT_FALSE(RaceController::Instance()->startHelper.Skipped());
    Tap();
    EXPECT_TRUE(RaceController::Instance()->startHelper.Skipped());
    EXPECT_LT(SecondsUntil(RaceState::STARTING), 0.05);
    Frames(49);
    Tap();
    EXPECT_NEAR(SecondsUntil(RaceState::RACE), 2, 0.05);
}

TEST_F(RaceFlow, WhenThePlayerFinishesTheOthersGetEstimatedTimes) {
    const Autopilot autopilot("RivalSkills/Ace");
    TestRace::Load({.trackID = "Test_Loop", .laps = 2, .bots = 2});
    TestRace::Karts()[1]->Get<KartAIController>()->UpdateBotSpeedMultiplier(0.6f);
    TestRace::Start();
    const double start = Time::Now();
    TestRace::Finish();

    const std::vector<RaceResult>& results = ResultsController::SortedResults;
    ASSERT_EQ(results.size(), 3u);
    for (const RaceResult& result : results) {
        ASSERT_EQ(result.LapTimes.size(), 2u);
        EXPECT_NEAR(result.LapTimes[0] + result.LapTimes[1], result.TotalTime, 0.001);
    }
    const float ownTime = TestRace::OwnKart()->GetTotalTime();
    EXPECT_NEAR(ownTime, Time::Now() - start, 0.021);
    EXPECT_EQ(results.back().Player->Username(), "Bot #1");
    EXPECT_NEAR(results.back().TotalTime, ownTime * (2 - TestRace::Karts()[1]->GetRaceProgressT()), 0.2);

    TestRace::ShowResults();
    EXPECT_FALSE(LevelManager::Instance()->IsLevel());
    EXPECT_FALSE(TestRace::OwnKart()->object->ActiveSelf());
}

TEST_F(RaceFlow, TheFirstThreeFinishInConfettiButNeverTheLast) {
    for (const auto& [bots, celebrated] : {std::pair{4, 3}, {1, 1}, {0, 0}}) {
        TestRace::Load(TestRace::Short(bots));
        TestRace::Start();
        Frames(10);
        int inConfetti = 0;
        for (const Ref<LapCheck>& kart : TestRace::Karts()) {
            LapCheck::OnPlayerFinished.Raise(kart);
            inConfetti += kart->object->Find("FinishConfetti") ? 1 : 0;
        }
        EXPECT_EQ(inConfetti, celebrated) << bots << " rivals";
    }
}

TEST_F(RaceFlow, ARaceCanBeRestartedLeftAndFollowedAtOnceByAnother) {
    const Autopilot autopilot;
    const auto expectFreshRace = [](std::size_t karts) {
        TestRace::Start();
        Frames(10);
        EXPECT_EQ(TestRace::State(), RaceState::RACE);
        EXPECT_EQ(GameHelper::Instance()->Karts().size(), karts);
        EXPECT_EQ(Scenes::FindAll<LapCheck>().size(), karts);
    };
    TestRace::Load();
    TestRace::Start();
    TestRace::Finish();
    TestRace::Load(TestRace::Short(4));
    expectFreshRace(5);

    UIController::OnRestartButton.Raise();
    TestRace::AwaitGrid();
    expectFreshRace(5);

    UIController::OnExitButton.Raise();
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    EXPECT_FALSE(RaceController::Instance());
}

TEST_F(RaceFlow, ATrackThatCannotBeLoadedLeadsToTheMenu) {
    WriteContent("Scenes/Test_Loop.json", "[{");
    ASSERT_TRUE(StartRace(TestRace::Short()));
    EXPECT_FALSE(LevelManager::Instance()->Load("City_Speedway", GameType::TIME_TRIAL));
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
    EXPECT_THAT(TakeErrors(), ElementsAre("Already loading level!", HasSubstr("Test_Loop")));

    TestRace::Load({.trackID = "city_speedway"});
    EXPECT_EQ(LevelManager::Instance()->GetCurrentLevel()->trackID, "City_Speedway");
}

TEST_F(RaceFlow, RefusesWhatCannotBeRaced) {
    const std::pair<RaceRequest, const char*> cases[] = {{{.trackID = "Nowhere"}, "Level not found: Nowhere"},
                                                         {{.laps = 0}, "1 to 10 laps"},
                                                         {{.bots = 8}, "0 to 7 bots"},
                                                         {{.type = GameType::CAREER}, "no career level"},
                                                         {{.type = GameType::GHOST}, "no ghost"},
                                                         {{.type = GameType::MULTIPLAYER}, "server"}};
    for (const auto& [request, reason] : cases) {
        EXPECT_FALSE(StartRace(request));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(reason)));
    }
    EXPECT_FALSE(LevelManager::Instance()->IsLoading());
}

TEST_F(RaceFlow, ACareerLevelBringsItsOpponentsLapsAndMirroring) {
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    level->opponents = {Assets::Load<AIDef>("RivalSkills/Novice"), Assets::Load<AIDef>("RivalSkills/Ace")};
    level->opponents[1]->randomizedCharacter = false;
    level->opponents[1]->character = CharacterBuilder::Instance()->GetRandomCharacter();
    level->opponents[1]->character->characterName = "Mabel";
    level->lapCount = 4;
    level->mirroredTrack = true;
    TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
    TestRace::Start();

    EXPECT_EQ(RaceController::Instance()->LapCount, 4);
    EXPECT_EQ(TestRace::Karts().at(2)->Get<KartAIController>()->GetAIDef(), level->opponents[1]);
    EXPECT_EQ(TestRace::Karts().at(2)->object->name, "Mabel's Kart");
    const Ref<Transform> own = TestRace::OwnKart()->transform;
    const Vec3 toItsRight = Camera::Main()->WorldToScreen(own->Position() + own->Right() * 2);
    EXPECT_LT(toItsRight.x, Camera::Main()->WorldToScreen(own->Position()).x);
}

TEST_F(RaceFlow, ACareerLevelHasNoSayInTheNextRace) {
    TestRace::ChooseCareerLevel()->disableStartBoost = true;
    TestRace::Load();
    EXPECT_FALSE(GameManager::careerLevel);
}

TEST_F(RaceFlow, TheButtonsOfTheRaceGoAtTheFinish) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(0));
    TestRace::Start();
    ASSERT_TRUE(UIController::Instance()->resetButton->ActiveSelf());
    TestRace::Finish();
    EXPECT_FALSE(UIController::Instance()->resetButton->ActiveSelf());
}

TEST_F(RaceFlow, AChallengeFailsWhenItsTimeIsUsedUp) {
    TestRace::ChooseCareerLevel()->startTime = 3;
    std::vector<std::string> events;
    RaceController::OnRaceEnd.Add(this, [&] { events.push_back("end"); });
    RaceController::OnRaceFailed.Add(this, [&] { events.push_back("failed"); });
    TestRace::Load({.type = GameType::CHALLENGE, .trackID = "Test_Loop"});
    const Vec3 spawn = SpawnManager::Instance()->timeTrialSpawn->Position();
    EXPECT_LT(Distance(TestRace::OwnKart()->transform->Position().XZ(), spawn.XZ()), 0.1f);

    TestRace::Start();
    RaceController::Instance()->AddChallengeTime(2, GameType::CHALLENGE);
    EXPECT_NEAR(SecondsUntil(RaceState::FINISHED), 5, 0.05);
    EXPECT_TRUE(RaceController::Instance()->RaceFailed);
    EXPECT_THAT(events, ElementsAre("end", "failed"));
}

TEST_F(RaceFlow, TheFirstCupHoldsPickUpsBackAndCannotBeRestartedMidway) {
    TestRace::ChooseCareerLevel();
    FtueCupController::Instance()->cupIndex = 1;
    const Autopilot autopilot;
    TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
    const Ref<CoinController> coin = Scenes::FindFirst<CoinController>();
    const Ref<RaceObjectActivator> activator = Make<RaceObjectActivator>();
    activator->itemBoxRoot = coin->object->Root();
    activator->targetT = 0.25f;
    TestRace::Start();
    EXPECT_FALSE(coin->object->ActiveSelf());
    ASSERT_TRUE(RunUntil([&] { return coin->object->ActiveSelf(); }, 30));
    EXPECT_NEAR(TestRace::OwnKart()->GetRaceProgress(), 0.25, 0.01);

    UIController::OnRestartButton.Raise();
    EXPECT_FALSE(LevelManager::Instance()->IsLoading());
    EXPECT_EQ(TestRace::OwnKart()->Get<KartResetController>()->ResetCount(), 1);
}

TEST_F(RaceFlow, ThePreviewGlidesRoundTheTrackWithoutARace) {
    Assets::Load<SceneObject>("Race/RaceSetup")->Get<GameInitializer>()->enableDebugMode = true;
    ASSERT_TRUE(OpenScene("Test_Loop"));
    const Vec3 start = Camera::Main()->transform->Position();
    Frames(100);
    EXPECT_GT(Distance(Camera::Main()->transform->Position(), start), 30);
    EXPECT_EQ(Scenes::FindAll<KartDef>().size(), 6u);
    EXPECT_FALSE(Scenes::FindFirst<LapCheck>());
    Scenes::FindFirst<Button>()->clicked.Raise();
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
}

TEST_F(RaceFlow, TheGameCanPlayItself) {
    const Ref<SelfPlayingAI> soak = Make<SelfPlayingAI>();
    TestRace::Load();
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, 60));
    EXPECT_EQ(soak->raceStarts, 1);
}

TEST_F(RaceFlow, RemembersTheChosenTrackAndTellsOfChangesOnly) {
    LevelManager& levels = *LevelManager::Instance();
    std::vector<std::string> told;
    LevelManager::OnLevelSelected.Add(this, [&](Ref<TrackDef> track) { told.push_back(track->trackID); });
    levels.SelectRandomLevel();
    for (const char* choice : {"City_Speedway", "test_loop", "Test_Loop", "Nowhere"})
        levels.SelectLevel(choice);
    EXPECT_THAT(told, ElementsAre("Test_Loop"));
    EXPECT_EQ(Settings::Text("selected_level"), "Test_Loop");
    EXPECT_FALSE(levels.IsRandomLevel());
    for (const bool mirrored : {true, false}) {
        levels.SetIsRandomMirrored(mirrored);
        EXPECT_EQ(levels.IsRandomMirrored(), mirrored);
    }
}

TEST_F(RaceFlow, TheCareerBeginsWithThreeLevelsAndCountsThreeMedalsForEachThatIsListed) {
    LevelManager& levels = *LevelManager::Instance();
    levels.CareerCups = {Assets::Make<CareerCupDef>(), Assets::Make<CareerCupDef>()};
    for (const int cup : {0, 0, 0, 0, 1})
        levels.CareerCups[cup]->careerLevelDefs.push_back(Assets::Make<CareerLevelDef>());
    levels.CareerCups[1]->secret = true;
    EXPECT_EQ(RaceGoalManager::Instance()->GetTotalCupMedals(0), 12);
    EXPECT_EQ(RaceGoalManager::Instance()->GetTotalCupMedals(1), 3);
    EXPECT_EQ(RaceGoalManager::Instance()->GetTotalCareerMedals(), 12);

    GameManager::careerLevel = nullptr;
    EXPECT_FALSE(levels.IsBeginningLevels());
    for (int level = 0; level < 4; ++level) {
        GameManager::careerLevel = levels.CareerCups[0]->careerLevelDefs[level];
        EXPECT_EQ(levels.IsBeginningLevels(), level < 3);
    }
}

TEST_F(RaceFlow, AKartIsDrawnBetweenItsLastTwoSteps) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(0));
    TestRace::Start();
    Frames(100);
    EXPECT_EQ(LevelManager::Instance()->GetSceneName(), "Test_Loop");
    const MyInterpolateController& drawn = *TestRace::OwnKart()->InChildren<MyInterpolateController>();
    const InterpolateData& steps = *drawn.GetData();
    const float step = Distance(steps.interpolatePositionFrom, steps.interpolatePositionTo);
    EXPECT_GT(step, 0.1f);
    const Vec3 place = drawn.GetMultiplayerTransform()->Position();
    EXPECT_LE(Distance(place, steps.interpolatePositionFrom), step + 0.01f);
    EXPECT_LE(Distance(place, steps.interpolatePositionTo), step + 0.01f);

    const Ref<SceneObject> kart = TestRace::OwnKart()->object;
    EXPECT_EQ(GameInitializer::GetChildByName(kart, kart->name), kart);
    EXPECT_EQ(GameInitializer::GetChildByName(kart, drawn.object->name), drawn.object);
    EXPECT_FALSE(GameInitializer::GetChildByName(kart, "Trailer"));
}

TEST_F(RaceFlow, ACoinChargesTheBatteryAndComesBackForTheNextKart) {
    TestRace::Load(TestRace::Short(0));
    const Ref<CoinController> coin = Scenes::FindFirst<CoinController>();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    coin->object->Parent()->transform->SetPosition(kart->transform->ToWorld({0, 0, 10}));
    const Vec3 size = coin->modelRoot->LocalScale();
    const Vec3 home = coin->transform->Position();
    TestRace::Start();

    ASSERT_TRUE(RunUntil([&] { return !coin->object->ActiveSelf(); }, 3));
    EXPECT_NEAR(kart->Get<KartBatteryController>()->GetChargePercent(), 0.1, 0.01);
    Frames(35);
    EXPECT_TRUE(coin->object->ActiveInHierarchy());
    EXPECT_LT(Distance(coin->transform->Position(), home), 0.001f);
    EXPECT_EQ(coin->modelRoot->LocalScale(), size);
    EXPECT_EQ(kart->Get<KartBatteryController>()->GetCollectedCoinAmount(), 1);
}

} // namespace
