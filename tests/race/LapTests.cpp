/*
 * Checks lap counting, race order, shortcuts and the help given to rivals, mostly without driving.
 * Tests either call the kart's checkpoint trigger directly through Enter, or set a kart down on
 * the track through Put and let a few frames pass, after which its progress and the order in
 * sortedKarts are up to date.
 */
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "race/core/CheckpointManager.h"
#include "race/core/GameManager.h"
#include "race/core/ShortcutDef.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

class Laps : public GameTest {
protected:
    static void Enter(int checkpoint) {
        const Ref<SceneObject> gate = CheckpointManager::Instance()->checkpoints.at(checkpoint);
        TestRace::OwnKart()->OnTrigger(Phase::Enter, gate->Get<Collider>());
    }

    static void EnterAllButTheLine() {
        for (int i = 1; i < std::ssize(CheckpointManager::Instance()->checkpoints); ++i)
            Enter(i);
    }

    /// Before the start, when karts stay where they are put.
    static void Put(const Ref<LapCheck>& kart, const MySplineResult& place) {
        kart->Get<Body>()->SetPose(place.GetPosition(), place.GetRotation());
        Frames(3);
    }

    static void PutBeforeLine(const Ref<LapCheck>& kart, float metres) {
        // Repeat wraps the share of the lap into 0 to 1. On a 200 metre lap, 8 metres before the
        // line is -0.04 and becomes 0.96; -8 metres is 0.04, just past the line.
        Put(kart, kart->splineSampler->Evaluate(Repeat(-metres / kart->splineLength, 1)));
    }
};

TEST_F(Laps, OnlyCountWhenEveryCheckpointWasPassedInOrder) {
    TestRace::Load({.trackID = "Test_Loop", .laps = 2, .bots = 0});
    TestRace::Start();
    const Ref<LapCheck> kart = TestRace::OwnKart();
    // The first 0 starts the lap, then 1 is due: 2 and the next 0 are ignored, 1 counts, and the
    // last 0 comes too early.
    for (const int checkpoint : {0, 2, 0, 1, 0})
        Enter(checkpoint);
    EXPECT_TRUE(RaceController::Instance()->HasPlayerCrossedStartLine);
    EXPECT_EQ(kart->GetCompletedLaps(), 0);
    EXPECT_EQ(kart->TargetCheckpoint, 2);

    EnterAllButTheLine();
    Enter(0);
    EXPECT_TRUE(kart->IsFinalLap());
    EXPECT_EQ(kart->GetPlayer()->ClientData["LapsCompleted"], Json(1));
    EXPECT_EQ(TestRace::State(), RaceState::RACE);

    // The second pass is a lap too many and must change nothing.
    for (int lap = 2; lap <= 3; ++lap) {
        EnterAllButTheLine();
        Enter(0);
        EXPECT_EQ(kart->GetCompletedLaps(), 2);
        EXPECT_EQ(TestRace::State(), RaceState::WAITING_FOR_RESULTS);
    }
}

TEST_F(Laps, ProgressRunsOnOverTheLineUntilTheLapIsCounted) {
    TestRace::Load(TestRace::Short(0));
    const Ref<LapCheck> kart = TestRace::OwnKart();
    PutBeforeLine(kart, 8);
    EXPECT_NEAR(kart->GetRaceProgressInSplineLength(), -8, 0.1);
    PutBeforeLine(kart, -8);
    EXPECT_NEAR(kart->GetRaceProgressInSplineLength(), 8, 0.1);
    // Target 0 means that just the line is still due. The kart is already 8 metres past it, so the
    // distance goes below zero instead of jumping back to a whole lap.
    kart->TargetCheckpoint = 0;
    Frames(3);
    EXPECT_NEAR(kart->GetDistanceToGoal(), -8, 0.1);
}

TEST_F(Laps, GainingTwoPlacesAtOnceIsOneOvertake) {
    TestRace::Load();
    Frames(5);
    std::vector<std::pair<int, int>> changes;
    // Added after the grid has settled, so the move from third to first is the sole change heard.
    LapCheck::OnOwnPositionChanged.Add(this, [&](int position, int gained) { changes.emplace_back(position, gained); });
    PutBeforeLine(TestRace::OwnKart(), -3);
    Frames(5);
    EXPECT_THAT(changes, ElementsAre(Pair(1, 2)));
    EXPECT_EQ(TestRace::OwnKart()->Overtakes(), 1);
    EXPECT_FLOAT_EQ(GameManager::Instance()->GetDistanceBetweenFirstAndSecond(),
                    GameManager::sortedKarts[1]->GetDistanceToPlayer());
}

TEST_F(Laps, GhostsSortLastAndKeepTheirOrder) {
    TestRace::Load(TestRace::Short(4));
    Frames(5);
    // A copy, because sortedKarts is sorted anew while the frames run.
    const std::vector<Ref<LapCheck>> grid = GameManager::sortedKarts;
    for (const int place : {0, 1, 3})
        grid[place]->GetPlayer()->IsGhost = true;
    Frames(10);
    EXPECT_THAT(GameManager::sortedKarts, ElementsAre(grid[2], grid[4], grid[0], grid[1], grid[3]));
    EXPECT_EQ(grid[2]->GetDistanceToFirst(), 0);
}

TEST_F(Laps, AShortcutAcrossTheLineMapsToBothEndsOfTheLap) {
    const Ref<ShortcutDef> shortcut = Make<ShortcutDef>();
    shortcut->startPercent = 0.875f;
    shortcut->endPercent = 0.125f;
    // The shortcut is 0.25 of a lap long, 0.875 to 1.125. A quarter along is 0.875 + 0.0625 =
    // 0.9375, half way is 1.0 and wraps to 0, and 2.0 is held at the end.
    for (const auto& [along, onLap] : {std::pair{0.25f, 0.9375f}, {0.5f, 0.0f}, {2.0f, 0.125f}})
        EXPECT_FLOAT_EQ(shortcut->GetSplineProgress(along), onLap);
    for (const auto& [onLap, covered] : {std::pair{-0.05f, true}, {0.95f, true}, {0.1f, true}, {0.5f, false}})
        EXPECT_EQ(shortcut->Covers(onLap), covered) << onLap;
}

TEST_F(Laps, ARivalIsHeldBackAheadOfThePlayerAndHelpedBehind) {
    TestRace::Load();
    const Ref<LapCheck> rival = TestRace::Karts()[1];
    for (const auto& [metresBehind, help] : {std::pair{-50.0f, -1.0f}, {-10, -0.5f}, {0, 0}, {15, 0.75f}, {99, 1}}) {
        // A positive number puts the player ahead. Help is that distance over 20, held between -1
        // and 1: 15 / 20 is 0.75, and 99 gives 1.
        LapCheck::playerProgress = rival->GetRaceProgress() + metresBehind / rival->splineLength;
        EXPECT_NEAR(rival->GetAIRubberbandMultiplier(20), help, 0.001f);
    }
    EXPECT_FALSE(rival->GetCurrentLap());
    TestRace::Start();
    EXPECT_TRUE(rival->GetCurrentLap());
}

} // namespace
