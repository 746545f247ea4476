/*
 * Lets a simulated driver take the player's kart round the track without bots, and checks that a
 * lap, a series of mishaps and a reset inside a shortcut turn out well within set times. The
 * fixture loads and starts the race before a test body runs. DriveTo then steers until a distance
 * is reached, and Throw puts the kart into a new pose between drives.
 */
#include "support/ThumbDriver.h"

#include "engine/physics/Body.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartResetController.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

/// Somebody slow to react, alone on City Speedway.
class BeginnerTest : public GameTest {
protected:
    BeginnerTest() {
        TestRace::Load({.trackID = "City_Speedway", .laps = 2, .bots = 0});
        TestRace::Start();
        kart = TestRace::OwnKart();
        physics = kart->Get<KartPhysicsController>();
        driver.emplace(kart->object, 0.26f);
    }

    // Steers from inside the condition, so the driver acts only while this runs. Progress counts
    // on past the first lap, and the result is false if the seconds run out first.
    bool DriveTo(float metres, double seconds) {
        return RunUntil(
            [&] {
                driver->Drive();
                return kart->GetRaceProgressInSplineLength() >= metres;
            },
            seconds);
    }

    void Throw(Vec3 position, Quat rotation, float speed) const {
        physics->rb->SetPose(position, rotation);
        // Resetting the interpolation after the jump keeps the old pose from being blended into
        // the new one.
        physics->ResetInterpolation();
        physics->SetVelocity(physics->transformForward * speed);
    }

    int Resets() const { return kart->Get<KartResetController>()->ResetCount(); }

    Ref<LapCheck> kart;
    Ref<KartPhysicsController> physics;
    std::optional<ThumbDriver> driver;
};

TEST_F(BeginnerTest, ALapNeedsNoResetAndLittleMoreTimeThanTheRivalsTake) {
    EXPECT_TRUE(DriveTo(kart->splineLength, 42));
    EXPECT_EQ(Resets(), 0);
}

TEST_F(BeginnerTest, EveryMishapIsOverInAFewSeconds) {
    const struct {
        const char* mishap;
        // The turn is in degrees about the up axis, relative to the heading at that place. The
        // metres have to rise from row to row, because DriveTo returns at once for a distance
        // already passed.
        float metres, turn, speed;
    } cases[] = {{"head-on into the left wall", 60, -90, 37},
                 {"the wrong way", 250, 180, 37},
                 {"head-on into the right wall", 420, 90, 55},
                 {"too slow for the jump", 570, 0, 3},
                 {"out into the sand", 800, -70, 37},
                 {"the wrong way on the bridge", 1060, 170, 0},
                 {"along the grass", 1200, 35, 20}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.mishap);
        ASSERT_TRUE(DriveTo(each.metres, 15));
        const int resetsBefore = Resets();
        Throw(kart->transform->Position(), kart->transform->Rotation() * AngleAxis(each.turn, Vec3::up), each.speed);
        // Nobody steers for fifty frames, so the mishap plays out before the driver takes over. A
        // kart turned round at 250 metres must then reach 330 within nine seconds, using one reset
        // at most.
        Frames(50);
        EXPECT_TRUE(DriveTo(each.metres + 80, 9));
        EXPECT_LE(Resets(), resetsBefore + 1);
    }
    EXPECT_TRUE(DriveTo(kart->splineLength + 10, 15));
}

TEST_F(BeginnerTest, AResetInTheShortcutPutsTheKartOnTheRoadBeyondItsHedge) {
    const ShortcutDef& shortcut = *SceneReferences::Instance()->shortcuts.front();
    ASSERT_TRUE(DriveTo(shortcut.startPercent * kart->splineLength + 10, 30));
    const MySplineResult inside = shortcut.sampler->Evaluate(0.4f);
    Throw(inside.GetPosition(), LookRotation(inside.GetDirection(), Vec3::up), 0);
    // Makes sure the kart counts as being on the shortcut, since otherwise the check after the
    // reset would prove nothing.
    ASSERT_TRUE(RunUntil([&] { return kart->OnShortcut(); }, 1));

    kart->Get<KartResetController>()->ResetToTrack();
    Frames(60);
    EXPECT_FALSE(kart->OnShortcut());
    EXPECT_FALSE(physics->IsOffroad());
}

} // namespace
