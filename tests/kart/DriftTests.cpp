/*
 * Checks how a drift starts, holds, builds up sparks and ends, and which boost it earns. The
 * fixture connects counters and lists to the events of the drift and boost controllers. The tests
 * then feed keys, velocities or a recorded flag, let time run and compare the gathered events with
 * the kart's state. The lists grow through a test unless it clears them, so an expected sequence
 * can span several drifts.
 */
#include "support/KartTest.h"

#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/PartHelper.h"
#include "kart/physics/SurfaceData.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "weapons/core/DamageController.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DriftTest : public KartTest {
protected:
    // The members declared below are already built when this body runs, so the handlers can be
    // bound to them here.
    DriftTest() {
        Count(kart.drift->OnDriftStart, starts);
        Record(kart.drift->OnDriftEnd, ends);
        Record(kart.boosts->OnBoostStart, boosts);
        Record(kart.boosts->OnSparkStateChanged, sparks);
    }

    /// Steers right until the sparks of `stage` show, and for so many seconds more.
    void DriftUntilSparks(int stage, float longer = 0) {
        // The key stays down through the wait, since the drift has to be steered into. Hold then
        // covers the extra time, after which the key is no longer pressed.
        Input::FeedKey(Key::Right, true);
        ASSERT_TRUE(RunUntil([&] { return kart.drift->IsDrifting() && kart.boosts->CurrentSparkStage() == stage; }));
        Hold(Key::Right, longer);
    }

    const TestKart kart = RacingKart();
    int starts = 0;
    // Holds the value passed by OnDriftEnd: true when the driver steers out of the drift, false
    // when a hit cuts it short.
    std::vector<bool> ends;
    std::vector<BoostType> boosts;
    std::vector<int> sparks;
};

TEST_F(DriftTest, ATapOnlySteersButHoldingStartsADriftOnceTheSlidePassesTheThreshold) {
    Hold(Key::Left, 0.15f);
    Seconds(1);
    EXPECT_EQ(starts, 0);
    EXPECT_LT(kart.physics->transformForward.x, -0.05);

    Input::FeedKey(Key::Left, true);
    const Ref<KartInputController> input = kart.object->Get<KartInputController>();
    while (!kart.drift->IsDrifting()) {
        // Worked out before the frame, because the drift is decided during it. The threshold sinks
        // as the key is held, from 0.32 at input time 0 through 0.21 at 0.5.
        const bool isDue = kart.physics->sidewaysSpeedSigned > Lerp(0.32f, 0.1f, input->GetInputTime());
        Frames();
        ASSERT_EQ(kart.drift->IsDrifting(), isDue);
        // Also bounds the loop: if no drift ever starts, the input time grows past 0.7 and the
        // test fails instead of running on.
        ASSERT_LT(input->GetInputTime(), 0.7);
    }
    EXPECT_EQ(kart.drift->CurrentDriftDirection(), 1);
    Seconds(1);
    EXPECT_NEAR(kart.settings->SteerOffset, -0.35, 0.02);
    EXPECT_GT(kart.settings->SidestepInput, 0.7);
    EXPECT_GT(kart.physics->GetDistanceDrifted(), 0);
    EXPECT_EQ(starts, 1);
}

TEST_F(DriftTest, TheMomentOfLettingGoDecidesTheBoost) {
    // Holding on longest doesn't earn the most. Letting go just after stage 1 shows gives
    // DRIFT_RED, the best boost, while waiting for stage 2 gives DRIFT_YELLOW.
    const struct {
        int sparkStage;
        BoostType boost;
    } cases[] = {{0, BoostType::DRIFT_BLUE}, {1, BoostType::DRIFT_RED}, {2, BoostType::DRIFT_YELLOW}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.sparkStage);
        boosts.clear();
        DriftUntilSparks(each.sparkStage, 0.04f);
        EXPECT_EQ(kart.boosts->HasBestDriftBoost(), each.boost == BoostType::DRIFT_RED);
        EXPECT_EQ(kart.boosts->GetBoostStage(), each.boost == BoostType::DRIFT_BLUE ? 0 : 1);
        kart.drift->ManualEndDrift();
        kart.Launch(topSpeed);
        Seconds(0.6f);
        EXPECT_THAT(boosts, ElementsAre(each.boost));
        EXPECT_NEAR(kart.settings->GetMaxSpeed(), topSpeed * kart.boosts->GetDriftBoosts().back().speedFactor, 0.05);
        // Gives the boost time to run out, so that the next case starts without it.
        Seconds(3);
    }
    // Each drift begins at -1 and climbs to the stage at which it was let go, so the three cases
    // add two, three and four entries.
    EXPECT_THAT(sparks, ElementsAre(-1, 0, -1, 0, 1, -1, 0, 1, 2));
    const auto& earned = kart.boosts->GetDriftBoosts();
    // The earned boosts stand in the order of the cases: index 1 is red and index 2 yellow. Red
    // lasts 1.3 times as long and has 1.07 times the speed factor.
    EXPECT_FLOAT_EQ(earned[1].boostTime, earned[2].boostTime * 1.3f);
    EXPECT_FLOAT_EQ(earned[1].speedFactor, earned[2].speedFactor * 1.07f);
}

