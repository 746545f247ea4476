/*
 * Plays the career levels with computer drivers and checks that they can be won with the kart a
 * player would have by then. The fixture selects the level, simulates league races up to the
 * trophies its cup requires and copies the resulting kart and parts to User::Me(); the tests then
 * load and drive the level. The aliases of CareerLevel exist because parameters belong to a
 * suite's name, so each can run on its own levels. CareerCups drives nothing and only walks
 * through the maps.
 */
#include "engine/base/Random.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Image.h"
#include "kart/data/KartManager.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/transport/NetUtils.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/SimulatedPlayerTest.h"
#include "support/TestRace.h"
#include "support/ThumbDriver.h"

#include <cstdlib>

namespace {

// Medals are bits, one for each of three goals: 1 + 2 + 4 = 7.
constexpr int cupCount = 4, levelsInCup = 8, allMedals = 7;
constexpr std::string_view regular = "RivalSkills/Regular", ace = "RivalSkills/Ace";

/// The parameter is the level's id. With VANTOR_ALL_MEDALS in the environment the extra goals must be met as well.
class CareerLevel : public SimulatedPlayerTest, public testing::WithParamInterface<int> {
protected:
    // The order matters: selecting the level also sets selectedCup, whose trophies the next call
    // reads.
    CareerLevel() {
        Game::Begin();
        LevelManager::Instance()->SelectCareerLevel(GetParam());
        TakeKartOfPlayerWith(LevelManager::selectedCup->requiredTrophies);
    }

    /// The first kart, as far as league races alone have brought it by the evening on which they give these trophies.
    void TakeKartOfPlayerWith(int trophies) {
        NewPlayer();
        PlayFirstCup();
        for (int day = 0; me.SkillRating < trophies; ++day)
            PlayDay(day);
        User::Me()->Cars = me.Cars;
        User::Me()->Parts = me.Parts;
        std::vector<BackendPart> equipped;
        for (const char* name : {"PART_ENGINE", "PART_GEARBOX", "PART_TURBO"})
            if (const BackendPart* part = me.GetPart(name))
                equipped.push_back(*part);
        // The parts must belong to the user before they are selected, since a selection drops
        // parts that are not owned. Those not won so far are simply left out.
        User::Me()->SelectPartsForKart("KART_KART", equipped);
        KartManager::Instance()->SelectKart("KART_KART");
    }

    static void Load(int seed) {
        // Seeding before the start makes a try repeatable, and another seed gives another race.
        Random::rules = Random(seed);
        ASSERT_TRUE(StartCareerLevel(GetParam()));
        TestRace::AwaitGrid();
        TestRace::Start();
    }

    static void Drive(std::string_view driver, int seed) {
        // Nothing calls the autopilot directly; it has to stay alive until Finish returns.
        const Autopilot autopilot(driver, Autopilot::Upgrades::OfPlayer);
        Load(seed);
        TestRace::Finish();
    }

