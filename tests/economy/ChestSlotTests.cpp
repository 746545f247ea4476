#include "economy/slots/PurchaseChestPopupHelper.h"
#include "engine/documents/Texts.h"
#include "support/HubTest.h"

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
        LogIn([&](Account& player) {
            player.Balance("coins") = 100;
            player.Balance("diamonds") = 20;
            for (int i = 0; i < chests; ++i)
                GiveChest(player, "hourChest");
            shape(player);
        });
        GoHome();
    }

    void BeginUnlocking(int chests, const PlayerChange& shape = [](Account&) {}) {
        Begin(chests, shape);
        Tap(0);
        ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
        PassTime(60);
    }

    static std::vector<ChestSlotState> States() {
        const ChestSlotManager& slots = *MultiplayerMenuController::Instance()->chestManager;
        return {slots.GetSlotState(0), slots.GetSlotState(1), slots.GetSlotState(2), slots.GetSlotState(3)};
    }

    static Ref<SceneObject> Slot(int index) { return OnHub(fmt::format("ChestSlot{}", index)); }
    static void Tap(int slot) { Finger().Tap(Slot(slot)); }
    static std::string ToolTip() { return TextOf(Scenes::Find("ToolTip")); }

    void PassTime(double seconds) {
        PlayerTest::PassTime(seconds);
        Frames();
    }

    /// The server does what it is asked, but so many of its replies about chests never arrive.
    void LoseReplies(int count) {
        repliesToLose = count;
        Backend::OnResponse.Add(this, [this](HttpRequest& request) {
            if (!request.Path().starts_with("/economy/chest") || repliesToLose-- <= 0)
                return;
            request.State = HttpRequestState::ERROR;
            request.IsResendPending = request.RetryCount < Backend::maxResends;
        });
    }

    /// Taps through the cards, and takes them home.
    static void Collect() {
        ASSERT_TRUE(AwaitScreen("CHEST_OPEN"));
        const Ref<SceneObject> screen = MenuStateController::Instance()->GetMenuState("CHEST_OPEN")->object;
        ASSERT_TRUE(RunUntil(
            [&] {
                const Ref<SceneObject> claim = screen->Find("Claim");
                Finger().Tap(claim->ActiveInHierarchy() ? claim : screen).Hold(10);
                return MenuStateController::Instance()->CurrentMenuState() == "MULTIPLAYER";
            },
            30));
        ASSERT_TRUE(AwaitScreen("MULTIPLAYER"));
    }

    /// On the server, and in the top bar once it has counted.
    void ExpectBalances(int coins, int gems) {
        EXPECT_EQ(StoredPlayer().Balance("coins"), coins);
        EXPECT_EQ(StoredPlayer().Balance("diamonds"), gems);
        const Ref<SceneObject> counters = Scenes::Find("Currencies");
        EXPECT_TRUE(RunUntil([&] {
            return TextOf(counters->Find("Coins")) == std::to_string(coins) &&
                   TextOf(counters->Find("Gems")) == std::to_string(gems);
        }));
    }

    int repliesToLose = 0;
};

TEST_F(ChestSlotsAtHome, AChestWaitsItsTimeAndIsOpenedOnceHoweverOftenItIsPressed) {
    Begin(2, [](Account& player) { player.Balance("chestTokens") = 2; });
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, START_UNLOCK, FILLING, EMPTY));
    Tap(0);
    Tap(1);
    ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
    EXPECT_EQ(ToolTip(), Texts::Of("TOOLTIP_MAX_NUMBER_CHEST_UNLOCKING"));
    EXPECT_FALSE(Slot(1)->Find("Hint")->ActiveSelf());

    PassTime(hour - 10);
    EXPECT_THAT(States(), ElementsAre(UNLOCKING, START_UNLOCK, FILLING, EMPTY));
    PassTime(20);
    EXPECT_THAT(States(), ElementsAre(READY, START_UNLOCK, FILLING, EMPTY));
    MultiplayerMenuController::Instance()->chestManager->OnSlotButtonPressed(0);
    MultiplayerMenuController::Instance()->chestManager->OnSlotButtonPressed(0);
    Collect();
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, FILLING, EMPTY, EMPTY));
    EXPECT_TRUE(Slot(0)->Find("Hint")->ActiveSelf());
    ExpectBalances(170, 20);
}

TEST_F(ChestSlotsAtHome, OnlyTheFirstFourChestsFromRacesHaveSlots) {
    Begin(6, [](Account& player) {
        player.Chests[0].Source = "trophyroad";
        player.Balance("chestTokens") = 1;
    });
    EXPECT_THAT(States(), testing::Each(START_UNLOCK));
    Tap(0);
    ASSERT_TRUE(RunUntil([] { return States()[0] == UNLOCKING; }));
    EXPECT_EQ(StoredPlayer().Chests[1].State, ChestState::OPENING);
}

