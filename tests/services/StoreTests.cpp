#include "backend/data/Currency.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "localserver/store/Account.h"
#include "services/ads/AdManager.h"
#include "services/platform/LocalStore.h"
#include "services/platform/Services.h"
#include "services/store/Purchaser.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

using testing::ElementsAre, testing::EndsWith, testing::HasSubstr, testing::IsEmpty, testing::SizeIs;

const std::string prefix = "com.orvalis.vantor_";
constexpr int week = 7 * 24 * 3600;

class Store : public MenuTest {
protected:
    void EnterShop(LocalStore::Trial trial = {}, const PlayerChange& shape = {}) {
        LogIn(shape);
        Services::store = std::make_shared<LocalStore>(trial);
        EnterAgain();
    }

    static void EnterAgain() {
        ASSERT_TRUE(OpenScene("mainmenu"));
        ASSERT_TRUE(RunUntil([] { return Purchaser::IsInitialized(); }));
        Settle();
        PopupManager::Instance()->ClosePopup(true);
        Settle();
    }

    static void Buy(const std::string& product) {
        Purchaser::Instance()->BuyProductID(prefix + product);
        ASSERT_TRUE(TopLayer::IsOpen());
        Frames(2);
    }

    static int Gems() { return User::Me()->GetBalance(Currency::gems); }
    static double Money() { return LocalStore::OpenPurse().money.ToDouble(); }
    static std::vector<LocalStore::Order> Orders() { return LocalStore::OpenPurse().orders; }
};

TEST_F(Store, SellsForPocketMoneyAndHandsOutMoreEachWeek) {
    EnterShop();
    const int before = Gems();
    std::vector<std::string> bought;
    Purchaser::OnSuccessfulPurchase.Add(this, [&](const StoreProduct& product) { bought.push_back(product.id); });

    Buy("gems1");
    EXPECT_THAT(TextOf("PaySheet/Price/Value"), EndsWith("0.99"));
    EXPECT_THAT(TextOf("PaySheet/Purse/Value"), EndsWith("3.00"));
    Tap(Shown("PaySheet/Cancel"));
    EXPECT_FALSE(TopLayer::IsOpen());
    EXPECT_EQ(Money(), 3);

    Buy("gems1");
    Tap(Shown("PaySheet/Pay"));
    ASSERT_TRUE(RunUntil([&] { return Gems() > before; }));
    Settle();
    EXPECT_EQ(Gems(), before + 80);
    EXPECT_EQ(Money(), 2.01);
    EXPECT_THAT(Orders(), IsEmpty());
    EXPECT_THAT(bought, ElementsAre(prefix + "gems1"));
    EXPECT_TRUE(Purchaser::IsAnyProductPurchased(false));

    Buy("gems2");
    EXPECT_FALSE(Shown("PaySheet/Pay"));
    EXPECT_THAT(TextOf("PaySheet/Problem"), HasSubstr("2.98"));
    Tap(Shown("PaySheet/Cancel"));
    PassTime(3 * week);
    Buy("gems2");
    EXPECT_TRUE(Shown("PaySheet/Pay"));
}

TEST_F(Store, APaymentThatFailsTakesNothingAndOneThatIsLateBringsTheGoodsLater) {
    EnterShop({.declines = true});
    const int before = Gems();
    Buy("gems1");
    Tap(Shown("PaySheet/Pay"));
    EXPECT_EQ(TextOf("PaySheet/Problem"), Texts::Of("PAY_DECLINED"));
    Tap(Shown("PaySheet/Cancel"));
    EXPECT_EQ(Money(), 3);

    Services::store = std::make_shared<LocalStore>(LocalStore::Trial{.secondsToPay = 60});
    EnterAgain();
    Buy("gems1");
    Tap(Shown("PaySheet/Pay"));
    EXPECT_EQ(TextOf("PaySheet/Problem"), Texts::Of("PAY_LATER"));
    Tap(Shown("PaySheet/Cancel"));
    Buy("gems1");
    EXPECT_EQ(TextOf("PaySheet/Problem"), Texts::Of("PAY_ORDERED"));
    Tap(Shown("PaySheet/Cancel"));
    Frames(100);
    EXPECT_EQ(Gems(), before);
    EXPECT_EQ(Money(), 2.01);
    PassTime(60);
    EXPECT_TRUE(RunUntil([&] { return Gems() == before + 80 && Orders().empty(); }));
}

