#include "engine/time/Time.h"
#include "race/ai/Autopilot.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

class TimeScale : public GameTest {
protected:
    TimeScale() {
        WriteContent("Tutorials/DRIFT.json",
                     R"({"type": "RaceTutorialConfig", "headerLocalizationTag": "UI_LESSON_DRIFT",
                                                 "descriptionLocalizationTag": "UI_TIP_DRIFT"})");
    }
};

TEST_F(TimeScale, EasesTowardsTheLatestTargetMoreSlowlyTheSlowerTheGameIs) {
    TimeScaleManager& manager = *TimeScaleManager::Instance();
    Frames();
    manager.SetTargetScale(1);
    manager.SetTargetScale(0.5f, 100);
    manager.SetTargetScale(0.01f);
    Frames(40);
    EXPECT_GT(Time::scale, 0.02f);
    EXPECT_TRUE(RunUntil([] { return Time::scale == 0.01f; }, 0.5));

    manager.ResetScale();
    Frames(65);
    EXPECT_FALSE(TimeScaleManager::IsDefaultScale());
    EXPECT_TRUE(RunUntil(TimeScaleManager::IsDefaultScale, 0.4));
}

TEST_F(TimeScale, AnAreaThatWasThereBeforeTheKartsSlowsThePlayerAndTeaches) {
    const Ref<SceneObject> area = CreateFromJson(R"({"name": "Area", "layer": "triggers", "position": [0, -500, 0],
        "components": [{"type": "BoxCollider", "size": [40, 20, 40], "trigger": true},
                       {"type": "SlowMotionArea", "startPoint": ".", "endPoint": "End", "tutorialID": "DRIFT",
                        "timeScaleCurve": [[0, 0.5], [1, 0.5]]}],
        "children": [{"name": "End", "position": [0, 0, 20]}]})");
    area->SurviveLoads();
    const Autopilot autopilot;
    TestRace::Load();
    TestRace::Start();

    area->transform->SetPosition(TestRace::OwnKart()->transform->Position());
    EXPECT_TRUE(RunUntil([] { return Time::scale == 0.5f; }, 0.5));
    EXPECT_TRUE(SlowMotionArea::PlayerInArea);
    ASSERT_TRUE(RunUntil([] { return Display::Shows("Got it!"); }));
    EXPECT_EQ(Time::scale, 0);

    Display::Press(Key::Enter);
    EXPECT_TRUE(RunUntil([] { return !SlowMotionArea::PlayerInArea && Time::scale == 1; }));
}

TEST_F(TimeScale, LeavingARaceInSlowMotionLeavesTheMenuAtFullSpeed) {
    TestRace::Load();
    SlowMotionArea::PlayerInArea = true;
    TimeScaleManager::Instance()->SetTargetScale(0.01f);
    Frames(10);

    UIController::Instance()->ExitButton();
    ASSERT_TRUE(RunUntil([] { return Scenes::ActiveName() == "mainmenu"; }));
    Frames(10);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(SlowMotionArea::PlayerInArea);
}

} // namespace