TEST_F(ChestSlotsAtHome, ThePassQueuesOneChestWhoseTimerWaitsItsTurn) {
    BeginUnlocking(3, [](Account& player) { player.ZestPassActive = true; });
    Tap(1);
    ASSERT_TRUE(RunUntil([] { return States()[1] == QUEUED; }));
    Tap(2);
    EXPECT_EQ(ToolTip(), Texts::Of("TOOLTIP_MAX_NUMBER_CHEST_UNLOCKING"));
    EXPECT_EQ(TextOf(Slot(1)->Find("Queued")), "01:00:00");
    PassTime(2 * hour);
    EXPECT_THAT(States(), ElementsAre(READY, READY, START_UNLOCK, EMPTY));
}

TEST_F(ChestSlotsAtHome, ATimerGoesOnWhileTheGameIsClosedOrElsewhere) {
    BeginUnlocking(1);
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    // The record has come, and nobody looks at it for a long time.
    PassTime(hour);
    GoHome();
    EXPECT_EQ(States()[0], READY);
}

TEST_F(ChestSlotsAtHome, GemsOpenAChestOnceAlthoughTheReplyComesLate) {
    BeginUnlocking(1);
    EXPECT_EQ(TextOf(Slot(0)->Find("Price")), std::to_string(earlyPrice));
    Tap(0);
    LoseReplies(Backend::maxResends);
    PressInPopup("OpenNow");
    Collect();
    EXPECT_THAT(States(), testing::Each(EMPTY));
    ExpectBalances(170, 20 - earlyPrice);
}

TEST_F(ChestSlotsAtHome, WhenEveryReplyIsLostTheNextChestIsLeftAlone) {
    BeginUnlocking(2);
    Tap(0);
    LoseReplies(Backend::maxResends + 1);
    PressInPopup("OpenNow");
    ASSERT_TRUE(AwaitScreen("CHEST_OPEN"));
    ASSERT_TRUE(AwaitScreen("MULTIPLAYER"));
    ExpectBalances(170, 20 - earlyPrice);
    Frames(50);
    EXPECT_THAT(States(), ElementsAre(START_UNLOCK, EMPTY, EMPTY, EMPTY));
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
}

TEST_F(ChestSlotsAtHome, AFailedEarlyOpeningIsOfferedAgainAtHomeAndEndsInAnError) {
    BeginUnlocking(1);
    StopServer();
    Tap(0);
    for (int attempt = 0; attempt < 4; ++attempt) {
        ASSERT_TRUE(RunUntil([] { return IsPopupOpen("ChestEarlyUnlockPopup"); }));
        ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "MULTIPLAYER");
        PressInPopup("OpenNow");
    }
    ASSERT_TRUE(RunUntil([] { return IsPopupOpen("TextPopup"); }));
    EXPECT_TRUE(AwaitScreen("MULTIPLAYER"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_EARLY_CHEST_SLOTS"))));
}

TEST_F(ChestSlotsAtHome, AStartThatNeverGetsThroughEndsInAnErrorAndFreesTheSlots) {
    Begin(1);
    StopServer();
    Tap(0);
    ASSERT_TRUE(RunUntil([] { return IsPopupOpen("TextPopup"); }, 30));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr(Texts::Of("ERRORPOPUP_CONTENT_ONLINE_TO_CHEST"))));
    StartServer();
    PressInPopup("Ok");
    Frames(15);
    Tap(0);
    EXPECT_TRUE(RunUntil([] { return States()[0] != START_UNLOCK; }));
}

TEST_F(ChestSlotsAtHome, TheOfferComesBackAfterTooFewGemsAndClosesWhenTheWaitIsOver) {
    BeginUnlocking(1, [](Account& player) { player.Balance("diamonds") = earlyPrice - 1; });
    Tap(0);
    PressInPopup("OpenNow");
    ASSERT_TRUE(IsPopupOpen("MissingCurrencyPopup"));
    PressInPopup("Close");
    ASSERT_TRUE(IsPopupOpen("ChestEarlyUnlockPopup"));
    PassTime(hour);
    EXPECT_FALSE(PopupManager::Instance()->IsPopupActive());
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
            rows.push_back(row->object->name + " " + TextOf(row->object->Find("Range")));
        return rows;
    };
    EXPECT_THAT(rowsOf("forSale"), ElementsAre("Coins 15 - 38", "Rare 1 - 5"));
    EXPECT_THAT(rowsOf("unknown"), testing::IsEmpty());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("chest specs not found")));
}

} // namespace