TEST_F(Store, WhatIsPaidForComesAtTheNextStartAndOnlyFromItsOwnServer) {
    EnterShop();
    const int before = Gems();
    StopServer();
    Buy("gems1");
    Tap(Shown("PaySheet/Pay"));
    const std::string message = Texts::Of("ERRORPOPUP_PURCHASE_WAITS");
    ASSERT_TRUE(RunUntil([&] { return log.contains(message); }, 60));
    TakeErrors();
    EXPECT_THAT(Orders(), SizeIs(1));

    server.emplace(LocalServerOptions{.dataFolder = ScratchFolder() + "/elsewhere",
                                      .port = port,
                                      .seed = 2,
                                      .roomPorts = roomPorts,
                                      .heldDate = Time::UtcNow()});
    server->Clock().Hold();
    EnterShop();
    Frames(100);
    EXPECT_EQ(Gems(), before);
    EXPECT_THAT(Orders(), SizeIs(1));

    server.reset();
    StartServer();
    EnterShop();
    EXPECT_TRUE(RunUntil([&] { return Gems() == before + 80 && Orders().empty(); }));
    EXPECT_EQ(Money(), 2.01);
}

TEST_F(Store, WhatIsPaidForComesByItselfToWhoIsAtHomeOnceTheServerIsBack) {
    EnterShop();
    Settings::Set("pocket-money", R"({"money": 1000})");
    for (const bool isPatient : {true, false}) {
        const int before = Gems();
        Open("SHOP");
        StopServer();
        Buy("gems1");
        Tap(Shown("PaySheet/Pay"));
        if (isPatient) {
            ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; }, 60));
            Tap(Shown("TextPopup/Ok"));
        } else {
            Display::Press(Key::Escape);
            Open("MULTIPLAYER");
            Frames(1000);
            EXPECT_EQ(OpenPopupName(), "");
        }
        StartServer();
        Frames(500);
        EXPECT_EQ(Gems() == before, isPatient);
        Open("MULTIPLAYER");
        EXPECT_TRUE(RunUntil([&] { return Gems() == before + 80 && Orders().empty(); }));
        Settle();
    }
    TakeErrors();
}

TEST_F(Store, AServerThatWasAwayIsToldAtTheNextStartHowMuchThePlayerSpends) {
    LogIn([](Account& player) { player.PurchasedIaps = {prefix + "gems2"}; });
    Settings::Remove(Purchaser::PurchaserSegmentPrefKey);
    StopServer();
    for (const bool isAway : {true, false}) {
        Services::store = std::make_shared<LocalStore>();
        EnterAgain();
        ASSERT_TRUE(RunUntil([] { return !Backend::Instance()->IsRequesting; }));
        Frames(200);
        if (isAway)
            StartServer();
    }
    EXPECT_EQ(StoredPlayer().hidden.purchaserSegment, int(PurchaserSegment::Segment20));
    TakeErrors();
}

TEST_F(Store, LostRepliesNeitherLoseNorDoubleAPurchase) {
    EnterShop();
    const int before = Gems();
    LossyLine line;
    line.repliesToLose = Backend::maxResends + 2;
    Buy("gems1");
    Tap(Shown("PaySheet/Pay"));
    EXPECT_TRUE(RunUntil([&] { return Orders().empty(); }, 30));
    EXPECT_THAT(TakeErrors(), SizeIs(line.repliesToLose + Backend::maxResends + 2));
    EXPECT_EQ(Gems(), before + 80);
    EXPECT_THAT(User::Me()->PurchasedIaps, ElementsAre(prefix + "gems1"));
}

