#include "backend/client/OnlineChecker.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Texts.h"
#include "localserver/store/Transaction.h"
#include "race/core/LevelManager.h"
#include "race/menus/TimeTrialStanding.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::ElementsAre;

constexpr int attempts = 1 + Backend::maxResends;
constexpr int firstCoins = 100, firstGems = 500;
constexpr int coinsBought = 1000;
constexpr const char* coinChest = "roadChest150";
constexpr const char* homeScreen = "MULTIPLAYER";
constexpr const char* otherScreen = "SINGLE_RACE";

enum class Way { ChestAtOnce, ChestWithReply, Purchase };
enum class Meanwhile { Nothing, PressAgain, LeaveScreen, LoadSceneAnew };

struct Mishap {
    const char* name;
    int lostRequests = 0, lostReplies = 0;
    bool isDoubled = false;
    Meanwhile meanwhile = Meanwhile::Nothing;

    bool ReachesServer() const { return lostRequests < attempts; }
    bool IsAnswered() const { return lostRequests + lostReplies < attempts; }
};

void PrintTo(const Mishap& mishap, std::ostream* out) {
    *out << mishap.name;
}

// The last resend comes a second and a half after the press, so three lost replies make a late one.
const Mishap mishaps[] = {
    {.name = "LateReplyAndSecondPress", .lostReplies = 3, .meanwhile = Meanwhile::PressAgain},
    {.name = "RequestArrivesTwice", .isDoubled = true},
    {.name = "AllRequestsLost", .lostRequests = attempts},
    {.name = "AllRepliesLost", .lostReplies = attempts},
    {.name = "ScreenLeft", .lostReplies = 3, .meanwhile = Meanwhile::LeaveScreen},
    {.name = "SceneGone", .lostReplies = 3, .meanwhile = Meanwhile::LoadSceneAnew},
};

class Claims : public MenuTest {
protected:
    void SetUp() override {
        EnterMenu([](Account& player) {
            player.SkillRating = 160;
            player.Balance(Currency::coins) = firstCoins;
            player.Balance(Currency::gems) = firstGems;
        });
        ChestOpenMenuController::OnChestCollected.Add(this, [this](const std::string&) { ++chestsShown; });
    }

    bool Press(Way way, bool waitsForConnection = false) {
        const Ref<Component> owner = MenuStateController::Instance();
        const auto onEnd = [this](bool succeeded) { outcomes.push_back(succeeded); };
        if (way == Way::Purchase)
            return Purchase{.owner = owner,
                            .prices = {{Currency::gems, CurrencyManager::GetCoinsGemPrice(coinsBought)}},
                            .send = [](HttpCallback reply) { Backend::Instance()->PurchaseCoins(coinsBought, reply); },
                            .onEnd = onEnd}
                .Start();
        return ChestClaim{
            .owner = owner,
            .chestName = coinChest,
            .send = [](HttpCallback reply) { Backend::Instance()->ClaimOnetimeChest(coinChest, "trophyroad", reply); },
            .drop = way == Way::ChestAtOnce ? ChestClaim::Drop::AtOnce : ChestClaim::Drop::WithReply,
            .waitsForConnection = waitsForConnection,
            .onEnd = onEnd}
            .Start();
    }

    static bool AwaitEnd() {
        return RunUntil([] { return !ChestManager::GetChestClaimingStatus() && OpenPopupName() != "LoadingPopup"; });
    }

    static int CoinsGranted(Way way) {
        return way == Way::Purchase ? coinsBought : Shared::GetChestDef(coinChest)->Drops.at(0).at(0).min;
    }

    std::vector<bool> outcomes;
    int chestsShown = 0;
};

class ClaimMishaps : public Claims, public testing::WithParamInterface<std::tuple<Way, Mishap>> {};

