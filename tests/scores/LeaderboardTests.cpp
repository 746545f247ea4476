#include "backend/client/OnlineChecker.h"
#include "engine/interface/controls/ScrollView.h"
#include "race/core/LevelManager.h"
#include "social/leaderboards/LeaderboardController.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/PlayerTest.h"
#include "support/Rivals.h"
#include "ui/menu/MenuStateController.h"

namespace {

class Leaderboards : public PlayerTest {
protected:
    ~Leaderboards() override { LeaderboardController::country.clear(); }

    /// Every tenth rival is of the player's country.
    void OpenRankingOf(int rivals) {
        LogIn([](Account& player) { player.Country = "FI"; });
        server->Run([&](ServerWorld& world) {
            world.database.InTransaction([&] {
                for (int place = 1; place <= rivals; ++place)
                    AddRival(world, fmt::format("Rival {}", place), 1000 - place, 60, "A", place % 10 ? "SE" : "FI");
            });
        });
        ASSERT_TRUE(OpenScene("mainmenu"));
        ASSERT_TRUE(RunUntilReally([] {
            return Scenes::Find("Leaderboard") && !LevelManager::Instance()->IsLoading() &&
                   !MenuStateController::Instance()->IsChanging();
        }));
        Finger().Tap(Scenes::Find("Leaderboard")).Hold(30);
        ASSERT_TRUE(Scenes::Find("Filters"));
        board = Scenes::Find("Filters")->InParents<LeaderboardController>();
    }

    bool AwaitEntries(size_t count) {
        return RunUntilReally([&] { return board->Entries().size() == count; });
    }

    Ref<LeaderboardController> board;
};

TEST_F(Leaderboards, FetchTheNextPageAtTheEndAndListNobodyTwice) {
    ASSERT_NO_FATAL_FAILURE(OpenRankingOf(130));
    ASSERT_TRUE(AwaitEntries(100));
    // This one pushes the last of the first page onto the second.
    server->Run([](ServerWorld& world) { AddRival(world, "Newcomer", 5000, 60); });
    board->InChildren<ScrollView>()->object->Find("Content")->Get<RectTransform>()->SetAnchoredPosition({0, 5000});

    ASSERT_TRUE(AwaitEntries(131));
    EXPECT_EQ(board->Entries()[100]->User->Username, "Rival 101");
    EXPECT_EQ(board->Entries().back()->Position, 131);
    EXPECT_TRUE(RunUntil([] { return Display::Shows("Rival 101"); }));
}

TEST_F(Leaderboards, DropTheLatePageOfAFilterThatWasLeft) {
    ASSERT_NO_FATAL_FAILURE(OpenRankingOf(30));
    ASSERT_TRUE(AwaitEntries(31));
    Finger().Tap(Scenes::Find("Local"));
    ASSERT_TRUE(AwaitEntries(4));

    // The own country's page comes from the cache at once, and so overtakes the other.
    LeaderboardController::country = "SE";
    board->UpdateScores();
    board->OnLocal(true);
    Refresh();
    EXPECT_EQ(board->Entries().size(), 4u);
}

TEST_F(Leaderboards, FillByThemselvesOnceTheServerIsBack) {
    ASSERT_NO_FATAL_FAILURE(OpenRankingOf(130));
    ASSERT_TRUE(AwaitEntries(100));
    const auto loseConnection = [this] {
        StopServer();
        EXPECT_TRUE(RunUntilReally([] { return !OnlineChecker::IsBackendConnected(); }));
        Frames(3 * 50);
        StartServer();
    };
    board->InChildren<ScrollView>()->object->Find("Content")->Get<RectTransform>()->SetAnchoredPosition({0, 5000});
    loseConnection();
    EXPECT_TRUE(AwaitEntries(131));

    Finger().Tap(Scenes::Find("Local"));
    loseConnection();
    EXPECT_TRUE(AwaitEntries(14));
    TakeErrors();
}

} // namespace
