#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "support/EconomyRulesTest.h"

#include <set>

namespace {

using namespace testing;

constexpr int hour = 3600, day = 24 * hour;

class ShopRules : public EconomyRulesTest {
protected:
    DailyDealResponse Deals(const std::string& path = "/economy/dailydeal/currentdeals") {
        const WebReply reply = rules->web.Answer(Signed(path));
        EXPECT_EQ(reply.status, 200) << reply.body;
        return Read<DailyDealResponse>(Json::ParseOrThrow(reply.body));
    }

    std::string RefusalOf(const std::string& path) {
        const WebReply reply = rules->web.Answer(Signed("/economy/" + path));
        EXPECT_THAT(reply.status, AllOf(Ge(400), Lt(500))) << path;
        return reply.body;
    }

    DateTime Now() const { return rules->world.clock.Now(); }
    int Coins() const { return me.GetBalance("coins"); }
    int Gems() const { return me.GetBalance("diamonds"); }
    int Copies(const std::string& part) const { return me.GetPart(part) ? me.GetPart(part)->Count : 0; }

    void BuyAllDeals(const DailyDealResponse& deals) {
        Send("/user/refresh");
        for (int i = 0; i < std::ssize(deals.PartNames); ++i) {
            const auto [coins, copies] = std::pair(Coins(), Copies(deals.PartNames[i].PartName));
            Send(fmt::format("/economy/rotatingpart/{}", i));
            EXPECT_EQ(coins - Coins(), deals.PriceOfPart(Data(), i));
            EXPECT_EQ(Coins() == coins, i == 0) << "only the first part is free";
            EXPECT_EQ(Copies(deals.PartNames[i].PartName) - copies, deals.PartNames[i].PartCount);
            EXPECT_THAT(RefusalOf(fmt::format("rotatingpart/{}", i)), HasSubstr("taken"));
        }
        for (const std::string& item : deals.PropIDs) {
            const Rarity rarity = FindBy(rules->world.balance.DriverItems, &SharedCarPart::Name, item)->Rarity;
            if (const int gems = Gems(); std::ranges::count(me.CharacterPieces, item) == 0)
                EXPECT_EQ(gems - Send("/economy/purchase/skin/" + item).GetBalance("diamonds"),
                          deals.PriceOfProp(Data(), item, rarity));
            EXPECT_LT(*deals.PriceOfProp(Data(), item, rarity), *DailyDealResponse().PriceOfProp(Data(), item, rarity));
        }
    }
};

void MakeRich(Account& player) {
    player.Balance("coins") = player.Balance("diamonds") = 1'000'000;
}

} // namespace

TEST_F(ShopRules, EachMidnightBringsNewDealsAndWhatIsShownIsCharged) {
    NewPlayer(MakeRich);
    Wait((DateTime::FromCalendar({2027, 12, 1, 23, 59, 50}) - Now()).TotalSeconds());
    std::set<std::string> offers;
    DailyDealResponse before = Deals();
    for (int today = 0; today < 60; ++today) {
        SCOPED_TRACE(Now().Iso());
        EXPECT_EQ(Write(Deals()).Text(), Write(before).Text());
        // Until the game asks for new ones, the old deals are sold as it shows them.
        Wait(20);
        BuyAllDeals(before);

        const DailyDealResponse deals = Deals();
        EXPECT_EQ(deals.EndTime, Now().Date().AddSeconds(day));
        const int count = DailyDealResponse::IsSunday(Now()) ? 6 : 3;
        EXPECT_TRUE(std::ssize(deals.PartNames) == count && std::ssize(deals.PropIDs) == count);
        EXPECT_NE(Write(deals.PartNames).Text(), Write(before.PartNames).Text());
        EXPECT_EQ(deals.PartStatus, 0);
        ASSERT_EQ(deals.CurrentOffers.size(), 1);
        offers.insert(deals.CurrentOffers[0].OfferId);
        EXPECT_GT(deals.KartOfferEndTime, Now());
        before = deals;
        Wait(day - 20);
    }
    // From 2 December to 30 January in periods of two days, which begin anew with the year.
    EXPECT_EQ(offers.size(), 31);
}

