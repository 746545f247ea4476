#include "engine/assets/Assets.h"
#include "engine/documents/Settings.h"
#include "engine/input/InputFeed.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "net/game/InterpolateData.h"
#include "presentation/effects/ParticleManager.h"
#include "race/ai/Autopilot.h"
#include "race/camera/CameraFollowController.h"
#include "race/camera/CameraPathHelper.h"
#include "race/camera/ScenePrepareCamera.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "support/GameTest.h"
#include "support/Near.h"
#include "support/TestRace.h"
#include "ui/settings/SettingsManager.h"

#include <set>

namespace {

using CameraMode = CameraFollowController::CameraMode;

/// The camera with its built-in offsets, behind a kart that stands still but for what the test does to it.
class FollowingCamera : public GameTest {
protected:
    FollowingCamera() {
        const Ref<SceneObject> asleep = SceneObject::CreateEmpty("Asleep");
        asleep->SetActive(false);
        kart = SceneObject::Create(Assets::Load<SceneObject>("Karts/RaceKart"), asleep)->Get<KartPhysicsController>();
        camera = SceneObject::Create(Assets::Load<SceneObject>("Race/Camera"))->Get<CameraFollowController>();

        const CameraFollowController builtIn;
        camera->targetOffset = builtIn.targetOffset;
        camera->offset = builtIn.offset;
        camera->startingOffset = builtIn.startingOffset;
        camera->SetTarget(kart->object);
        Frames();
        camera->reactions.SetShakeOption(1);
        camera->SetStarting(true);
    }

    void Drive(float speed, int steps) {
        kart->velocity = Vec3::forward * speed;
        for (int step = 0; step < steps; ++step) {
            kart->transform->SetPosition(kart->transform->Position() + kart->velocity * 0.02f);
            kart->Get<InterpolateData>()->interpolatePositionTo = kart->transform->Position();
            Frames();
        }
    }

    Vec3 FromKart() const { return camera->transform->Position() - kart->transform->Position(); }
    float Pitch() const { return camera->transform->Euler().x; }
    float Roll() const { return DeltaAngle(0, camera->transform->Euler().z); }