    static int Won() {
        // Level 28 is 28 / 8 = 3 and 28 % 8 = 4, so the fifth level of the fourth cup.
        return RaceGoalManager::Instance()->GetCareerBits(GetParam() / levelsInCup, GetParam() % levelsInCup);
    }
};

TEST_P(CareerLevel, IsPassedByADriverWhoTriesAgain) {
    if (GameManager::careerLevel->gameType == GameType::MULTIPLAYER)
        return SUCCEED() << "the map's tests race it against a server";

    // The computer's regular driver hardly drifts in wide bends, where a person does.
    const bool needsAce = GameManager::careerLevel->gameType == GameType::DRIFT_CHALLENGE;
    // Even the last level is passed every other time, so bad luck does not use up the tries.
    for (int tries = 0; tries < 12 && Won() == 0; ++tries)
        Drive(needsAce ? ace : regular, tries);
    EXPECT_NE(Won(), 0);

    if (std::getenv("VANTOR_ALL_MEDALS")) {
        // Seeds from 100 on do not repeat the races above. The drivers take turns, as one may
        // reach a goal that the other misses.
        for (int tries = 0; tries < 80 && Won() != allMedals; ++tries)
            Drive(tries % 2 ? ace : regular, 100 + tries);
        EXPECT_EQ(Won(), allMedals);
    }
}

INSTANTIATE_TEST_SUITE_P(Career, CareerLevel, testing::Range(0, cupCount* levelsInCup));

using MirroredCareerLevel = CareerLevel;

TEST_P(MirroredCareerLevel, IsDrivenByWhoSteersAsThePictureShows) {
    ASSERT_TRUE(GameManager::careerLevel->mirroredTrack);
    Load(1);
    const Ref<LapCheck> kart = TestRace::OwnKart();
    ThumbDriver driver(kart->object, 0.16f);
    // The condition also does the steering: each time RunUntil asks whether the lap is complete,
    // the driver first reacts to the current picture.
    const auto driveOn = [&] {
        driver.Drive();
        return kart->GetCompletedLaps() > 0;
    };
    ASSERT_TRUE(RunUntil(driveOn, 90));
    EXPECT_FALSE(kart->Get<KartBoostController>()->GetDriftBoosts().empty());

    Input::FeedKey(Key::Left, true);
    Frames(10);
    const UIController& display = *UIController::Instance();
    EXPECT_EQ(display.leftIndicator->GetColor(), display.indicatorColorActive);
}

INSTANTIATE_TEST_SUITE_P(Career, MirroredCareerLevel, testing::Values(4, 28));

using CareerLevelWithGhost = CareerLevel;

TEST_P(CareerLevelWithGhost, TellsTheTimeToBeatAndShowsTheGhostToALoneDriverSoon) {
    Load(1);
    EXPECT_TRUE(Display::Shows(NetUtils::HumanTime(RaceGoalManager::Instance()->GetGhostTime().value())));

    const auto hasAppeared = [this] { return log.contains("Activating career ghost"); };
    // Both outcomes are checked. Without opponents the ghost must appear within the limit, with
    // opponents the wait must run out. The search is for the text in the log, so rewording that
    // message breaks the test.
    EXPECT_EQ(RunUntil(hasAppeared, 7), GameManager::careerLevel->opponents.empty());
}

INSTANTIATE_TEST_SUITE_P(Career, CareerLevelWithGhost, testing::Values(5, 23));

using CareerLevelWithDrift = CareerLevel;

TEST_P(CareerLevelWithDrift, CountsNothingThatTheKartDoesAfterTheVerdict) {
    const CareerGoalDef& goal = *GameManager::careerLevel->extraGoal2;
    ASSERT_EQ(goal.goalType, CareerGoalType::DRIFT);
    Drive(regular, 1);
    const KartPhysicsController& kart = *TestRace::OwnKart()->Get<KartPhysicsController>();
    // The progress is noted when the race is over. The kart must then drift further than that, or
    // an unchanged progress would prove nothing.
    const int atVerdict = RaceGoalManager::Instance()->GetGoalProgress(goal).value();
    ASSERT_TRUE(RunUntil([&] { return kart.GetDistanceDrifted() > atVerdict; }, 120));
    EXPECT_EQ(RaceGoalManager::Instance()->GetGoalProgress(goal), atVerdict);
}

INSTANTIATE_TEST_SUITE_P(Career, CareerLevelWithDrift, testing::Values(0));

class CareerCups : public GameTest {
protected:
    /// Goes through the map as far as main goals and `extras` other medals lead. Gives the levels that were met.
    static std::vector<int> Walk(const CareerCupDef& cup, int extrasInEachLevel) {
        std::vector<int> passed;
        std::vector<const NodeData*> ahead{cup.GetRootNode()};
        // Each passed level brings its main medal and the extras: three levels give 6 medals with
        // one extra each, but only 3 without. The test applies to nodes of any type, so those that
        // are not locks must require nothing.
        const auto canEnter = [&](const NodeData* node) {
            return node->lockRequiredMedals <= std::ssize(passed) * (1 + extrasInEachLevel);
        };
        // Each step uses up one node, so a tree is finished after as many steps as it has nodes.
        // Nodes still locked stay in `ahead` and are tried again once more levels are passed.
        for (std::size_t steps = 0; steps < cup.nodeDatas.size(); ++steps) {
            const auto next = std::ranges::find_if(ahead, canEnter);
            if (next == ahead.end())
                break;
            const NodeData& node = **next;
            // Erasing invalidates `next` but not `node`, which refers to the cup's own list.
            ahead.erase(next);
            // The way must be open without a connection, too.
            if (node.type == NodeType::LEVEL &&
                cup.careerLevelDefs.at(node.levelNodeIndex)->gameType != GameType::MULTIPLAYER)
                passed.push_back(node.levelNodeIndex);
            else if (node.type == NodeType::LEVEL)
                continue;
            // A multiplayer level does not get here, so whatever lies behind it stays out of reach
            // on that way.
            for (const int child : node.childNodeIndices)
                ahead.push_back(&cup.nodeDatas.at(child));
        }
        return passed;
    }
};

TEST_F(CareerCups, LeadToTheirBossWithOneExtraMedalALevelButNotWithNone) {
    for (const Ref<CareerCupDef>& cup : std::span(LevelManager::Instance()->CareerCups).first(cupCount)) {
        SCOPED_TRACE(cup->name);
        ASSERT_EQ(cup->LevelCount(), levelsInCup);
        // The boss is the last level of the cup, index 7.
        EXPECT_THAT(Walk(*cup, 1), testing::Contains(levelsInCup - 1));
        EXPECT_THAT(Walk(*cup, 0), testing::Not(testing::Contains(levelsInCup - 1)));
        for (const Ref<CareerLevelDef>& level : cup->careerLevelDefs) {
            EXPECT_NE(Texts::Of(level->friendlyName), "");
            EXPECT_NE(Texts::Of(level->friendlyGameModeText), "");
            for (const Ref<CareerGoalDef>& goal : level->Goals())
                EXPECT_NE(goal->GetText(), "");
        }
    }
}

} // namespace
