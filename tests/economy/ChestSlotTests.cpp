#include "economy/slots/PurchaseChestPopupHelper.h"
#include "engine/documents/Texts.h"
#include "support/Finger.h"
#include "support/HubTest.h"
#include "support/LossyLine.h"
#include "ui/popups/PopupManager.h"

using enum ChestSlotState;
using testing::Contains, testing::ElementsAre, testing::HasSubstr;

namespace {

constexpr int hour = 3600;
/// Of a chest that has nearly an hour to go, at ten minutes a gem.
constexpr int earlyPrice = 6;

class ChestSlotsAtHome : public HubTest {
protected:
    ChestSlotsAtHome() {
        ChangeGameData([](Json& data) {
            data.Find("ChestTypes")->Append(Json::ParseOrThrow(R"({"Name": "hourChest", "WaitSeconds": 3600,
                "ChestVisuals": "wood",
                "Drops": [[{"chance": 1, "type": "CURRENCY", "typeInfo": "coins", "min": 70, "max": 70}]]})"));
            data.Find("Settings")
                ->Set("EarlyChestPurchase",
                      Json::ParseOrThrow(R"({"Max": 60, "Min": 1, "Rounder": 1, "MinutesPerGem": 10})"));
        });
    }

    void Begin(int chests, const PlayerChange& shape = [](Account&) {}) {
        EnterMenu([&](Account& player) {
            player.Balance("coins") = 100;
            player.Balance("diamonds") = 20;
            for (int i = 0; i < chests; ++i)
                GiveChest(player, "hourChest");
            shape(player);
        });
    }

    void BeginUnlocking(int chests, const PlayerChange& shape = [](Account&) {}) {
        Begin(chests, shape);
        PressSlot(0);
        ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
        PassTime(60);
    }

    static std::vector<ChestSlotState> States() {
        const ChestSlotManager& slots = *MultiplayerMenuController::Instance()->chestManager;
        return {slots.GetSlotState(0), slots.GetSlotState(1), slots.GetSlotState(2), slots.GetSlotState(3)};
    }

    static void PressSlot(int slot) { Finger().Tap(Shown(fmt::format("ChestSlot{}", slot))); }

    void Restart() {
        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
    }

    void PassTime(double seconds) {
        PlayerTest::PassTime(seconds);
        Frames();
    }

    void ExpectOnlyLostReplies() { EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("No connection"))); }

    /// On the server, and in the top bar once it has counted.
    void ExpectBalances(int coins, int gems) {
        EXPECT_EQ(StoredPlayer().Balance("coins"), coins);
        EXPECT_EQ(StoredPlayer().Balance("diamonds"), gems);
        EXPECT_TRUE(RunUntil([&] {
            return TextOf("Currencies/Coins") == std::to_string(coins) &&
                   TextOf("Currencies/Gems") == std::to_string(gems);
        }));
    }
};

TEST_F(ChestSlotsAtHome, AChestWaitsItsTimeAndIsOpenedOnceHoweverOftenItIsPressed) {
    Begin(2, [](Account& player) { player.Balance("chestTokens") = 2; });
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, START_UNLOCK, FILLING, EMPTY));
    PressSlot(0);
    PressSlot(1);
    ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("TOOLTIP_MAX_NUMBER_CHEST_UNLOCKING"));
    EXPECT_FALSE(Shown("ChestSlot1/Hint"));

    PassTime(hour - 10);
    EXPECT_THAT(States(), ElementsAre(UNLOCKING, START_UNLOCK, FILLING, EMPTY));
    PassTime(20);
    EXPECT_THAT(States(), ElementsAre(READY, START_UNLOCK, FILLING, EMPTY));
    MultiplayerMenuController::Instance()->chestManager->OnSlotButtonPressed(0);
    MultiplayerMenuController::Instance()->chestManager->OnSlotButtonPressed(0);
    ASSERT_TRUE(RunUntil([] { return User::Me()->Chests.size() == 1; }));
    EXPECT_TRUE(Shown("ChestSlot0")) << "home still fades";
    EXPECT_EQ(States()[0], READY);
    Collect();
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, FILLING, EMPTY, EMPTY));
    EXPECT_TRUE(Shown("ChestSlot0/Hint"));
    ExpectBalances(170, 20);
}