TEST_F(DriftTest, ADriftHoldsItselfUntilTheDriverSteersOutOfItAndLetsGo) {
    DriftUntilSparks(0);
    Seconds(2);
    EXPECT_TRUE(kart.drift->IsDrifting());
    EXPECT_NEAR(kart.settings->SidestepInput, 0, 0.001);
    // Left goes against this drift to the right. The pause after it matters as well, as the drift
    // ends once the driver has both countered and let go.
    Hold(Key::Left, 0.3f);
    Seconds(0.3f);
    EXPECT_THAT(ends, ElementsAre(true));
    EXPECT_EQ(boosts.size(), 1);
    EXPECT_EQ(kart.settings->SteerOffset, 0);
}

TEST_F(DriftTest, AHitEndsTheDriftAtOnceWithoutABoost) {
    DriftUntilSparks(2);
    kart.object->Get<DamageController>()->ReceiveDamageThisClient(7, "NONE");
    Frames();
    EXPECT_THAT(ends, ElementsAre(false));
    // Leaves time for a boost that would come a little after the end of the drift.
    Frames(2);
    EXPECT_THAT(boosts, IsEmpty());
}

TEST_F(DriftTest, ASlowSlideEndsEachDriftOnlyAfterItsTime) {
    for (int step = 0; step < 50; ++step) {
        // Set before each frame so that the kart keeps sliding at 45 degrees to its heading
        // without any key. Fifty frames hold three starts and two ends, so the third drift is
        // still going on.
        kart.physics->velocity = (kart.physics->transformForward + kart.physics->transformRight) * 10;
        Frames();
    }
    EXPECT_EQ(starts, 3);
    EXPECT_THAT(ends, ElementsAre(false, false));
}

TEST_F(DriftTest, APartBringsAllStagesForward) {
    const auto secondsUntil = [&](int stage) {
        kart.Launch(topSpeed);
        const double begin = Time::Now();
        DriftUntilSparks(stage);
        const double seconds = Time::Now() - begin;
        // Lets the drift and its boost die down, so the second measurement starts under the same
        // conditions as the first.
        Seconds(6);
        return seconds;
    };
    const double plain = secondsUntil(1);
    PartHelper::Instance()->BlueBoostGeneration = kart.boosts->boostStages[0].amountRequired - 0.3f;
    // Stage 1 must come 0.3 seconds sooner, the same figure by which the part's value stays below
    // the first stage's amount.
    EXPECT_NEAR(plain - secondsUntil(1), 0.3, 0.05);
}

TEST_F(DriftTest, InADriftChallengeEachWheelOnMarkedGroundEarnsTime) {
    GameManager::gameType = GameType::DRIFT_CHALLENGE;
    RaceController::Instance()->ClearChallengeTimes(30);
    Scenes::FindFirst<SurfaceData>()->isDriftChallenge = true;
    DriftUntilSparks(0);
    const float before = RaceController::Instance()->GetChallengeTime();
    Seconds(1);
    // Four wheels earn a second each while one second of the challenge passes, which leaves a gain
    // of three.
    EXPECT_NEAR(RaceController::Instance()->GetChallengeTime() - before, 4 - 1, 0.01);
}

TEST_F(DriftTest, ARecordedFlagRaisesTheSameEvents) {
    int stays = 0;
    Count(kart.drift->OnDriftStay, stays);
    // The first false raises nothing. The change to true starts a drift, the repeated true counts
    // as a stay, and the change back to false ends it.
    for (const bool flag : {false, true, true, false})
        kart.drift->HandleGhostDrift(flag);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(stays, 1);
    EXPECT_THAT(ends, ElementsAre(true));
}

} // namespace
