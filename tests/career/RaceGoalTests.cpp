/*
 * Checks how the goals of a career race are judged, how they turn into medals, and how the medals
 * on the device and on the server are brought together. One test drives a real race and then edits
 * its results to reach the borders of each rule; the others skip the race and call its end
 * directly through EndRaceWith. Medals are three bits per level, 1 for the main goal and 2 and 4
 * for the extra ones, and new bits are added to those already held. The tests compare the goal
 * manager, the cache in the settings and the server's record.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"
#include "support/PlayerTest.h"
#include "support/TestRace.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "weapons/core/DamageController.h"

namespace {

using enum CareerGoalType;

class RaceGoals : public PlayerTest {
protected:
    static RaceGoalManager& Goals() { return *RaceGoalManager::Instance(); }

    // Makes a definition in memory, so a goal can be judged without belonging to a level.
    static Ref<CareerGoalDef> Goal(CareerGoalType type, int requiredValue = 0) {
        const Ref<CareerGoalDef> goal = Assets::Make<CareerGoalDef>();
        goal->goalType = type;
        goal->requiredValue = requiredValue;
        return goal;
    }

    /// Ends a race of the current level whose goals are met or not as these bits say.
    static void EndRaceWith(int bits) {
        // FINISH stands for a goal that is met and GHOST for one that isn't. With 5, the main goal
        // and the second extra goal become FINISH and the first extra goal GHOST.
        const auto goal = [bits](int bit) { return Goal(bits & bit ? FINISH : GHOST); };
        CareerLevelDef& level = *GameManager::careerLevel;
        std::tie(level.raceGoal, level.extraGoal1, level.extraGoal2) = std::tuple(goal(1), goal(2), goal(4));
        GameManager::gameType = GameType::CAREER;
        Goals().CareerRaceEnd();
        // Waits for the save to end, since callers read the server's record right afterwards.
        ASSERT_TRUE(RunUntil([] { return !Backend::Instance()->IsSaving(); }));
    }

    int BitsOnServer(int cup, int track) { return CareerCache::BitsIn(StoredPlayer().Career, cup, track); }

    /// With these medals on the device. Gives the number of levels that were sent.
    int LogInAgainWith(const std::string& cache) {
        // Written and saved before the game starts anew, because that start is what picks the
        // cache up. The listener is then added before the login, so that no answer is missed.
        Settings::Set("careerCache", cache);
        Settings::Save();
        StartGame(port);
        int sent = 0;
        const Ref<SceneObject> listener = SceneObject::CreateEmpty("Listener");
        Backend::OnResponse.Add(listener, [&](HttpRequest& request) { sent += request.Url().contains("/career/"); });
        EXPECT_TRUE(AwaitLogin());
        EXPECT_TRUE(RunUntil([] { return !Backend::Instance()->IsSaving(); }));
        // The callback holds a reference to the local count, so its listener must be gone before
        // this function returns.
        listener->DestroyNow();
        return sent;
    }
};

TEST_F(RaceGoals, AreJudgedByWhatThePlayerDidInThisRace) {
    LogIn();
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    // The ghost's time of 200 is the border for the GHOST checks at the end of this test.
    WriteContent("Slow.bytes", TestRace::StraightGhost(200));
    level->lapCount = 2;
    level->opponents = {Assets::Load<AIDef>("RivalSkills/Novice")};
    level->ghosts = {Assets::Load<TextAsset>("Slow.bytes")};
    level->itemDrops = {{{1000, {{"COIN", 1}, {"BOOST", 1}}}}};
    const Autopilot autopilot("RivalSkills/Ace");
    TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
    TestRace::Start();
    const std::uint32_t me = GameHelper::Instance()->GetPlayer()->ID, rival = me + 1;
    // Four hits, of which two count for HITENEMY: those by the player on the rival. Hitting
    // oneself and being hit add nothing.
    for (const auto& [shooter, target] : {std::pair(me, rival), {me, rival}, {me, me}, {rival, me}})
        DamageController::OnTakeDamage.Raise(shooter, target, "ROCKET");
    TestRace::Finish();

    EXPECT_EQ(Goals().GetGoalProgress(*Goal(HITENEMY)), 2);
    EXPECT_GT(Goals().GetGoalProgress(*Goal(DRIFT)), 0);
    for (const CareerGoalType type : {BOLTS, DRIFT, DRIFTBOOST, JUMPBOOST, HITENEMY, PURPLEBOOST}) {
        // Whatever number the race came to, a goal of just that number is met and one more is not,
        // so the test depends on no exact driving.
        const int count = Goals().GetGoalProgress(*Goal(type)).value();
        EXPECT_TRUE(Goals().CheckGoalSuccess(Goal(type, count))) << EnumName(type);
        EXPECT_FALSE(Goals().CheckGoalSuccess(Goal(type, count + 1))) << EnumName(type);
    }

    std::vector<RaceResult>& results = ResultsController::SortedResults;
    ASSERT_EQ(results.size(), 2u);
    // Puts the rival first and the player last, whoever won, so that the entries can be edited by
    // position. This comes before the reference to the player's entry is taken, as the swap
    // exchanges what the entries hold.
    if (results[0].Player->IsMe)
        std::swap(results[0], results[1]);
    results[0].LapTimes = {31, 30};
    RaceResult& own = results[1];
    own.Placement = 3;
    EXPECT_TRUE(Goals().CheckGoalSuccess(Goal(PLACEMENT, 3)));
    EXPECT_FALSE(Goals().CheckGoalSuccess(Goal(PLACEMENT, 2)));
    // The rival's best lap is 30. The player's 40 shows that the best lap counts and not the
    // first, and an equal 30 isn't the fastest.
    for (const auto& [lap, isFastest] : {std::pair(29.9f, true), {30, false}}) {
        own.LapTimes = {40, lap};
        EXPECT_EQ(Goals().CheckGoalSuccess(Goal(FASTESTLAP)), isFastest) << lap;
    }
    // Equalling the ghost isn't beating it, and a total of 0, though below 200, doesn't count as a
    // time.
    for (const auto& [time, beatsGhost] : {std::pair(199.9f, true), {200, false}, {0, false}}) {
        own.TotalTime = time;
        EXPECT_EQ(Goals().CheckGoalSuccess(Goal(GHOST)), beatsGhost) << time;
    }
}

TEST_F(RaceGoals, EarnMedalsOnlyWithTheMainGoalAndNeverLoseThem) {
    LogIn();
    const int medalsBefore = Goals().GetTotalMedalsCollected();
    // Level 10 is cup 1, track 2, because 10 = 1 × 8 + 2.
    LevelManager::Instance()->SelectCareerLevel(10);
    // Both extra goals without the main one earn nothing, yet the race still counts as the first
    // career race finished.
    EndRaceWith(6);
    EXPECT_EQ(Goals().GetCareerBits(1, 2), 0);
    EXPECT_EQ(BitsOnServer(1, 2), 0);
    EXPECT_FALSE(Settings::Has("CareerLevelProgress"));
    EXPECT_EQ(Settings::Int("FIRST_CAREER_RACE_FINISHED"), 1);

    EndRaceWith(5);
    EXPECT_EQ(BitsOnServer(1, 2), 5);
    EXPECT_THAT(Settings::Text("careerCache"), testing::HasSubstr(R"({"CupId":1,"TrackId":2,"RewardBits":5})"));
    EXPECT_EQ(Settings::Text("CareerLevelProgress"), R"({"NEXTCAREERLEVEL":true,"NEXTLEVELCUP":1,"NEXTLEVELTRACK":2})");
    // Bits 1 and 4 are two medals; the total counts bits and not their value of 5.
    EXPECT_EQ(Goals().GetTotalMedalsCollected(), medalsBefore + 2);

    // The last race is reported as it went, with 3, while the stored medals are joined: 5 | 3 = 7.
    EndRaceWith(3);
    EXPECT_EQ(Goals().GetLastRaceGoals(), GoalStatesOf(3));
    EXPECT_EQ(Goals().GetCareerBits(1, 2), 7);
}

TEST_F(RaceGoals, StartTheTutorialOnceAndStoreNothingForALevelOfAnotherCup) {
    LogIn();
    LevelManager::Instance()->SelectCareerLevel(0);
    for (const bool isFirstPass : {true, false}) {
        EndRaceWith(1);
        // Reads the flag and clears it in one go, so that the second pass shows whether it has
        // been set again.
        EXPECT_EQ(std::exchange(MenuTutorialController::startCareerTutorial, false), isFirstPass);
    }

    const std::string stored = Settings::Text("careerCache");
    // The level that was raced still belongs to the first cup, so cup and level no longer fit
    // together. The race must then leave both cache and server as they were.
    LevelManager::selectedCup = LevelManager::Instance()->CareerCups[1];
    EndRaceWith(7);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("not in the selected cup")));
    EXPECT_EQ(Settings::Text("careerCache"), stored);
    EXPECT_EQ(BitsOnServer(0, 0), 1);
}

TEST_F(RaceGoals, AreBroughtInStepWithTheServerAtTheLogin) {
    LogIn([](Account& player) { player.Career.insert(player.Career.end(), {{0, 1, 3}, {0, 2, 7}}); });
    // For cup 0, track 1 the server has 3 and the device 5, joined to 7; cup 2, track 0 is known
    // to the device alone. These two are sent, while cup 0, track 2 is already complete on the
    // server.
    EXPECT_EQ(LogInAgainWith(R"([{"CupId":0,"TrackId":1,"RewardBits":5}, {"CupId":2,"TrackId":0,"RewardBits":1}])"), 2);
    for (const CareerReward& level : {CareerReward{0, 1, 7}, {0, 2, 7}, {2, 0, 1}}) {
        EXPECT_EQ(Goals().GetCareerBits(level.CupId, level.TrackId), level.RewardBits);
        EXPECT_EQ(BitsOnServer(level.CupId, level.TrackId), level.RewardBits);
    }

    // The server takes this, but never lists the ninth bit.
    EXPECT_EQ(LogInAgainWith(R"([{"CupId":0,"TrackId":1,"RewardBits":263}])"), 1);

    // A cache that can't be parsed costs one error and sends nothing; the medals come from the
    // server's record instead.
    EXPECT_EQ(LogInAgainWith("[{"), 0);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    EXPECT_EQ(Goals().GetCareerBits(2, 0), 1);
}

} // namespace
