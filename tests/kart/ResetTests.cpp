#include "support/KartTest.h"

#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/RespawnPreventionAreas.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/Autopilot.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/SceneReferences.h"
#include "support/TestRace.h"

namespace {

class ResetTest : public KartTest {};

TEST_F(ResetTest, AKartInTroubleIsPutBackOnTheTrackAfterItsTime) {
    references->driveZone = SceneObject::CreateEmpty("DriveZone")->transform;
    references->driveZone->SetLocalScale({100, 5000, 500});
    AddGround({}, {10, 100});
    AddGround({20, 0, 0}, {10, 100}, "Grass");
    AddGround({40, 0, 0}, {10, 100}, "Reset");
    AddGround({120, 0, 0}, {10, 100});
    AddBox("wall", {0, 1, 10}, {2, 2, 2}, true);
    const struct {
        const char* trouble;
        float x, heading, seconds;
    } cases[] = {{"outside", 120, 30, 0},
                 {"on a reset surface", 40, 30, 0},
                 {"falling", 70, 30, 3},
                 {"on grass", 20, 30, 4},
                 {"facing backwards", 3, 170, 5}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.trouble);
        const TestKart kart = AddRival({each.x, 0.02f, 10}, each.heading);
        kart.settings->AccelerationInput = 0;
        kart.Launch(0);
        const Ref<KartResetController> reset = kart.object->Get<KartResetController>();
        const double begin = Time::Now();
        ASSERT_TRUE(RunUntil([&] { return reset->ResetCount() > 0; }));
        EXPECT_NEAR(Time::Now() - begin, reset->minTimeBetweenResets + each.seconds, 0.05);
        EXPECT_LT(Distance(kart.Position(), Vec3{0, 1, 10}), 0.1);
        EXPECT_EQ(kart.Speed(), 0);
        EXPECT_FALSE(reset->WrongDirectionNotified);

        Seconds(9);
        EXPECT_LT(Angle(kart.physics->transformForward, Vec3::forward), 0.1);
        EXPECT_EQ(reset->ResetCount(), 1);
        EXPECT_EQ(kart.boosts->GetLandingBoostsCount(), 0);
        kart.object->Destroy();
        Frames();
    }
}

TEST_F(ResetTest, TheWrongWayWarningComesAfterASecondAndGoesWhenTheKartHasTurned) {
    AddPlain();
    const TestKart kart = AddOwnKart({}, 180);
    const Ref<KartResetController> reset = kart.object->Get<KartResetController>();
    Seconds(3.9f);
    EXPECT_FALSE(reset->WrongDirectionNotified);
    Seconds(0.2f);
    EXPECT_TRUE(reset->WrongDirectionNotified);
    kart.object->transform->SetEuler({0, 80, 0});
    kart.physics->ResetInterpolation();
    Frames();
    EXPECT_FALSE(reset->WrongDirectionNotified);

    kart.object->transform->SetEuler({0, 180, 0});
    kart.physics->ResetInterpolation();
    Seconds(1.5f);
    EXPECT_TRUE(reset->WrongDirectionNotified);
    reset->ResetToTrack();
    EXPECT_FALSE(reset->WrongDirectionNotified);
}

TEST_F(ResetTest, ZonesMoveARespawnToTheirNearerEdge) {
    const Ref<RespawnPreventionAreas> areas = Make<RespawnPreventionAreas>();
    areas->zones = {{0.25f, 0.5f}, {0.95f, 0.1f}};
    for (const auto& [wanted, edge] :
         {std::pair(0.3f, 0.25f), {0.375f, 0.5f}, {0.97f, 0.95f}, {0.01f, 0.95f}, {0.04f, 0.1f}, {0.7f, -1.0f}}) {
        float spawn = 0;
        EXPECT_EQ(areas->CanSpawn(wanted, spawn), edge < 0) << wanted;
        EXPECT_EQ(spawn, edge) << wanted;
    }
}

TEST_F(ResetTest, BoundsTurnAndGrowWithTheirObject) {
    const Ref<NoRespawnBounds> bounds = Make<NoRespawnBounds>();
    bounds->transform->SetPose({10, 0, 0}, AngleAxis(90, Vec3::up));
    bounds->transform->SetLocalScale({1, 1, 5});
    EXPECT_TRUE(bounds->Contains({14, 0, 0.9f}));
    EXPECT_FALSE(bounds->Contains({10, 0, 4}));
}

class ResetInARaceTest : public GameTest {};

TEST_F(ResetInARaceTest, ThePlayersKartIsFlownBackByTheCameraOnce) {
    TestRace::Load(TestRace::Short(0));
    TestRace::Start();
    Frames(100);
    const Ref<LapCheck> kart = TestRace::OwnKart();
    const Ref<KartResetController> reset = kart->Get<KartResetController>();
    const Vec3 spot = kart->GetRespawnResult().GetPosition();
    reset->ResetToTrack();
    Frames(10);
    reset->ResetToTrack();

    ASSERT_TRUE(RunUntil([] { return !CameraFollowController::Instance()->isReseting; }, 2));
    EXPECT_LT(Distance(kart->transform->Position(), spot + Vec3::up), 0.1);
    EXPECT_EQ(reset->ResetCount(), 1);
    Frames(100);
    EXPECT_GT(kart->Get<KartPhysicsController>()->GetSpeedT(), 0.9);
}

TEST_F(ResetInARaceTest, JustBeforeTheLineCountsNoLap) {
    TestRace::Load({.trackID = "Test_Loop", .laps = 2, .bots = 0});
    const Autopilot autopilot;
    TestRace::Start();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    ASSERT_TRUE(RunUntil([&] { return (1 - kart->GetRaceProgress()) * kart->splineLength < 9; }, 60));
    kart->Get<KartResetController>()->ResetToTrack();

    ASSERT_TRUE(RunUntil([] { return !CameraFollowController::Instance()->isReseting; }, 2));
    EXPECT_EQ(kart->GetCompletedLaps(), 0);
    EXPECT_TRUE(RunUntil([&] { return kart->GetCompletedLaps() == 1; }, 3));
}

TEST_F(ResetInARaceTest, IsNotNeededAfterAFallFromAnyHeight) {
    TestRace::Load(TestRace::Short(0));
    TestRace::Start();
    const Ref<KartPhysicsController> kart = TestRace::OwnKart()->Get<KartPhysicsController>();
    kart->Get<KartResetController>()->minTimeBetweenResets = infinity;
    const MySplineResult road = TestRace::OwnKart()->splineSampler->Evaluate(0);
    for (float height = 10; height < 40; height += 0.77f) {
        kart->rb->SetPose(road.GetPosition() + Vec3::up * height, road.GetRotation());
        kart->Reset();
        Frames(2);
        ASSERT_TRUE(RunUntil([&] { return kart->IsGrounded(); }, 3)) << height;
        Frames(10);
        ASSERT_NEAR(kart->transform->Position().y, road.GetPosition().y, 1) << height;
    }
}

} // namespace