TEST_F(ChestSlotsAtHome, TheHomeTabHasABadgeWhileAChestWaitsForThePlayer) {
    Begin(1);
    const auto awaitBadge = [](bool isShown) { return RunUntil([=] { return bool(Shown("ChestsWait")) == isShown; }); };
    EXPECT_TRUE(awaitBadge(true));
    PressSlot(0);
    EXPECT_TRUE(awaitBadge(false));
    PassTime(2 * hour);
    EXPECT_TRUE(awaitBadge(true));
}

TEST_F(ChestSlotsAtHome, OnlyTheFirstFourChestsFromRacesHaveSlots) {
    Begin(6, [](Account& player) {
        player.Chests[0].Source = "trophyroad";
        player.Balance("chestTokens") = 1;
    });
    EXPECT_THAT(States(), testing::Each(START_UNLOCK));
    PressSlot(0);
    ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
    EXPECT_EQ(StoredPlayer().Chests[1].State, ChestState::OPENING);
}

TEST_F(ChestSlotsAtHome, ThePassQueuesOneChestWhoseTimerWaitsItsTurn) {
    BeginUnlocking(3, [](Account& player) { player.ZestPassActive = true; });
    PressSlot(1);
    ASSERT_TRUE(RunUntil([] { return States()[1] == QUEUED; }));
    PressSlot(2);
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("TOOLTIP_MAX_NUMBER_CHEST_UNLOCKING"));
    EXPECT_EQ(TextOf("ChestSlot1/Queued"), "01:00:00");
    PassTime(2 * hour);
    EXPECT_THAT(States(), ElementsAre(READY, READY, START_UNLOCK, EMPTY));
}

TEST_F(ChestSlotsAtHome, ARestartCostsNeitherTheTimeWaitedNorAChestThatIsBeingOpened) {
    BeginUnlocking(1);
    Restart();
    // The record has come, and nobody looks at it for a long time.
    PassTime(hour);
    ASSERT_TRUE(OpenScene("mainmenu"));
    Settle();
    ASSERT_EQ(States()[0], READY);

    LossyLine line;
    line.repliesToLose = 1;
    PressSlot(0);
    ASSERT_TRUE(RunUntil([&] { return line.repliesToLose == 0; }));
    Restart();
    ASSERT_TRUE(OpenScene("mainmenu"));
    EXPECT_EQ(Settle(), "MULTIPLAYER");
    EXPECT_EQ(States()[0], EMPTY);
    ExpectBalances(170, 20);
    ExpectOnlyLostReplies();
}

TEST_F(ChestSlotsAtHome, GemsOpenAChestOnceAlthoughTheReplyComesLate) {
    BeginUnlocking(1);
    EXPECT_EQ(TextOf("ChestSlot0/Price"), std::to_string(earlyPrice));
    PressSlot(0);
    LossyLine line;
    line.repliesToLose = Backend::maxResends;
    PressInPopup("OpenNow");
    Collect();
    EXPECT_THAT(States(), testing::Each(EMPTY));
    ExpectBalances(170, 20 - earlyPrice);
    ExpectOnlyLostReplies();
}

TEST_F(ChestSlotsAtHome, ThePriceThatIsShownIsThePriceThatIsCharged) {
    Begin(0, [](Account& player) { player.Balance("diamonds") = 100; });
    for (const auto [secondsLeft, secondsWaited] :
         {std::pair{hour, 0}, {hour, 1}, {hour - 1, 0}, {601, 1}, {601, 2}, {5, 4}, {5, 5}}) {
        SCOPED_TRACE(fmt::format("{} of {} s", secondsWaited, secondsLeft));
        int chest = 0;
        ChangePlayer(
            [&](Account& player) { chest = GiveChest(player, "hourChest", ChestState::OPENING, secondsLeft); });
        Refresh();
        PassTime(secondsWaited);
        MultiplayerMenuController::Instance()->chestManager->OnSlotButtonPressed(0);
        const std::string onSlot = TextOf("ChestSlot0/Price"), inPopup = TextOf("OpenNow/Price");

        const int gems = StoredPlayer().Balance("diamonds");
        ASSERT_TRUE(Ask(fmt::format("/economy/chest/early/{}", chest))->IsSuccess());
        EXPECT_EQ(onSlot, std::to_string(gems - StoredPlayer().Balance("diamonds")));
        EXPECT_EQ(inPopup, onSlot);
    }
}

