#include "engine/documents/Json.h"
#include "engine/script/InputScript.h"
#include "race/ai/Autopilot.h"
#include "race/core/LevelManager.h"
#include "race/ui/ResultsController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <gmock/gmock.h>

namespace {

class WholeArc : public GameTest {
protected:
    static bool Play(std::string_view steps) {
        InputScript script(Json::ParseOrThrow(steps));
        InputScript::State state{};
        RunUntil([&] { return (state = script.Advance()) != InputScript::State::Running; }, 300);
        return state == InputScript::State::Done;
    }
};

TEST_F(WholeArc, FromTheMenuToThePodiumAgainAndBack) {
    const Autopilot autopilot;
    OpenScene("mainmenu");
    ASSERT_TRUE(Play(R"([
        {"waitForText": "Race!"}, {"press": "Less"}, {"after": 0.1, "press": "Race"},
        {"waitForScene": "City_Speedway"}, {"waitForText": "Start boost"},
        {"waitForText": "1/2", "timeout": 8}, {"waitForText": "6<size"},
        {"after": 1.68, "key": "Space", "for": 1.4}, {"waitForText": "Perfect start!", "timeout": 2},
        {"waitForText": "Just steer", "timeout": 2}, {"waitForText": "00:05."}, {"waitForText": "3%"},
        {"waitForText": "Final lap!"}, {"waitForText": "2/2", "timeout": 0.1}, {"waitForText": "Finish!"},
        {"after": 0.5}])"));
    const int place = ResultsController::GetLatestPlayerPlacement();
    EXPECT_THAT(Display::Words(), testing::Contains(testing::StartsWith(fmt::format("{}<size=110>", place))));

    ASSERT_TRUE(Play(R"([{"after": 1.5, "press": "Continue"}, {"waitForText": "Menu", "timeout": 6}, {"after": 3}])"));
    EXPECT_THAT(Display::Words(), testing::IsSupersetOf({"1.", "2.", "3.", "4.", "5.", "6.", "Player"}));

    ASSERT_TRUE(Play(R"([{"press": "Again"}, {"waitForText": "1/2", "timeout": 9}, {"after": 6}])"));
    EXPECT_FALSE(LevelManager::Instance()->IsResults());
    EXPECT_EQ(TestRace::State(), RaceState::RACE);
    EXPECT_EQ(TestRace::Karts().size(), 6);

    EXPECT_TRUE(Play(R"([{"key": "Escape"}, {"waitForScene": "mainmenu", "timeout": 1}, {"waitForText": "Race!"}])"));
}

} // namespace