    Ref<KartPhysicsController> kart;
    Ref<CameraFollowController> camera;
};

TEST_F(FollowingCamera, SettlesWhereItsOffsetsAndItsLagPutIt) {
    camera->SetGhostCamera(true);
    EXPECT_THAT(FromKart(), IsNear(Vec3{0, 2.897f, -5.629f}, 0.005f));

    // Each step closes 28 * 0.02 of the gap, in a boost 16 * 0.02, so the lag is step * (1 - share) / share.
    const struct {
        float speed;
        bool boosting;
        Vec3 place;
        float pitch;
    } cases[] = {{0, false, {0, 2.863f, -3.901f}, 17.95f},
                 {37, false, {0, 2.506f, -4.580f}, 12.77f},
                 {37, true, {0, 2.202f, -5.628f}, 8.45f}};
    camera->SetFollow();
    for (const auto& each : cases) {
        if (each.boosting)
            kart->Get<KartBoostController>()->OnBoostStart.Raise(BoostType::PAD);
        Drive(each.speed, 300);
        EXPECT_THAT(FromKart(), IsNear(each.place, 0.01f)) << each.speed;
        EXPECT_NEAR(Pitch(), each.pitch, 0.05f) << each.speed;
    }
}

TEST_F(FollowingCamera, WidensAndFallsBehindInABoostAndHasCaughtUpTwoSecondsAfterIt) {
    camera->SetFollow();
    Drive(37, 200);
    const Vec3 usual = FromKart();

    KartBoostController& boosts = *kart->Get<KartBoostController>();
    boosts.OnBoostStart.Raise(BoostType::PAD);
    boosts.OnBoostStart.Raise(BoostType::ITEM);
    boosts.OnBoostUpdate.Raise(1);
    boosts.OnBoostEnd.Raise(BoostType::PAD);
    Drive(37, 100);
    EXPECT_NEAR(camera->cam->fieldOfView, camera->boostFOV, 0.1f);

    boosts.OnBoostEnd.Raise(BoostType::ITEM);
    Drive(37, 50);
    EXPECT_LT(FromKart().z, usual.z - 0.25f);
    Drive(37, 60);
    EXPECT_NEAR(FromKart().z, usual.z, 0.05f);
    EXPECT_NEAR(camera->cam->fieldOfView, camera->normalFOV, 0.1f);
}

TEST_F(FollowingCamera, LeansIntoASlideOnlyAtSpeed) {
    camera->SetFollow();
    kart->sidewaysSpeedSigned = 0.5f;
    Drive(30, 150);
    EXPECT_NEAR(Roll(), 6, 0.05f);
    Drive(9, 150);
    EXPECT_NEAR(Roll(), 0, 0.05f);
}

TEST_F(FollowingCamera, ShakesInEveryOtherStepToAlternateSidesForAnExplosionNearby) {
    camera->SetFollow();
    ParticleManager::ShakeOnExplosion.Raise(camera->transform->Position() + Vec3::right * 50);
    Drive(0, 2);
    EXPECT_EQ(camera->reactions.Shake(), 0);

    ParticleManager::ShakeOnExplosion.Raise(camera->transform->Position() + Vec3::right * 5);
    std::vector<float> shakes;
    for (int step = 0; step < 8; ++step) {
        Drive(0, 1);
        shakes.push_back(camera->reactions.Shake());
    }
    EXPECT_THAT(shakes, testing::ElementsAre(0, 24, 0, -24, 0, 0, 0, 0));
}

TEST_F(FollowingCamera, DipsAfterALandingAndRushesUpAfterACrashUnlessShakeIsOff) {
    for (const int choice : {1, 0}) {
        camera->reactions.SetShakeOption(choice);
        camera->SetFollow();
        kart->grounded = false;
        Drive(0, 200);
        const Vec3 usual = FromKart();

        kart->grounded = true;
        Drive(0, 20);
        EXPECT_EQ(FromKart().y < usual.y - 0.2f, choice == 1);
        Drive(0, 200);

        KartPhysicsController::OnSuddenStop.Raise(kart);
        Drive(0, 8);
        EXPECT_EQ(FromKart().z > usual.z + 1.2f, choice == 1);
        Drive(0, 200);
        EXPECT_THAT(FromKart(), IsNear(usual, 0.01f));
    }
}

using RaceCamera = GameTest;

TEST_F(RaceCamera, FliesTwoRunsAndOrbitsBeforeTheCountdown) {
    TestRace::Load();
    const Ref<CameraFollowController> camera = CameraFollowController::Instance();
    for (const Ref<CameraPathHelper>& run : SceneReferences::Instance()->cameraRuns) {
        Frames(63);
        EXPECT_THAT(camera->transform->Position(), IsNear(run->GetPosition(0.5f), 3));
        Frames(63);
    }
    Frames(5);
    EXPECT_EQ(camera->CurrentMode(), CameraMode::ORB);
    ASSERT_TRUE(RunUntil([] { return TestRace::State() == RaceState::STARTING; }, 2.1));
    EXPECT_EQ(camera->CurrentMode(), CameraMode::STARTING_RACE);

    const Ref<CameraPathHelper> run = SceneReferences::Instance()->cameraRuns[0];
    EXPECT_EQ(run->GetMoveSpline(), run->moveSpline->transform);
    run->moveSpline = run->lookSpline = {};
    EXPECT_FALSE(run->GetMoveSpline() || run->GetLookSpline());
    EXPECT_EQ(run->GetPosition(0.5f), Vec3::zero);
}

TEST_F(RaceCamera, WaitsOnTheGridOfATrackWithoutRuns) {
    TestRace::Load();
    SceneReferences::Instance()->cameraRuns.clear();
    EXPECT_TRUE(RunUntil([] { return TestRace::State() == RaceState::RACE; }, 11));
}

TEST_F(RaceCamera, PutsTheKartBackWhenItsFlightHasArrived) {
    TestRace::Load();
    TestRace::Start();
    const Ref<CameraFollowController> camera = CameraFollowController::Instance();
    const MySplineResult road = SceneReferences::Instance()->defaultSplineSampler->Evaluate(0.5f);
    std::vector<Vec3> putBackAt;
    CameraFollowController::OnResetDone.Add(this,
                                            [&] { putBackAt.push_back(TestRace::OwnKart()->transform->Position()); });

    camera->InitReset(road.GetPosition(), road.GetRotation(), road.GetDirection());
    Frames(50);
    EXPECT_TRUE(camera->isReseting);
    EXPECT_THAT(camera->cam->transform->Position(), IsNear(road.GetPosition(), 8));
    Frames(10);
    EXPECT_THAT(putBackAt, testing::ElementsAre(IsNear(road.GetPosition())));
}

TEST_F(RaceCamera, SpectatesInChangingShotsThatKeepTheKartInView) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "Test_Loop", .laps = 9, .bots = 1});
    TestRace::Start();
    const Ref<CameraFollowController> camera = CameraFollowController::Instance();
    camera->spectatorCameraModes.push_back(CameraMode::SPECTATE_TRACK);
    camera->SetSpectate();
    EXPECT_EQ(camera->CurrentMode(), CameraMode::LOOK_AT_PLAYER);
    Frames(200);

    std::set<CameraMode> seen;
    for (int shot = 0; shot < 9; ++shot) {
        const CameraMode mode = camera->CurrentMode();
        const Vec3 kart = camera->cam->WorldToViewport(TestRace::OwnKart()->transform->Position());
        EXPECT_TRUE(kart.z > 0 && (Rect{0, 0, 1, 1}.Contains(kart.XY()))) << "mode " << static_cast<int>(mode);
        seen.insert(mode);
        Frames(401);
        EXPECT_NE(camera->CurrentMode(), mode);
    }
    EXPECT_EQ(seen.size(), 3);

    // With nothing else to choose it stays with the shot that it has.
    camera->spectatorCameraModes = {camera->CurrentMode()};
    camera->SetSpectate();
    EXPECT_EQ(camera->CurrentMode(), camera->spectatorCameraModes[0]);
}