TEST_F(Store, SellsAGameWithoutAdvertisements) {
    EnterShop();
    PassTime(week);
    PopupManager::Instance()->OpenPopup("NoAdsPopup");
    Settle();
    Tap(Shown("NoAdsPopup/Buy"));
    Frames(2);
    Tap(Shown("PaySheet/Pay"));
    ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "TextPopup"; })) << "a word of thanks";
    EXPECT_TRUE(AdManager::IsEligibleToRemoveAllAds());
    EXPECT_FALSE(Shown("Gems/NoAds"));
}

TEST_F(Store, TheGiftForEarlyFansComesOnce) {
    EnterShop({.hasPreRegistered = true});
    ASSERT_TRUE(RunUntil([] { return Purchaser::IsProductPurchased(prefix + "prereg"); }));
    const int gems = Gems();
    EXPECT_TRUE(Purchaser::IsAnyProductPurchased(true));
    EXPECT_FALSE(Purchaser::IsAnyProductPurchased(false));
    EnterShop({.hasPreRegistered = true});
    Frames(50);
    EXPECT_EQ(Gems(), gems);
}

TEST_F(Store, RoundsPricesUpAndGroupsPlayersByWhatTheySpend) {
    EnterShop();
    EXPECT_THAT(Purchaser::GetLocalPrice(prefix + "gems2", 2), EndsWith(">9.99"));
    EXPECT_THAT(Purchaser::GetLocalPrice(prefix + "bundle_starter", 1.5f), EndsWith(">4.99"));
    EXPECT_EQ(Purchaser::GetLocalPrice(prefix + "nothing", 2), "");

    const struct {
        std::vector<std::string> bought;
        int daysAgo;
        PurchaserSegment segment;
    } cases[] = {
        {{}, 0, PurchaserSegment::Segment5},
        {{"gems1"}, 0, PurchaserSegment::Segment5},
        {{"gems2"}, 0, PurchaserSegment::Segment30},
        {{"gems2"}, 21, PurchaserSegment::Segment20},
        {{"gems2", "gems3"}, 0, PurchaserSegment::Segment50},
        {{"gems4"}, 0, PurchaserSegment::Segment80},
        {{"prereg"}, 0, PurchaserSegment::Segment5},
    };
    for (const auto& [bought, daysAgo, segment] : cases) {
        User& me = *User::Me();
        me.PurchasedIaps.clear();
        for (const std::string& name : bought)
            me.PurchasedIaps.push_back(prefix + name);
        me.LastPurchaseTime = Time::UtcNow().AddSeconds(-daysAgo * 24 * 3600);
        EXPECT_EQ(EnumName(Purchaser::GetPurchaserSegment()), EnumName(segment)) << testing::PrintToString(bought);
    }
}

/// Of a platform that keeps what was bought on other devices.
struct RememberingStore : StoreService {
    RoutineOf<Connection> Connect(std::vector<Offered>) override { co_return Connection::Connected; }
    bool IsConnected() const override { return isConnected; }
    const StoreProduct* Find(const std::string&) const override { return nullptr; }
    void Buy(const std::string&, const std::string&) override {}
    void Confirm(const StoreProduct&) override {}
    void ReportOpenPurchases() override {}
    bool CanRestore() const override { return canRestore; }
    RoutineOf<bool> Restore() override {
        ++restored;
        co_return true;
    }

    bool isConnected = false, canRestore = false;
    int restored = 0;
};

TEST_F(Store, BringsBackEarlierPurchasesOnlyWhereThePlatformKeepsThem) {
    EnterShop();
    const auto store = std::make_shared<RememberingStore>();
    Services::store = store;
    for (const char* problem : {"Not initialized", "Not supported"}) {
        Purchaser::Instance()->RestorePurchases();
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(problem)));
        store->isConnected = true;
    }
    store->canRestore = true;
    Purchaser::Instance()->RestorePurchases();
    EXPECT_EQ(store->restored, 1);
    EXPECT_THAT(log, HasSubstr("RestorePurchases continuing: True"));
}

} // namespace
