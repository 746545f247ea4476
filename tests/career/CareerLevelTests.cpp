#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/documents/Texts.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <cstdlib>

namespace {

constexpr int cupCount = 4, levelsInCup = 8;

/// The parameter is the level's id. With VANTOR_ALL_MEDALS in the environment the extra goals must be met as well.
class CareerLevel : public GameTest, public testing::WithParamInterface<int> {
protected:
    /// In the first kart, with the few parts that the chests of the cups before have brought.
    static void Drive(std::string_view driver, int seed) {
        const Autopilot autopilot(driver);
        Assets::Load<AIDef>(driver)->kartUpgrades = 0.1f * static_cast<float>(1 + GetParam() / levelsInCup);
        Random::rules = Random(seed);
        ASSERT_TRUE(StartCareerLevel(GetParam()));
        TestRace::AwaitGrid();
        TestRace::Start();
        TestRace::Finish();
    }

    static int Won() {
        return RaceGoalManager::Instance()->GetCareerBits(GetParam() / levelsInCup, GetParam() % levelsInCup);
    }
};

TEST_P(CareerLevel, IsPassedByADriverWhoTriesAgain) {
    ASSERT_TRUE(LevelManager::Instance()->SelectCareerLevel(GetParam()));
    if (GameManager::careerLevel->gameType == GameType::MULTIPLAYER)
        return SUCCEED() << "the map's tests race it against a server";

    // Even the last level is passed in a third of the tries, so bad luck does not use them all up.
    const int wanted = std::getenv("VANTOR_ALL_MEDALS") ? 7 : 1;
    const int mostTries = wanted == 1 ? 40 : 80;
    for (int tries = 0; tries < mostTries && (Won() & wanted) != wanted; ++tries)
        Drive(tries % 2 ? "RivalSkills/Ace" : "RivalSkills/Regular", tries);
    EXPECT_EQ(Won() & wanted, wanted);
}

INSTANTIATE_TEST_SUITE_P(Career, CareerLevel, testing::Range(0, cupCount* levelsInCup));

class CareerCups : public GameTest {
protected:
    /// Goes through the map as far as main goals and `extras` other medals lead. Gives the levels that were met.
    static std::vector<int> Walk(const CareerCupDef& cup, int extrasInEachLevel) {
        std::vector<int> passed;
        std::vector<const NodeData*> ahead{cup.GetRootNode()};
        const auto canEnter = [&](const NodeData* node) {
            return node->lockRequiredMedals <= std::ssize(passed) * (1 + extrasInEachLevel);
        };
        for (std::size_t steps = 0; steps < cup.nodeDatas.size(); ++steps) {
            const auto next = std::ranges::find_if(ahead, canEnter);
            if (next == ahead.end())
                break;
            const NodeData& node = **next;
            ahead.erase(next);
            // The way must be open without a connection, too.
            if (node.type == NodeType::LEVEL &&
                cup.careerLevelDefs.at(node.levelNodeIndex)->gameType != GameType::MULTIPLAYER)
                passed.push_back(node.levelNodeIndex);
            else if (node.type == NodeType::LEVEL)
                continue;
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