TEST_F(RaceCamera, KeepsTheHorizonLevelOnATiltedDeviceIfThePlayerWantsIt) {
    for (const auto& [controlType, roll] : {std::pair{1, 0.0f}, {2, -18.0f}}) {
        Settings::Set("GameSettings", fmt::format(R"({{"CONTROL_TYPE": {{"selectionValue": {}}}}})", controlType));
        SettingsManager::Instance()->LoadSettings();
        TestRace::Load();
        TestRace::Start();
        Input::FeedGravity({0.2f, -0.98f, 0});
        Frames(30);
        EXPECT_NEAR(DeltaAngle(0, CameraFollowController::Instance()->transform->Euler().z), roll, 1);
    }
}

class DrawnRaceCamera : public GameTest {
protected:
    DrawnRaceCamera() : GameTest(Drawn(64, 36)) {}
};

TEST_F(DrawnRaceCamera, SeesThroughARivalWhoDrivesBetweenItAndThePlayer) {
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(1));
    TestRace::Start();
    Frames(60);
    const Ref<Transform> own = TestRace::OwnKart()->transform;
    const Ref<LapCheck> rival = TestRace::Karts()[1];
    const auto densityAt = [&](Vec3 place) {
        for (int frame = 0; frame < 15; ++frame) {
            rival->transform->SetPosition(own->ToWorld(place));
            rival->Get<KartPhysicsController>()->InitInterpolation();
            Frames();
        }
        return rival->InChildren<MeshRenderer>()->density;
    };
    EXPECT_EQ(densityAt({3, 0, 0}), 1);
    const Ref<MeshRenderer> pickUp = SceneObject::CreateEmpty("PickUp", rival->object)->Add<MeshRenderer>();
    EXPECT_LT(densityAt({0, 0, -2.4f}), 0.5f);
    EXPECT_EQ(pickUp->density, 1);
    EXPECT_EQ(densityAt({0, 0, 4}), 1);
}

TEST_F(DrawnRaceCamera, SeesThroughWhatRollsOverTheRoadSinceBeforeTheKartsCame) {
    Ref<SceneObject> ball;
    LevelManager::OnLevelLoaded.Add(
        this, [&] { ball = SceneObject::Create(Assets::Load<SceneObject>("TrackKit/Snowball")); });
    const Autopilot autopilot;
    TestRace::Load();
    TestRace::Start();
    for (int frame = 0; frame < 75; ++frame, Frames())
        ball->transform->SetPosition(TestRace::OwnKart()->transform->ToWorld({0, 0.5f, -2.4f}));
    EXPECT_LT(ball->InChildren<MeshRenderer>()->density, 0.5f);
}

TEST_F(RaceCamera, TheOneThatPreparesTheSceneSeesAllOfItOnceAndGoes) {
    TestRace::Load();
    const Ref<Camera> camera = Make<Camera>();
    camera->object->Add<ScenePrepareCamera>();
    Frames();
    const Vec3 middle = camera->WorldToViewport(SceneReferences::Instance()->driveZone->Position());
    EXPECT_THAT(middle.WithZ(0), IsNear(Vec3{0.5f, 0.5f, 0}));
    EXPECT_LT(camera->order, Camera::Main()->order);
    Frames();
    EXPECT_FALSE(camera);
}

} // namespace
