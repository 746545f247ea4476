#include "support/ThumbDriver.h"

#include "engine/scene/Scenes.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartResetController.h"
#include "kart/track/SplineSampler.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <set>

namespace {

class LapByThumbTest : public GameTest {};

/// A bend that the track's author meant to be drifted through, and the laps in which it was.
struct MarkedBend {
    bool Holds(float percent) const { return Repeat(percent - entry, 1) <= Repeat(exit - entry, 1); }

    std::string name;
    float entry = 0, exit = 0;
    std::set<int> lapsDrifted{};
};

std::vector<MarkedBend> MarkedBends(const SplineSampler& track) {
    std::vector<MarkedBend> bends;
    for (const Ref<SceneObject>& bend : Scenes::Find("MarkedBends")->Children()) {
        const auto placeOf = [&](const char* end) {
            return track.Project(bend->Find(end)->transform->Position()).GetPercent();
        };
        bends.push_back({bend->name, placeOf("Entry"), placeOf("Exit")});
    }
    return bends;
}

TEST_F(LapByThumbTest, TouchesAloneDriveTenLapsWithoutAResetAndDriftInEveryMarkedBend) {
    constexpr int laps = 10;
    TestRace::Load({.trackID = "Test_Loop", .laps = laps, .bots = 0});
    TestRace::Start();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    std::vector<MarkedBend> bends = MarkedBends(*kart->splineSampler);
    ThumbDriver driver(kart->object, 0.16f);

    const auto driveOn = [&] {
        driver.Drive();
        for (MarkedBend& bend : bends)
            if (kart->Get<DriftController>()->IsDrifting() && bend.Holds(kart->GetSplineData().GetPercent()))
                bend.lapsDrifted.insert(kart->GetCompletedLaps());
        return kart->GetPlayerResult().finished;
    };
    ASSERT_TRUE(RunUntil(driveOn, laps * kart->splineLength / 30));

    EXPECT_EQ(kart->Get<KartResetController>()->ResetCount(), 0);
    EXPECT_GE(kart->Get<KartBoostController>()->GetDriftBoosts().size(), laps);
    ASSERT_GE(bends.size(), 2);
    for (const MarkedBend& bend : bends)
        EXPECT_EQ(bend.lapsDrifted.size(), laps) << bend.name;
}

} // namespace
