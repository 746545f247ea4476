#include "engine/device/Screen.h"
#include "engine/documents/Json.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Slider.h"
#include "engine/script/InputScript.h"
#include "kart/physics/KartResetController.h"
#include "race/ai/Autopilot.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"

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
    ASSERT_TRUE(Play(R"([{"after": 0.5}])"));
    MenuStateController::OpenMenu("SINGLE_RACE");
    ASSERT_TRUE(Play(R"([{"waitForText": "Lap Count"}, {"after": 0.3}])"));
    Scenes::Find("Laps")->InChildren<Slider>()->SetValue(2);
    ASSERT_TRUE(Play(R"([
        {"press": "Start"},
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

    EXPECT_TRUE(Play(
        R"([{"key": "Escape", "for": 1}, {"waitForScene": "mainmenu", "timeout": 2}, {"waitForText": "Lap Count"}])"));
}

TEST_F(WholeArc, ARaceCanBeLeftOrBegunAgainAtAnyMoment) {
    const std::pair<const char*, Function<void()>> moments[] = {
        {"in the countdown", [] { RunUntil([] { return TestRace::State() == RaceState::STARTING; }); }},
        {"at the start", TestRace::Start},
        {"on the way back to the track", [] {
             TestRace::Start();
             Frames(200);
             TestRace::OwnKart()->Get<KartResetController>()->ResetToTrack();
             ASSERT_TRUE(CameraFollowController::Instance()->isReseting);
         }}};
    for (const auto& [moment, reach] : moments) {
        SCOPED_TRACE(moment);
        TestRace::Load();
        reach();
        ASSERT_TRUE(Play(R"([{"press": "Leave"}, {"waitForScene": "mainmenu", "timeout": 1}])"));
        Frames(250);

        TestRace::Load();
        reach();
        UIController::Instance()->RestartButton();
        TestRace::AwaitGrid();
        const Autopilot autopilot;
        TestRace::Start();
        Frames(100);
        EXPECT_TRUE(RaceController::Instance()->HasPlayerCrossedStartLine);
    }
}

TEST_F(WholeArc, EveryScreenFitsATabletAndAPhone) {
    const auto expectAllInSight = [](const char* state) {
        const Rect screen = Rect::Between({}, Screen::Size());
        for (const Ref<Image>& image : Scenes::FindAll<Image>())
            if (image->IsActiveAndEnabled() && image->GetSprite() && Canvas::RootOf(image->GetRect())->IsOverlay() &&
                !image->InParents<Mask>())
                EXPECT_THAT(image->GetRect().WorldCorners(),
                            testing::Each(testing::Truly([&](Vec3 corner) { return screen.Contains(corner.XY()); })))
                    << image->object->Path() << " " << state << " at a width of " << screen.width;
    };
    const Autopilot autopilot;
    for (const auto& [width, height] : {std::pair{1024, 768}, {2400, 1080}}) {
        Screen::SetResolution(width, height);
        OpenScene("mainmenu");
        for (const char* screen : {"HOME", "SINGLE_RACE", "LEVEL_SELECT"}) {
            MenuStateController::OpenMenu(screen);
            Frames(50);
            expectAllInSight(screen);
        }
        TestRace::Load(TestRace::Short(7));
        Frames(50);
        expectAllInSight("in the intro");
        TestRace::Start();
        TestRace::Finish();
        Frames(100);
        expectAllInSight("at the finish");
        TestRace::ShowResults();
        Frames(400);
        expectAllInSight("at the podium");
    }
}

} // namespace
