/*
 * Starts career races from a command line with the computer at the wheel, and expects each to
 * reach its results within the limit given to RunUntil.
 */
#include "app/CommandLineRace.h"
#include "app/Options.h"
#include "engine/base/Strings.h"
#include "race/core/LevelManager.h"
#include "support/GameTest.h"

namespace {

class RaceThatNobodyWatches : public GameTest, public testing::WithParamInterface<int> {};

TEST_P(RaceThatNobodyWatches, TakesTheLessonsOnItsWayToThePodium) {
    const std::string line = fmt::format("--unseen --race CAREER --level {} --drive computer --frames 1", GetParam());
    const std::expected<Options, std::string> options = Options::Parse(Split(line, ' '));
    CommandLineRace race(options.value());
    ASSERT_TRUE(race.Start());
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsResults(); }, 240));
}

// The values become the --level of the line, and each runs as a test of its own.
INSTANTIATE_TEST_SUITE_P(OfTheFirstCup, RaceThatNobodyWatches, testing::Values(32, 33, 34));

} // namespace
