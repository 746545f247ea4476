/*
 * Lets computer drivers race on whole tracks and checks what comes of it: lap times, jumps,
 * shortcuts and resets. A test loads a race, starts it and runs frames until a condition holds or
 * the limit is reached, then looks at the karts.
 */
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartResetController.h"
#include "race/ai/Autopilot.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

// Bounds for one lap, both exclusive. The flag covers the jump and the shortcut together, so a
// track must have both or neither.
struct Expectation {
    std::string track;
    float leastLapTime, mostLapTime;
    bool hasJumpAndShortcut;
};

class TrackDriving : public GameTest, public testing::WithParamInterface<Expectation> {};

using CitySpeedway = GameTest;

} // namespace

TEST_P(TrackDriving, ComputerDriversLapItInItsTime) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = GetParam().track, .laps = 3, .bots = 7});
    TestRace::Start();
    const std::vector<Ref<LapCheck>> karts = TestRace::Karts();

    std::vector<float> flights(karts.size());
    float longestFlight = 0;
    bool wasShortcutTaken = false;
    ASSERT_TRUE(RunUntil(
        [&] {
            for (std::size_t index = 0; index < karts.size(); ++index) {
                const KartPhysicsController& motion = *karts[index]->Get<KartPhysicsController>();
                // Adds up the time since the kart last touched the ground. This needs the
                // condition to be asked once per frame, since each call adds one frame's time.
                flights[index] = motion.IsGrounded() ? 0 : flights[index] + Time::Delta();
                longestFlight = std::max(longestFlight, flights[index]);
                // Both must hold in the same frame, and one frame of one kart is enough.
                wasShortcutTaken |= karts[index]->OnShortcut() && motion.IsOffroad();
            }
            // Waits for two laps from every kart, so index 1 exists below. The race has three, so
            // it is still on when the second is done.
            return std::ranges::all_of(karts, [](const Ref<LapCheck>& kart) { return kart->GetLaps().size() >= 2; });
        },
        100));

    // Half a second in the air earns a landing boost.
    EXPECT_EQ(longestFlight > 0.5f, GetParam().hasJumpAndShortcut);
    EXPECT_EQ(wasShortcutTaken, GetParam().hasJumpAndShortcut);
    for (const Ref<LapCheck>& kart : karts) {
        EXPECT_LE(kart->Get<KartResetController>()->ResetCount(), 1);
        // The second lap is measured, because the first includes the start.
        EXPECT_THAT(kart->GetLaps()[1].GetLapTime(),
                    testing::AllOf(testing::Gt(GetParam().leastLapTime), testing::Lt(GetParam().mostLapTime)));
    }
}

INSTANTIATE_TEST_SUITE_P(Tracks, TrackDriving,
                         testing::Values(Expectation{"Test_Loop", 21, 33, false},
                                         Expectation{"City_Speedway", 29, 44, true}),
                         [](const auto& expectation) { return expectation.param.track; });

TEST_F(CitySpeedway, AKartThatFallsIntoTheCanalGoesOnFromTheFarSide) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "City_Speedway", .laps = 1, .bots = 1});
    TestRace::Start();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    const Ref<KartPhysicsController> motion = kart->Get<KartPhysicsController>();
    // Leaving the ground after 0.3 of the race is taken as the jump over the canal.
    ASSERT_TRUE(RunUntil([&] { return kart->GetRaceProgress() > 0.3f && !motion->IsGrounded(); }, 30));
    Frames(3);
    // Without speed the kart drops short of the far side.
    motion->SetVelocity(Vec3::zero);

    ASSERT_TRUE(RunUntil([&] { return kart->GetPlayerResult().finished; }, 40));
    // Exactly one reset shows that the kart did fall in, and that it was put down where it could
    // go on.
    EXPECT_EQ(kart->Get<KartResetController>()->ResetCount(), 1);
}
