#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "kart/track/SplineSampler.h"
#include "race/core/CheckpointManager.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/ui/UIController.h"
#include "services/billboards/BillboardAdController.h"
#include "services/billboards/BillboardAdUnit.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

#include <set>

namespace {

using Pictures = std::map<std::string, std::string>;

class Billboards : public GameTest {
protected:
    /// By ad unit, on the boards that are seen.
    static Pictures Shown() {
        Pictures shown;
        for (const Ref<BillboardAdUnit>& board : Scenes::FindAll<BillboardAdUnit>())
            if (board->face->Enabled())
                shown[board->adUnit] = board->face->Own()->Get<Ref<Texture>>("_MainTex")->path;
        return shown;
    }

    static void DriveALap() {
        const std::vector<Ref<SceneObject>>& gates = CheckpointManager::Instance()->checkpoints;
        for (std::size_t i = 1; i <= gates.size(); ++i)
            TestRace::OwnKart()->OnTrigger(Phase::Enter, gates[i % gates.size()]->Get<Collider>());
    }

    static void LoadLevel(int levelID) {
        ASSERT_TRUE(LevelManager::Instance()->SelectCareerLevel(levelID));
        ASSERT_TRUE(StartCareerLevel(levelID));
        TestRace::AwaitGrid();
    }
};

class BillboardsOf : public Billboards, public testing::WithParamInterface<std::string> {};

TEST_P(BillboardsOf, ATrackAllDifferAndChangeEachLap) {
    TestRace::Load({.trackID = GetParam(), .laps = 3, .bots = 0});
    TestRace::Start();
    TestRace::OwnKart()->OnTrigger(Phase::Enter, CheckpointManager::Instance()->checkpoints[0]->Get<Collider>());
    Pictures before;
    for (int lap = 1; lap <= 3; ++lap) {
        const Pictures shown = Shown();
        ASSERT_GE(shown.size(), 3u);
        std::set<std::string> different;
        for (const auto& [board, picture] : shown) {
            different.insert(picture);
            EXPECT_NE(picture, before[board]) << board << " in lap " << lap;
        }
        EXPECT_EQ(different.size(), shown.size());
        before = shown;
        DriveALap();
    }
    EXPECT_EQ(Shown(), before) << "nothing changes behind the finish";
}

INSTANTIATE_TEST_SUITE_P(Shipped, BillboardsOf,
                         testing::Values("City_Speedway", "Sunset_Canyon", "Aurora_Peak", "Moon_Base"),
                         [](const auto& track) { return track.param; });

TEST_F(Billboards, ReadTheRightWayRoundOnEachMirroredLevelAndAtItsPodium) {
    const auto areMirrored = [] {
        const std::vector<Ref<BillboardAdUnit>> boards = Scenes::FindAll<BillboardAdUnit>();
        const auto mirrored =
            std::ranges::count_if(boards, [](const auto& board) { return board->transform->LocalScale().x < 0; });
        EXPECT_TRUE(mirrored == 0 || mirrored == std::ssize(boards));
        return mirrored > 0;
    };
    // A race and a challenge.
    for (const int levelID : {14, 18, 19}) {
        LoadLevel(levelID);
        ASSERT_TRUE(GameManager::IsTrackMirrored()) << levelID;
        EXPECT_TRUE(areMirrored()) << levelID;
        UIController::OnRaceFinishedButton.Raise();
        EXPECT_FALSE(areMirrored()) << levelID;
        ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsResults(); }));
    }
}

TEST_F(Billboards, GoOnChangingAfterAResetThatOnlyPutsTheKartBack) {
    constexpr int firstCup = 34;
    LoadLevel(firstCup);
    ASSERT_TRUE(GameManager::IsRestartLocked());
    const Pictures before = Shown();
    UIController::OnRestartButton.Raise();
    BillboardAdController::RequestBillboardAds();
    for (const auto& [board, picture] : Shown())
        EXPECT_NE(picture, before.at(board));
}

} // namespace