TEST_F(ShopRules, AClockThatWasAheadHoldsUpNoDeals) {
    NewPlayer();
    for (const int days : {0, 30, -30}) {
        Wait(days * day);
        EXPECT_EQ(Deals().EndTime, Now().Date().AddSeconds(day));
    }
}

TEST_F(ShopRules, DealsAreRenewedOnceADayAndCanThenBeBought) {
    NewPlayer(MakeRich);
    BuyAllDeals(Deals());
    const DailyDealResponse parts = Deals("/economy/dailydeal/currentdeals/reset/parts");
    EXPECT_EQ(parts.PartStatus, 0);
    EXPECT_EQ(parts.ResetStatus, DailyDealResponse::partsWereReset);
    BuyAllDeals(parts);
    EXPECT_EQ(Deals("/economy/dailydeal/currentdeals/reset/props").ResetStatus, 3);
    for (const char* kind : {"props", "parts", "all"})
        RefusalOf(fmt::format("dailydeal/currentdeals/reset/{}", kind));
    Wait(day);
    // It asked for yesterday's deals, and has the new day's reset left.
    EXPECT_EQ(Deals("/economy/dailydeal/currentdeals/reset/parts").ResetStatus, 0);
}

TEST_F(ShopRules, WhatCostsCoinsOrGemsGivesWhatItPromises) {
    int count = 0;
    for (const SharedPurchasableItem& item : Data().PurchasableItems) {
        if (item.prices.at(0).amount == 0 || !FindBy(Data().ShopItems, &SharedShopItem::ItemID, item.Name))
            continue;
        SCOPED_TRACE(item.Name);
        const SharedPurchasableItemPrice& price = item.prices[0];
        NewPlayer([&](Account& player) { player.Balance(price.currency) = price.amount - 1; });
        EXPECT_THAT(RefusalOf("purchase/" + item.Name + "/KART_KART"), HasSubstr("Not enough"));
        NewPlayer([&](Account& player) { player.Balance(price.currency) = price.amount; });
        const int coins = Coins();
        Send("/economy/purchase/" + item.Name + "/KART_KART");
        EXPECT_THAT(me.Rewards, Not(IsEmpty()));
        if (item.rewards[0].type == "CURRENCY")
            EXPECT_EQ(Coins() - coins, item.rewards[0].min);
        ++count;
    }
    EXPECT_GT(count, 0);
}

TEST_F(ShopRules, EveryStoreProductHoldsWhatItsChestNames) {
    NewPlayer();
    for (const SharedPurchasableItem& item : Data().PurchasableItems) {
        if (item.prices.at(0).currency != "iap" || item.rewards.empty())
            continue;
        SCOPED_TRACE(item.Name);
        rules->world.Transact([&](Transaction& transaction) {
            Account& player = transaction.Player(me.Id);
            Loot::Grant(transaction, player, item, "store");
            EXPECT_THAT(player.Rewards, Not(IsEmpty()));
            if (const SharedChestType* chest =
                    FindBy(Data().ChestTypes, &SharedChestType::Name, item.rewards[0].typeInfo))
                EXPECT_EQ(player.Rewards.size(), chest->Drops.size()) << "nothing in it is left to chance";
        });
    }
}

TEST_F(ShopRules, PartsOnOfferForAKartAreItsOwnWhileItHasAny) {
    NewPlayer();
    const auto partFor = [&](Rarity rarity) {
        std::string name;
        rules->world.Transact([&](Transaction& transaction) {
            Account& player = transaction.Player(me.Id);
            Loot::Grant(
                transaction, player,
                {.max = 1, .min = 1, .type = "PART", .typeInfo = std::string(EnumName(rarity)), .carName = "KART_KART"},
                "");
            name = player.Rewards.back().TypeInfo;
        });
        return name;
    };
    const std::vector<SharedCarPart>& own = Data().Cars[0].Parts;
    for (const Rarity rarity : {Rarity::COMMON, Rarity::RARE, Rarity::EPIC, Rarity::LEGENDARY}) {
        const bool hasOwn = std::ranges::count(own, rarity, &SharedCarPart::Rarity) > 0;
        for (int i = 0; i < 10; ++i)
            EXPECT_EQ(FindBy(own, &SharedCarPart::Name, partFor(rarity)) != nullptr, hasOwn);
    }
}

