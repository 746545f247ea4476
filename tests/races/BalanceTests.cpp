#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "engine/time/Time.h"
#include "kart/ThumbDriver.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/AIView.h"
#include "race/results/ResultsController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/WeaponController.h"

#include <algorithm>
#include <numeric>

namespace {

/// Somebody at the arrow keys for the first time: late, coarse, weaving about the middle and blind to the coins.
class SloppyDriver {
public:
    SloppyDriver(Ref<SceneObject> kart, float reactionSeconds)
        : kart(std::move(kart)), pending(static_cast<std::size_t>(RoundToInt(reactionSeconds / Time::FixedStep()))) {}

    void Drive() {
        constexpr float tolerance = 8;
        pending.push_back(DegreesOffAim());
        Input::FeedKey(Key::Left, pending.front() < -tolerance);
        Input::FeedKey(Key::Right, pending.front() > tolerance);
        pending.pop_front();
    }

private:
    float DegreesOffAim() const {
        const KartPhysicsController& physics = *kart->Get<KartPhysicsController>();
        const LapCheck& laps = *kart->Get<LapCheck>();
        const float metresAhead = 8 + 0.9f * physics.velocityMagnitude;
        const float there = Repeat(laps.GetSplineData().GetPercent() + metresAhead / laps.splineLength, 1);
        const Vec3 aim = Beside(laps.splineSampler->Evaluate(there), 3 * std::sin(0.9f * laps.GetCurrentTotalTime()));
        const Vec3 course = Lerp(physics.velocityNormalized, physics.transformForward, 0.8f);
        return SignedAngle(course.WithY(0), (aim - kart->transform->Position()).WithY(0), Vec3::up);
    }

    Ref<SceneObject> kart;
    std::deque<float> pending;
};

/// The race that the game opens with, in the first kart and without upgrades.
class FirstRace : public GameTest {
protected:
    static constexpr int races = 10;

    template<class Driver>
    void RaceAs(float reactionSeconds, float secondsToFire) {
        for (int seed = 0; seed < races; ++seed) {
            Random::rules = Random(seed);
            Input::ReleaseAll();
            TestRace::Load({.trackID = "City_Speedway"});
            TestRace::Start();
            Driver driver(TestRace::OwnKart()->object, reactionSeconds);
            const auto driveOn = [&] {
                driver.Drive();
                FireAfter(secondsToFire);
                ++frames;
                framesInCompany += std::ranges::any_of(TestRace::Karts(), IsRivalNearby);
                return TestRace::State() == RaceState::FINISHED;
            };
            ASSERT_TRUE(RunUntil(driveOn, 150));
            places.push_back(ResultsController::GetLatestPlayerPlacement());
        }
    }

    /// Without any aim: whatever is in the slot, some seconds after it came or was last pressed.
    void FireAfter(float seconds) {
        secondsArmed = TestRace::OwnKart()->Get<WeaponController>()->HasWeapon() ? secondsArmed + Time::FixedStep() : 0;
        Input::FeedKey(Key::Space, secondsArmed > seconds);
        if (secondsArmed > seconds)
            secondsArmed = 0;
    }

    static bool IsRivalNearby(const Ref<LapCheck>& kart) {
        return !kart->IsMe() && std::abs(kart->GetDistanceToPlayer()) < 40;
    }

    float secondsArmed = 0;
    std::vector<int> places;
    int frames = 0, framesInCompany = 0;
};

TEST_F(FirstRace, KeepsASloppyDriverInTheMiddleOfTheField) {
    RaceAs<SloppyDriver>(0.2f, 2.5f);
    EXPECT_NEAR(std::accumulate(places.begin(), places.end(), 0.0) / races, 3.6, 1.4) << testing::PrintToString(places);
    EXPECT_GT(framesInCompany, 0.8 * frames);
}

TEST_F(FirstRace, PutsATidyDriverOnThePodium) {
    RaceAs<ThumbDriver>(0.16f, 1.1f);
    // Of forty races it wins seventeen. Ten leave much to the weapons' luck.
    EXPECT_THAT(places, testing::Contains(testing::Le(3)).Times(testing::Ge(5)));
    EXPECT_THAT(places, testing::Contains(1).Times(testing::Ge(2)));
}

} // namespace