TEST_P(ClaimMishaps, PayOnceAndLeaveNothingWaiting) {
    const auto [way, mishap] = GetParam();
    LossyLine line;
    line.requestsToLose = mishap.lostRequests;
    line.repliesToLose = mishap.lostReplies;
    line.doubles = mishap.isDoubled;

    ASSERT_TRUE(Press(way));
    Settle();
    const bool leaves = mishap.meanwhile == Meanwhile::LeaveScreen;
    const bool losesScene = mishap.meanwhile == Meanwhile::LoadSceneAnew;
    if (mishap.meanwhile == Meanwhile::PressAgain) {
        EXPECT_FALSE(Press(way));
        EXPECT_EQ(TextOf("ToolTip"), Texts::Of("WAITINGPOPUP_SERVER_BUSY"));
    }
    if (leaves)
        Open(otherScreen);
    if (losesScene)
        ASSERT_TRUE(OpenScene("mainmenu"));
    ASSERT_TRUE(AwaitEnd());

    const bool showsChest = way != Way::Purchase && mishap.IsAnswered() && !leaves && !losesScene;
    EXPECT_EQ(Settle(), showsChest ? "CHEST_OPEN" : leaves ? otherScreen : homeScreen);
    EXPECT_EQ(chestsShown, int(showsChest));
    EXPECT_EQ(OpenPopupName(), mishap.IsAnswered() ? "" : "TextPopup");
    EXPECT_EQ(outcomes, std::vector<bool>(losesScene ? 0 : 1, mishap.IsAnswered()));

    const int coins = firstCoins + (mishap.ReachesServer() ? CoinsGranted(way) : 0);
    EXPECT_EQ(StoredPlayer().Balance(Currency::coins), coins);
    EXPECT_TRUE(RunUntil([&] { return User::Me()->GetBalance(Currency::coins) == coins; }));
    if (mishap.lostRequests + mishap.lostReplies > 0)
        TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(Economy, ClaimMishaps,
                         testing::Combine(testing::Values(Way::ChestAtOnce, Way::ChestWithReply, Way::Purchase),
                                          testing::ValuesIn(mishaps)),
                         [](const auto& each) {
                             return fmt::format("{}_{}", EnumName(std::get<Way>(each.param)),
                                                std::get<Mishap>(each.param).name);
                         });

TEST_F(Claims, APurchaseTriedAgainAfterAnErrorIsMadeOnce) {
    LossyLine line;
    int coins = firstCoins;
    for (std::atomic<int>* lost : {&line.requestsToLose, &line.repliesToLose}) {
        // First comes what the game asks for when the server is back.
        Frames(10);
        *lost = attempts;
        for (int press = 0; press < 2; ++press) {
            ASSERT_TRUE(Press(Way::Purchase));
            ASSERT_TRUE(AwaitEnd());
        }
        coins += coinsBought;
        EXPECT_EQ(StoredPlayer().Balance(Currency::coins), coins);
        EXPECT_EQ(TextOf("Coins/Amount"), fmt::format("{} 100", coins / 1000));
    }
    TakeErrors();
}

TEST_F(Claims, OnlyABeatenGhostGivesItsChestAndOnlyOnce) {
    const TimeTrialStanding ghosts(*LevelManager::Instance()->Levels.front());
    const float betweenTheSlowest = (ghosts.entries.at(1)->Score + ghosts.entries.at(2)->Score) / 2;
    server->Run([&, id = User::Me()->Id](ServerWorld& world) {
        world.scores.Offer({.player = id, .track = "City_Speedway", .kart = "KART_KART", .seconds = betweenTheSlowest},
                           "");
        world.Transact([&](Transaction& change) { world.scores.UpdateRecord(change.Player(id)); });
    });
    Refresh();
    for (const char* screenAfter : {"CHEST_OPEN", "TIME_TRIAL"}) {
        Open("TIME_TRIAL");
        EXPECT_EQ(Tap(Shown("Ghosts/Second/Chest")), "TIME_TRIAL");
        PopupManager::Instance()->ClosePopup(true);
        EXPECT_EQ(Tap(Shown("Ghosts/Fourth/Chest")), screenAfter);
    }
    EXPECT_THAT(StoredPlayer().ClaimedChests, ElementsAre("timeTrial_City_Speedway_Easy"));
    EXPECT_TRUE(Shown("Ghosts/Fourth/Claimed"));
}

TEST_F(Claims, AClaimWaitsAMomentForTheConnection) {
    StopServer();
    Ask("/onlinecheck");
    ASSERT_TRUE(Press(Way::ChestWithReply, true));
    ASSERT_TRUE(AwaitEnd());
    EXPECT_THAT(TextOf("TextPopup/Words"), testing::HasSubstr("must be online"));

    StartServer();
    ASSERT_FALSE(OnlineChecker::IsBackendConnected());
    ASSERT_TRUE(Press(Way::ChestWithReply, true));
    ASSERT_TRUE(AwaitEnd());
    EXPECT_THAT(outcomes, ElementsAre(false, true));
    TakeErrors();
}

} // namespace
