#include "support/KartTest.h"

#include "engine/assets/Assets.h"
#include "engine/physics/Body.h"
#include "kart/physics/GravityTrigger.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartResetController.h"
#include "kart/physics/KartSpeedPenalty.h"
#include "kart/physics/SurfaceData.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "net/game/InterpolateData.h"
#include "support/Allocations.h"
#include "support/CrowdedRing.h"

namespace {

using testing::ElementsAre;

class MotionTest : public KartTest {};

TEST_F(MotionTest, AKartWaitsForTheStartThenReachesTopSpeedIn74Steps) {
    AddPlain();
    const TestKart kart = AddOwnKart({0, 0.05f, 0});
    Hold(Key::Left, 1);
    EXPECT_EQ(kart.Position(), (Vec3{0, 0.05f, 0}));
    EXPECT_EQ(kart.object->transform->Rotation(), Quat::identity);

    kart.physics->StartEngine();
    Frames(74);
    EXPECT_NEAR(kart.Speed(), 37, 0.001);
    Seconds(3);
    EXPECT_NEAR(kart.Speed(), 37.89, 0.005);
    EXPECT_NEAR(kart.Position().y, 0.02, 0.01);
    EXPECT_EQ(kart.physics->GetDistanceDrivenNoSteer(), kart.physics->GetDistanceDriven());
    EXPECT_NEAR(kart.physics->GetDistanceDriven(), 354, 2);
}

TEST_F(MotionTest, EachSurfaceHasItsTopSpeedAndABoostCancelsIt) {
    const TestKart kart = AddOwnKart();
    kart.object->Get<KartResetController>()->offroadResetThreshold = infinity;
    kart.Launch(topSpeed);
    for (const auto& [surface, share] : {std::pair("Asphalt", 1.0f), {"Grass", 0.6f}, {"Gravel", 0.75f}}) {
        const Ref<BoxCollider> ground = AddGround({}, {5000, 5000}, surface);
        Seconds(3);
        EXPECT_NEAR(kart.Speed(), topSpeed * share + 0.8f, 0.2) << surface;
        EXPECT_EQ(kart.physics->GetRoadAccelerationMultiplier() == 1, share == 1) << surface;
        kart.boosts->StartItemBoost(BoostType::ITEM, 1.5f);
        Seconds(1.4f);
        EXPECT_NEAR(kart.Speed(), topSpeed * 1.15f + 1, 0.1) << surface;
        ground->object->Get<SurfaceData>()->surfaceDef = {};
        Seconds(1);
        ground->object->Destroy();
    }
}

TEST_F(MotionTest, AStepTellsWhereItLeadsAndCanBeSentElsewhere) {
    const TestKart kart = RacingKart();
    KartPhysicsHelper& step = *kart.object->Get<KartPhysicsHelper>();
    EXPECT_LT(Distance(step.GetTarget(0.02f), kart.Position()), 0.02f);
    EXPECT_LT(Distance(step.GetTarget(0.02f), kart.physics->GetPositionTo()), 0.02f);

    step.PhysicsStep(0.02f);
    kart.physics->SetPositionTo(kart.physics->GetPositionTo() + Vec3::up);
    const Vec3 before = kart.physics->velocity;
    step.FinalMoveSimple(0.02f);
    EXPECT_NEAR(kart.Position().y, 1, 0.1f);
    EXPECT_EQ(kart.physics->GetOldVelocity(), before);
}

TEST_F(MotionTest, OilKeepsAKartSlidingAfterItHasLeftThePuddle) {
    AddPlain();
    AddGround({0, 0.01f, 0}, {4, 4}, "Oil");
    const TestKart oily = AddRival({0, 0.03f, 0});
    const TestKart clean = AddRival({50, 0.03f, 0});
    for (const TestKart& kart : {oily, clean}) {
        kart.Launch(30);
        kart.physics->velocity.x = 6;
    }
    Seconds(0.6f);
    EXPECT_GT(oily.physics->velocity.x, 4);
    EXPECT_LT(clean.physics->velocity.x, 0.5);
    EXPECT_EQ(oily.physics->GetOverrideSurface()->surfaceID, SurfaceDef::SurfaceID::OIL);
    EXPECT_FALSE(clean.physics->GetOverrideSurface());
    Seconds(0.8f);
    EXPECT_FALSE(oily.physics->HasOverrideSurface());
}

TEST_F(MotionTest, AKartClimbsARampFliesAndLandsWithABoost) {
    AddPlain();
    AddGround({0, 0, 40}, {20, 30})->transform->SetEuler({-18, 0, 0});
    const TestKart kart = AddOwnKart();
    std::vector<bool> groundStates;
    int suddenStops = 0;
    Record(kart.physics->OnGroundStateChanged, groundStates);
    Count(KartPhysicsController::OnSuddenStop, suddenStops);
    kart.Launch(topSpeed);

    ASSERT_TRUE(RunUntil([&] { return !kart.physics->IsGrounded(); }));
    EXPECT_NEAR(Angle(kart.physics->transformUp, Vec3::up), 18, 6);
    Frames(2);
    const float rising = kart.physics->velocity.y;
    Frames(10);
    EXPECT_NEAR(rising - kart.physics->velocity.y, 55 * 0.2f, 0.6);

    Seconds(1);
    EXPECT_THAT(groundStates, ElementsAre(false, true));
    EXPECT_EQ(kart.boosts->GetLandingBoostsCount(), 1);
    EXPECT_EQ(suddenStops, 0);
    EXPECT_NEAR(kart.Position().y, 0.02, 0.05);
    EXPECT_GT(kart.Speed(), 38);
}

TEST_F(MotionTest, WheelsFindNoGroundOnASteepBankAndKeepTheirPlaneBetweenQueries) {
    const Ref<BoxCollider> bank = AddGround({}, {50, 50});
    const TestKart kart = AddRival({});
    WheelController& wheel = *kart.physics->wheels[0];
    bank->transform->SetPosition(wheel.transform->Position());
    for (const auto& [slope, holds] : {std::pair(50.0f, true), {56.0f, false}}) {
        bank->transform->SetEuler({0, 0, slope});
        wheel.ManualFixedUpdate();
        EXPECT_EQ(wheel.IsGrounded(), holds) << slope;
    }

    bank->transform->SetEuler({});
    Frames();
    for (const Ref<WheelController>& each : kart.physics->wheels)
        each->raycastInterval = 4;
    bank->SetEnabled(false);
    for (const int stillGrounded : {3, 2, 1, 0}) {
        Frames();
        EXPECT_EQ(kart.physics->GroundedTireCount(), stillGrounded);
    }
}

TEST_F(MotionTest, AGravityZoneActsWhileTheKartIsInIt) {
    AddBox("triggers", {0, 100, 0}, {20, 20, 20}, true)->object->Add<GravityTrigger>()->gravityMultiplier = 0.5f;
    const TestKart kart = AddRival({0, 100, 0});
    kart.Launch(0);
    Frames(21);
    EXPECT_NEAR(kart.physics->velocity.y, -55 * (0.02 + 0.5 * 0.4), 0.01);
    Seconds(1);
    EXPECT_EQ(kart.settings->GetGravityMultiplier(), 1);
}

TEST_F(MotionTest, APlatformCarriesAKartButDoesNotTakeItAlongWhenItIsDestroyed) {
    const Ref<BoxCollider> platform = AddGround({}, {30, 30});
    platform->Get<SurfaceData>()->isDynamic = true;
    platform->Get<SurfaceData>()->dynamicRoot = platform->transform;
    const TestKart kart = AddRival({0, 0.02f, 5});
    Frames();
    for (float step = 1; step <= 30; ++step) {
        platform->transform->SetPose({step, 0, 0}, AngleAxis(3 * step, Vec3::up));
        Frames();
    }
    EXPECT_LT(Distance(kart.Position(), Vec3{35, 0.02f, 0}), 0.01);
    EXPECT_LT(Angle(kart.physics->transformForward, Vec3::right), 0.1);

    platform->object->Destroy();
    Frames(2);
    ASSERT_TRUE(kart.object);
    EXPECT_FALSE(kart.physics->IsGrounded());
}

TEST_F(MotionTest, AWallTakesMoreSpeedTheMoreSquarelyItIsHit) {
    AddPlain();
    AddBox("wall", {0, 0, 20.5f}, {3000, 8, 1});
    const struct {
        float heading, speedLeft;
        int suddenStops;
    } cases[] = {{80, 33.6f, 0}, {45, 17.0f, 0}, {0, 0, 1}};
    int hits = 0, suddenStops = 0;
    Count(KartPhysicsController::OnWallCollision, hits);
    Count(KartPhysicsController::OnSuddenStop, suddenStops);
    for (const auto& each : cases) {
        SCOPED_TRACE(each.heading);
        hits = suddenStops = 0;
        const TestKart kart = AddRival({0, 0.02f, 0}, each.heading);
        kart.Launch(topSpeed);
        ASSERT_TRUE(RunUntil([&] { return kart.physics->IsColliding(); }));
        EXPECT_NEAR(kart.Speed(), each.speedLeft, 0.2);
        Frames(5);
        EXPECT_NEAR(kart.object->Get<InterpolateData>()->interpolatePositionTo.z, 20 - 0.9, 0.01);
        EXPECT_EQ(hits, 1);
        EXPECT_EQ(suddenStops, each.suddenStops);
        kart.object->Destroy();
    }
}

TEST_F(MotionTest, AVeryFastKartStopsShortOfAWall) {
    AddPlain();
    AddBox("wall", {0, 0, 1.25f}, {30, 8, 0.1f});
    const TestKart kart = AddRival({0, 0.02f, 0});
    kart.settings->maxSpeed = 70;
    kart.Launch(70);
    Frames();
    EXPECT_NEAR(kart.Position().z, 1.2 - 2.3, 0.01);
    EXPECT_NEAR(kart.Speed(), 35.5, 0.01);
}

TEST_F(MotionTest, ABumpCostsATenthOfTheSpeedAndShovesBothKartsApartOnce) {
    AddPlain();
    const TestKart left = AddOwnKart({-1.005f, 0.02f, 0});
    const TestKart right = AddRival({1.005f, 0.02f, 0});
    int bumps = 0;
    Count(KartCollisionManager::OnCurrentPlayerCollision, bumps);
    left.Launch(topSpeed);
    right.Launch(topSpeed);
    Seconds(1);
    EXPECT_EQ(bumps, 0);

    right.physics->rb->SetPose(left.Position() + Vec3{1.95f, 0, 0}, {});
    Frames();
    EXPECT_NEAR(left.Speed(), 37.89 * 0.9, 0.02);
    EXPECT_EQ(right.physics->collisionVelocity, (Vec3{12, 0, 0}));
    Seconds(1);
    EXPECT_NEAR(left.Position().x, -1.005 - 3.9, 0.05);
    EXPECT_NEAR(right.Position().x, 0.945 + 3.9, 0.05);
    EXPECT_EQ(bumps, 1);

    right.object->Get<KartPhysicsHelper>()->ignoreCollision = true;
    right.physics->rb->SetPose(left.Position(), {});
    Frames();
    EXPECT_EQ(bumps, 1);
}

TEST_F(MotionTest, RunningIntoAKartShovesOneAsideAndTheOtherAhead) {
    AddPlain();
    const TestKart fast = AddRival({0.1f, 0.02f, 0});
    const TestKart slow = AddRival({0, 0.02f, 4});
    fast.Launch(topSpeed);
    slow.Launch(0);
    ASSERT_TRUE(RunUntil([&] { return !fast.physics->IsCollisionEnabled(); }));
    EXPECT_LT(Distance(fast.physics->collisionVelocity, Vec3{20, 0, 0}), 0.01);
    EXPECT_NEAR(slow.physics->collisionVelocity.z, 20, 0.2);
}

TEST_F(MotionTest, ABumpFromAboveDoesNotPushAKartThroughTheRoad) {
    const TestKart kart = RacingKart();
    kart.physics->ApplyCollisionImpact({0, -18, 5});
    Seconds(0.5f);
    EXPECT_TRUE(kart.physics->IsGrounded());
    EXPECT_NEAR(kart.Position().y, 0, 0.05);
}

TEST_F(MotionTest, ABumpIntoTheVelocityBlocksOtherBumpsForAWhile) {
    const TestKart kart = RacingKart();
    kart.physics->ApplyCollisionImpact2({5, 0, 0});
    EXPECT_LT(Distance(kart.physics->velocity.WithY(0), Vec3{-5, 0, 37.89f * 0.9f}), 0.02);
    Seconds(0.56f);
    EXPECT_FALSE(kart.physics->IsCollisionEnabled());
    Seconds(0.08f);
    EXPECT_TRUE(kart.physics->IsCollisionEnabled());
}

TEST_F(MotionTest, ATwinSteppedByHandForetellsWhereAKartThatDoesNotSteerWillBe) {
    AddPlain();
    const TestKart kart = AddRival({0, 0.02f, 0}, 20);
    kart.settings->acceleration = 12;
    kart.Launch(10);
    Seconds(0.5f);

    const Ref<SceneObject> twin =
        SceneObject::Create(Assets::Load<SceneObject>("Karts/RaceKart"), kart.Position(), AngleAxis(20, Vec3::up));
    const Ref<KartPhysicsHelper> helper = twin->Get<KartPhysicsHelper>();
    helper->kartPhysics->physicsSettings->OverrideExtrapolationStats(*kart.settings, kart.settings->GetRawFriction());
    helper->kartPhysics->physicsSettings->SteerInput = 1;
    helper->kartPhysics->SetVelocity(kart.physics->velocity);
    helper->kartPhysics->StartEngine();
    for (int step = 0; step < 25; ++step) {
        helper->PhysicsStep(0.02f);
        helper->FinalMoveSimple(0.02f);
    }
    const Vec3 foretold = twin->transform->Position();
    twin->DestroyNow();

    Seconds(0.5f);
    EXPECT_LT(Distance(kart.Position(), foretold), 0.02);
}

struct Brake : KartSpeedPenalty {
    void StartEffect(Ref<KartPhysicsController>) override { speedMultiplier = 0.5f; }
};

TEST_F(MotionTest, SpeedPenaltiesMultiplyUntilTheyEnd) {
    const TestKart kart = RacingKart();
    const Ref<Brake> first = kart.object->Add<Brake>();
    kart.physics->AddSpeedPenalty(first);
    kart.physics->AddSpeedPenalty(kart.object->Add<Brake>());
    Seconds(1);
    EXPECT_NEAR(kart.Speed(), topSpeed / 4 + 0.89f, 0.01);
    first->OnPenaltyEnd.Raise(first);
    Seconds(1);
    EXPECT_NEAR(kart.Speed(), topSpeed / 2 + 0.89f, 0.01);
    EXPECT_FALSE(first);
}

class RampTest : public KartTest {};

TEST_F(RampTest, ASteepRampIsClimbedAtTopSpeed) {
    AddPlain();
    for (int attempt = 0; attempt < 20; ++attempt) {
        const float x = static_cast<float>(attempt) * 50;
        const Ref<Transform> ramp = AddBox("ground", {x, 0, 40}, {20, 0.1f, 40})->transform;
        ramp->SetEuler({attempt % 2 ? -30.0f : -45.0f, 0, 0});
        const TestKart kart = AddRival({x, 0.1f, static_cast<float>(attempt) * 0.07f});
        kart.Launch(topSpeed);
        ASSERT_TRUE(RunUntil([&] { return kart.Position().z > 50; }, 3)) << attempt;
        EXPECT_GT(ramp->ToLocal(kart.Position()).y, -0.1f) << attempt;
        kart.object->Destroy();
    }
}

TEST_F(RampTest, GroundThatIsTooSteepStopsAKartAsAWallDoes) {
    AddPlain();
    for (const float slope : {54.0f, 60.0f, 75.0f, 90.0f}) {
        const Ref<Transform> hill = AddBox("ground", {slope * 10, 0, 40}, {20, 0.1f, 40})->transform;
        hill->SetEuler({-slope, 0, 0});
        const TestKart kart = AddRival({slope * 10, 0.1f, 0});
        kart.Launch(topSpeed);
        for (int frame = 0; frame < 150; ++frame, Frames())
            ASSERT_GT(hill->ToLocal(kart.Position()).y, -0.1f) << slope;
        EXPECT_LT(kart.Position().z, 43) << slope;
        kart.object->Destroy();
    }
}

TEST_F(RampTest, GroundThatHoldsTyresAtAnySlopeIsClimbedAllTheSame) {
    AddPlain();
    const Ref<SurfaceDef> sticky = Assets::Make<SurfaceDef>();
    sticky->ignoreAngleLimit = true;
    for (const float slope : {60.0f, 70.0f}) {
        const Ref<SceneObject> hill = AddBox("ground", {slope * 10, 0, 40}, {20, 0.1f, 40})->object;
        hill->transform->SetEuler({-slope, 0, 0});
        hill->Add<SurfaceData>()->surfaceDef = sticky;
        const TestKart kart = AddRival({slope * 10, 0.1f, 0});
        kart.Launch(topSpeed);
        EXPECT_TRUE(RunUntil([&] { return kart.Position().y > 15; }, 3)) << slope;
        kart.object->Destroy();
    }
}

class CrowdTest : public GameTest {};

TEST_F(CrowdTest, EightKartsDriftAndBumpWithoutAllocating) {
    CrowdedRing ring;
    int drifting = 0, bumping = 0;
    const auto drive = [&](int steps) {
        for (int step = 0; step < steps; ++step) {
            ring.Steer();
            Frames();
            for (const TestKart& kart : ring.karts) {
                drifting += kart.drift->IsDrifting();
                bumping += !kart.physics->IsCollisionEnabled();
            }
        }
    };
    drive(200);
    drifting = bumping = 0;
    EXPECT_EQ(AllocationsDuring([&] { drive(1500); }), 0);
    EXPECT_GT(drifting, 1000);
    EXPECT_GT(bumping, 100);
    for (const TestKart& kart : ring.karts)
        EXPECT_FALSE(kart.physics->wheels[0]->useEngineRaycasts);
}

} // namespace
