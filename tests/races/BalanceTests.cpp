#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "race/ai/AIView.h"
#include "race/ai/Autopilot.h"
#include "race/results/ResultsController.h"
#include "support/BlindFire.h"
#include "support/GameTest.h"
#include "support/SloppyDriver.h"
#include "support/TestRace.h"
#include "support/ThumbDriver.h"

#include <algorithm>

namespace {

/// The race that the game opens with, in the first kart and without upgrades.
///
/// One late rocket turns a win into a fifth place, so places at the finish scatter by 1.8. The place averaged over a
/// whole race scatters by 0.7, and over all these races by less than 0.2: the bounds leave it three times that.
class FirstRace : public GameTest {
protected:
    static constexpr int races = 16;

    template<class Driver>
    void RaceAs(float reactionSeconds, float secondsToFire) {
        for (int seed = 0; seed < races; ++seed) {
            Begin(seed);
            Driver driver(TestRace::OwnKart()->object, reactionSeconds);
            BlindFire weapon(secondsToFire);
            Finish([&] {
                driver.Drive();
                weapon.Drive();
            });
        }
    }

    void RaceAsComputer(std::string_view skill) {
        const Autopilot autopilot(skill);
        for (int seed = 0; seed < races; ++seed) {
            Begin(seed);
            Finish([] {});
        }
    }

    double MeanPlace() const { return static_cast<double>(sumOfPlaces) / frames; }

    int wins = 0, frames = 0, framesInCompany = 0;

private:
    static void Begin(int seed) {
        Random::rules = Random(seed);
        Input::ReleaseAll();
        TestRace::Load({.trackID = "City_Speedway"});
        TestRace::Start();
    }

    void Finish(const Function<void()>& drive) {
        const Ref<LapCheck> own = TestRace::OwnKart();
        const std::vector<Ref<LapCheck>> karts = TestRace::Karts();
        const auto driveOn = [&] {
            drive();
            ++frames;
            sumOfPlaces += own->GetCurrentPosition() + 1;
            framesInCompany += std::ranges::any_of(karts, IsRivalNearby);
            return TestRace::State() == RaceState::FINISHED;
        };
        ASSERT_TRUE(RunUntil(driveOn, 150));
        wins += ResultsController::GetLatestPlayerPlacement() == 1;
    }

    static bool IsRivalNearby(const Ref<LapCheck>& kart) {
        return !kart->IsMe() && std::abs(kart->GetDistanceToPlayer()) < 40;
    }

    int sumOfPlaces = 0;
};

TEST_F(FirstRace, KeepsASloppyDriverInTheMiddleOfTheField) {
    RaceAs<SloppyDriver>(0.2f, 2.5f);
    EXPECT_NEAR(MeanPlace(), 3.5, 0.55);
    EXPECT_GT(framesInCompany, 0.8 * frames);
}

TEST_F(FirstRace, IsWonByATidyDriverAboutHalfOfTheTime) {
    RaceAs<ThumbDriver>(0.16f, 1.1f);
    EXPECT_NEAR(MeanPlace(), 2.6, 0.55);
    EXPECT_NEAR(wins, races / 2, 5);
}

TEST_F(FirstRace, IsMostlyWonByAGoodDriver) {
    RaceAsComputer("RivalSkills/Ace");
    EXPECT_LT(MeanPlace(), 2.4);
    EXPECT_GT(wins, races / 2);
}

TEST_F(FirstRace, KeepsABadDriverInTheBackHalf) {
    RaceAsComputer("RivalSkills/Novice");
    EXPECT_GT(MeanPlace(), 4);
}

} // namespace