TEST_F(ShopRules, VideosOpenWhatATokenPaysFor) {
    NewPlayer([](Account& player) { GiveChest(player, "raceChestHuge", ChestState::OPENING, 4 * hour); });
    for (int left = 2; left >= 0; --left)
        EXPECT_EQ(Send("/economy/chest/video/shopVideoChest/KART_KART").GetBalance("shopVideoChestToken"), left);
    EXPECT_THAT(me.Rewards, Not(IsEmpty()));
    EXPECT_EQ(Send("/economy/chest/video/extraChest/KART_KART").GetBalance("extraChestToken"), 2);
    Send("/user/quest/claim/sponsor/KART_KART");
    EXPECT_THAT(me.Rewards, Not(IsEmpty()));

    EXPECT_EQ(Send("/economy/chest/halve/video/1").Chests.at(0).SecondsLeft, 2 * hour);
    Wait(2 * hour - 1799);
    EXPECT_THAT(Send("/economy/chest/halve/video/1").Chests, IsEmpty());
    EXPECT_THAT(me.Rewards, Not(IsEmpty()));

    Change([](Account& player) {
        for (int i = 0; i < 3; ++i)
            GiveChest(player, "raceChestSmall");
    });
    EXPECT_TRUE(Send("/economy/chest/interstitial/KART_KART").Chests.at(3).CanOpen);
    const int coins = Coins();
    Send("/economy/chest/interstitial/KART_KART");
    EXPECT_THAT(me.Chests, SizeIs(4));
    EXPECT_GT(Coins(), coins);
}

TEST_F(ShopRules, APassTierIsSkippedUpToTheLast) {
    NewPlayer(MakeRich);
    const std::vector<SharedZestPassReward> tiers = Data().ZestPassData.Passes.at(0).Rewards;
    Change([&](Account& player) { player.Balance("zestPassToken") = tiers[tiers.size() - 3].TokensRequired + 1; });
    EXPECT_THAT(RefusalOf("purchase/zestpass/2/skip"), HasSubstr("ended"));
    for (const size_t left : {2, 1})
        EXPECT_EQ(Send("/economy/purchase/zestpass/1/skip").GetBalance("zestPassToken"),
                  tiers[tiers.size() - left].TokensRequired);
    EXPECT_THAT(RefusalOf("purchase/zestpass/1/skip"), HasSubstr("last tier"));
}

TEST_F(ShopRules, WhatIsNotForSaleOrNotPaidIsRefusedAndChangesNothing) {
    NewPlayer([](Account& player) {
        MakeRich(player);
        for (const char* token :
             {"sponsorChestToken", "chestHalveToken", "rewardedInterstitialToken", "shopVideoChestToken"})
            player.Balance(token) = 0;
        GiveChest(player, "raceChestHuge", ChestState::OPENING, hour);
    });
    Deals();
    const std::pair<std::string, std::string> cases[] = {
        {"purchase/com.orvalis.vantor_gems1/KART_KART", "not for sale"},
        {"purchase/com.orvalis.vantor_bundle_kart_0/KART_KART", "not for sale"},
        {"purchase/shopVideoChest/KART_KART", "not for sale"},
        {"purchase/dailypurchasable/KART_KART", "not for sale"},
        {"purchase/zestpassTierSkip/KART_KART", "not for sale"},
        {"purchase/nothing/KART_KART", "not for sale"},
        {"rotatingpart/-1", "no such deal"},
        {"rotatingpart/3", "no such deal"},
        {"chest/video/sponsorChest/KART_KART", "No video"},
        {"chest/video/shopChestHuge/KART_KART", "No video"},
        {"chest/video/shopVideoChest/KART_KART", "Not enough"},
        {"chest/halve/video/1", "Not enough"},
        {"chest/interstitial/KART_KART", "Not enough"},
    };
    const Json before = Stored().Record();
    for (const auto& [path, reason] : cases) {
        EXPECT_THAT(RefusalOf(path), HasSubstr(reason)) << path;
        EXPECT_TRUE(Stored().Record() == before) << path;
    }
}
