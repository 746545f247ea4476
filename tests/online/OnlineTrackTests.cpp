#include "engine/describe/Description.h"
#include "kart/track/objects/DestroyableItemsManager.h"
#include "kart/track/objects/MovingObjectSpawner.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"

namespace {

class OnlineTracks : public OnlineRaceTest, public testing::WithParamInterface<std::string> {
protected:
    OnlineTracks() {
        ChangeGameData([](Json& data) {
            data.Set("Levels", Json::ParseOrThrow(fmt::format(R"([{{"LevelName": "{}", "MinRank": 0}}])", GetParam())));
        });
    }
};

// The timed arcs are left out: their phase depends on when a device has loaded the track.
constexpr auto obstaclePlaces = [] {
    std::vector<Vec3> places;
    for (const Ref<MovingObject>& obstacle : Scenes::FindAll<MovingObject>())
        places.push_back(obstacle->transform->Position());
    return Write(places);
};

constexpr auto standingCrates = [] {
    std::string numbers;
    for (const Ref<ObjectIDController>& crate : Scenes::FindAll<ObjectIDController>())
        numbers += fmt::format("{} ", crate->objectID);
    return numbers;
};

TEST_P(OnlineTracks, ShowBothPlayersTheSameObstaclesAndCrates) {
    GoOnline(Players::Two, 0.1);
    EnterPeacefulRace();
    AwaitOnEachDevice([] { return RaceController::Instance()->HasStarted(); });

    const auto areInTheSamePlaces = [&] {
        return std::ranges::equal(Read<std::vector<Vec3>>(obstaclePlaces()),
                                  Read<std::vector<Vec3>>(other.Run(obstaclePlaces)),
                                  [](Vec3 here, Vec3 there) { return Distance(here, there) < 1; });
    };
    constexpr int framesBetweenLooks = 25, longestRace = 150 * 50;
    for (int frame = 0; TestRace::State() != RaceState::FINISHED; frame += framesBetweenLooks) {
        ASSERT_LT(frame, longestRace);
        Step(framesBetweenLooks);
        // One device may be a frame ahead, and so have put an obstacle back to its start already.
        ASSERT_NO_THROW(Await(areInTheSamePlaces, 0.1)) << "at frame " << frame;
    }
    AwaitOnEachDevice([] { return TestRace::State() == RaceState::FINISHED; });
    // Karts roll on after the finish, and the word of a crate may be on its way.
    EXPECT_NO_THROW(Await([&] { return standingCrates() == other.Run(standingCrates).AsText(); }, 1));
}

INSTANTIATE_TEST_SUITE_P(Shipped, OnlineTracks, testing::Values("Sunset_Canyon", "Aurora_Peak", "Moon_Base"),
                         [](const auto& track) { return track.param; });

} // namespace
