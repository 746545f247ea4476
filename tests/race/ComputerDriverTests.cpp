#include "engine/assets/Assets.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/AIObstacle.h"
#include "race/ai/AIPathDef.h"
#include "race/ai/Autopilot.h"
#include "race/ai/KartAIController.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <ranges>

namespace {

class ComputerDrivers : public GameTest {
protected:
    /// Alone on the test track, one step after the start.
    Ref<KartAIController> StartAlone() {
        TestRace::Load(TestRace::Short(0));
        TestRace::Start();
        return TestRace::OwnKart()->Get<KartAIController>();
    }

    /// A marker so many metres after the line, and to the right of the road's middle.
    Ref<AIObstacle> Mark(float along, float right, std::string_view fields) {
        const Ref<SceneObject> marker = CreateFromJson(
            fmt::format(R"({{"components": [{{"type": "SphereCollider"}}, {{"type": "AIObstacle", {}}}]}})", fields));
        const Ref<LapCheck> kart = TestRace::OwnKart();
        marker->transform->SetPosition(Beside(kart->splineSampler->Evaluate(along / kart->splineLength), right));
        return marker->Get<AIObstacle>();
    }

    static float NearestWhilePassing(const AIObstacle& marker) {
        float nearest = infinity;
        for (int step = 0; step < 250; ++step) {
            Frames();
            nearest = std::min(nearest, Distance(TestRace::OwnKart()->transform->Position(), marker.Position()));
        }
        return nearest;
    }

    // It keeps close to the middle of the road.
    const Ref<AIDef> driver = Assets::Load<AIDef>("RivalSkills/Regular");
    const Autopilot autopilot{"RivalSkills/Regular"};
};

TEST_F(ComputerDrivers, GoRoundWhatIsMarked) {
    for (const char* kind : {R"("radius": 3, "isStatic": true)", R"("radius": 3, "isStatic": false)"}) {
        StartAlone();
        EXPECT_GT(NearestWhilePassing(*Mark(80, 0, kind)), 3) << kind;
    }
}

TEST_F(ComputerDrivers, LeaveTheirLaneForABoostPadIfTheyHaveAnEyeForIt) {
    constexpr const char* pad = R"("isAttractor": true, "attractorType": "BOOST_PAD")";
    driver->difficulty = 1;
    driver->itemBoxChance = driver->coinChance = 0;
    driver->boostPadChance = 0;
    StartAlone();
    EXPECT_GT(NearestWhilePassing(*Mark(60, 6, pad)), 2);
    driver->boostPadChance = 1;
    StartAlone();
    EXPECT_LT(NearestWhilePassing(*Mark(60, 6, pad)), 1);
}

TEST_F(ComputerDrivers, PutThemselvesBackAfterThreeSecondsWithoutMoving) {
    driver->speedMultiplier = 0.01f;
    const Ref<KartResetController> reset = StartAlone()->Get<KartResetController>();
    Frames(145);
    EXPECT_EQ(reset->ResetCount(), 0);
    Frames(15);
    EXPECT_EQ(reset->ResetCount(), 1);
}

TEST_F(ComputerDrivers, SpeedUpBehindTheirPlaceAndWaitAheadOfIt) {
    TestRace::Load();
    const std::vector<Ref<LapCheck>> karts = TestRace::Karts();
    const auto topSpeedWanting = [&](float metresBehindPlayer) {
        const Ref<AIDef> bot = karts[1]->Get<KartAIController>()->GetAIDef();
        bot->targetDistanceA = metresBehindPlayer;
        bot->maxSpeedUpMultiplier = 1.25f;
        bot->maxSlowDownMultiplier = 0.5f;
        Frames(20);
        return karts[1]->Get<KartPhysicsSettings>()->maxSpeed;
    };
    Frames(10);
    const float level = topSpeedWanting(karts[1]->GetDistanceToPlayer());
    EXPECT_NEAR(topSpeedWanting(-200) / level, 1.25, 0.001);
    EXPECT_NEAR(topSpeedWanting(200) / level, 0.5, 0.001);
}

TEST_F(ComputerDrivers, GetBetterKartsWhereMoreDifficultyIsChosen) {
    const auto upgradesAt = [](int difficulty) {
        SinglePlayerMenuController::settings = {.difficulty = difficulty};
        TestRace::Load(TestRace::Short(7));
        float sum = 0;
        for (const Ref<LapCheck>& kart : TestRace::Karts() | std::views::drop(1))
            sum += kart->Get<KartAIController>()->GetAIDef()->kartUpgrades;
        return sum / 7;
    };
    const float easy = upgradesAt(0), medium = upgradesAt(1), hard = upgradesAt(2);
    EXPECT_NEAR(easy, 0.5, 0.1);
    EXPECT_GT(medium, easy + 0.1);
    EXPECT_GT(hard, medium + 0.1);
}

TEST_F(ComputerDrivers, TakeLanesBetweenTheRacingLineAndItsMirrorImage) {
    const Ref<SceneObject> track = CreateFromJson(R"({"components": [
        {"type": "SplineSampler", "points": [[0, 0, 0], [0, 0, 50], [0, 0, 100]]}, {"type": "AIPathDef"}]})");
    const Ref<SplineSampler> spline = track->Get<SplineSampler>();
    const Ref<AIPathDef> line = track->Get<AIPathDef>();
    EXPECT_EQ(line->GetOffset(0.3f), Vec3::zero);
    line->SetPoints({{spline->Evaluate(0).GetPosition() + Vec3{2, 0, 0}, 0, {}},
                     {spline->Evaluate(0.5f).GetPosition() + Vec3{6, 0, 0}, 0.5f, {}}});

    // At a point's own place the offset is the following point's.
    EXPECT_NEAR(line->GetOffset(0).x, 6, 0.001);
    EXPECT_NEAR(line->GetOffset(0.375f).x, 3, 0.001);
    for (const auto& [difficulty, x] : {std::pair{1.0f, 4}, {0.5f, 0}, {0.0f, -4}})
        EXPECT_NEAR(line->GetAdjustedTarget(spline->Evaluate(0.25f), difficulty, 0).x, x, 0.01);
}

} // namespace