TEST_F(ChestSlotsAtHome, WhenEveryReplyIsLostTheNextChestIsLeftAlone) {
    BeginUnlocking(2);
    PressSlot(0);
    LossyLine line;
    line.repliesToLose = Backend::maxResends + 1;
    PressInPopup("OpenNow");
    ASSERT_TRUE(AwaitScreen("MULTIPLAYER"));
    ExpectBalances(170, 20 - earlyPrice);
    Frames(50);
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, EMPTY, EMPTY, EMPTY));
    EXPECT_EQ(OpenPopupName(), "");
    ExpectOnlyLostReplies();
}

TEST_F(ChestSlotsAtHome, AFailedEarlyOpeningIsOfferedAgainAtHomeAndEndsInAnError) {
    BeginUnlocking(1);
    StopServer();
    PressSlot(0);
    for (int attempt = 0; attempt < 4; ++attempt) {
        ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "ChestEarlyUnlockPopup"; }));
        ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "MULTIPLAYER");
        PressInPopup("OpenNow");
    }
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }));
    EXPECT_TRUE(AwaitScreen("MULTIPLAYER"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_EARLY_CHEST_SLOTS"))));
}

TEST_F(ChestSlotsAtHome, AStartThatNeverGetsThroughSoonEndsInAnErrorAndFreesTheSlots) {
    Begin(2);
    StopServer();
    PressSlot(0);
    PressSlot(1);
    EXPECT_EQ(TextOf("ToolTip"), Texts::Of("WAITINGPOPUP_SERVER_BUSY"));
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }, 3));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_ONLINE_TO_CHEST"))));
    StartServer();
    PressInPopup("Ok");
    Frames(15);
    PressSlot(0);
    EXPECT_TRUE(RunUntil([] { return States()[0] != START_UNLOCK; }));
}

TEST_F(ChestSlotsAtHome, TheOfferComesBackAfterTooFewGemsAndClosesWhenTheWaitIsOver) {
    BeginUnlocking(1, [](Account& player) { player.Balance("diamonds") = earlyPrice - 1; });
    PressSlot(0);
    PressInPopup("OpenNow");
    ASSERT_EQ(OpenPopupName(), "MissingCurrencyPopup");
    PressInPopup("Close");
    ASSERT_EQ(OpenPopupName(), "ChestEarlyUnlockPopup");
    PassTime(hour);
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_EQ(States()[0], READY);
    ExpectBalances(100, earlyPrice - 1);
}

TEST_F(ChestSlotsAtHome, AChestForSaleTellsWhatIsSureAndWhatIsPossible) {
    Begin(0);
    SharedData& data = Shared::sharedData();
    data.ChestTypes.push_back({.Drops = {{{.chance = 1, .max = 25, .min = 10, .type = "CURRENCY", .typeInfo = "coins"},
                                          {.chance = 0.5f, .max = 3, .min = 2, .type = "PART", .typeInfo = "RARE"}},
                                         {{.chance = 1, .max = 2, .min = 1, .type = "PART", .typeInfo = "RARE"},
                                          {.chance = 0, .max = 1, .min = 1, .type = "SKIN"}}},
                               .Name = "forSale"});
    data.Settings.EconomyABSettings = {{"Normal", 1.5f, 1, true}};
    const Ref<SceneObject> popup = PopupManager::Instance()->OpenPopup("PurchaseChestPopup")->object;
    const auto rowsOf = [&](const std::string& chest) {
        popup->Get<PurchaseChestPopupHelper>()->SetData({.rewards = {{.typeInfo = chest}}});
        std::vector<std::string> rows;
        for (const Ref<RewardHelper>& row : popup->AllInChildren<RewardHelper>())
            rows.push_back(row->object->name + " " + TextOf(row->object->name + "/Range"));
        return rows;
    };
    EXPECT_THAT(rowsOf("forSale"), ElementsAre("Coins 15 - 38", "Rare 1 - 5"));
    EXPECT_THAT(rowsOf("unknown"), testing::IsEmpty());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("chest specs not found")));
}

} // namespace
