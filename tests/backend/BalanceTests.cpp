/*
 * Checks the balance documents against the code, texts and assets that rely on them, so that a
 * wrong name in the data fails here and not in a running game. Records are looked up by name
 * through FindBy and Shared, and the fixture's two helpers check chests and currencies for several
 * tests. The checks inside loops mostly go on after a failure, so one run can list several wrong
 * names. Two tests also change state: one sets the clock, the other the kart on offer.
 */
#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "support/GameTest.h"

namespace {

using testing::AllOf, testing::Contains, testing::ContainsRegex, testing::Gt, testing::IsSupersetOf, testing::Lt,
    testing::UnorderedElementsAre;

class Balance : public GameTest {
protected:
    static void ExpectChest(const std::string& name) { EXPECT_TRUE(Shared::GetChestDef(name)) << name; }

    // A currency has to be known twice, in the shared list and among the user's balance
    // definitions; one without the other fails.
    void ExpectCurrency(const std::string& name) const {
        EXPECT_TRUE(FindBy(data.Currencies, &SharedCurrency::Name, name) && User::Me()->GetBalanceDef(name)) << name;
    }

    const SharedData& data = Shared::sharedData();
};

template<class Record>
void ExpectEveryMemberKnown(const std::string& file) {
    Reading strictly(file);
    Record record;
    Codec<Record>::Read(record, Content::ReadJson(file), strictly);
    // The record is written, read back and written again. A member that is written but not read
    // back properly makes the two texts differ.
    EXPECT_EQ(Write(Read<Record>(Write(record))).Text(), Write(record).Text());
}

} // namespace

TEST_F(Balance, BothDocumentsAreWholeAndHoldNothingUnknown) {
    ExpectEveryMemberKnown<SharedData>("Backend/DefaultShared.json");
    ExpectEveryMemberKnown<User>("Backend/DefaultUser.json");
    // The reading above is about members that the code doesn't know. Comparing sizes covers the
    // reverse, a top-level member that is written but that the file lacks.
    EXPECT_EQ(Content::ReadJson("Backend/DefaultShared.json").Size(), Write(data).Size());
}

TEST_F(Balance, HoldsTheIdsThatTheGameAsksFor) {
    // This matcher wants exactly these eight, so a new kart has to be added here. The lists below
    // only have to be contained and may grow in the data.
    EXPECT_THAT(Shared::GetCarList(), UnorderedElementsAre("KART_KART", "KART_HOTROD", "KART_ROCKET", "KART_DIRT",
                                                           "KART_BUGGY", "KART_QUAD", "KART_FORMULA", "KART_SPORT"));
    for (const char* name : {"coins", "diamonds", "powerpoints", "chestTokens", "chestHalveToken", "zestPassToken",
                             "zestPassFreeToken", "sponsorChestToken", "shopVideoChestToken", "questRerollToken",
                             "questTimerSkipToken", "kartOfferToken", "leagueEventToken", "rewardedInterstitialToken"})
        ExpectCurrency(name);
    for (const char* name : {"zestPassBonus", "eventExtraCoins", "ftueLeagueChest1", "ftueLeagueChest4", "leagueChest0",
                             "shopVideoChest", "rewardedInterstitialRewardChest", "discordJoin"})
        ExpectChest(name);

    const std::vector<std::string> items = NamesOf(data.PurchasableItems);
    EXPECT_THAT(items, IsSupersetOf({"blueprint", "zestpassTierSkip", "dailypurchasable", "coins1"}));
    // These are the names without the store prefix, which is put in front for the comparison.
    for (const std::string product :
         {"noads", "zestpass", "zestpass10", "zestpass_discount", "zestpass10_discount", "bundle_kart_0",
          "bundle_kart_5", "bundle_starter", "bundle_starter_1", "bundle_league2", "gems1", "prereg"})
        EXPECT_THAT(items, Contains("com.orvalis.vantor_" + product));
    EXPECT_THAT(items, Contains(data.PurchaserSegmentation.ProductInRelationToMultipliers));
    EXPECT_TRUE(FindBy(data.ShopItems, &SharedShopItem::ItemID, "dailyshopitem"));
    EXPECT_TRUE(FindBy(data.Levels, &SharedLevel::LevelName, "City_Speedway"));
    EXPECT_TRUE(FindBy(data.Settings.ABSettings, &ABSetting::SegmentName, "Normal"));

    // The drops are searched as text, and each name is sought with its quotes. Otherwise ROCKETX3
    // or BIG_ROCKET would pass for a missing ROCKET.
    const std::string drops = Write(data.Weapons.itemDrops).Text();
    for (const std::string weapon : {"ROCKET", "ROCKETX3", "BOMB", "TNT", "MINE", "MINEX3", "HORN", "EMP", "OVERCHARGE",
                                     "COIN", "BIG_ROCKET", "BOOST", "BOOSTX3", "EXP_BOOST"})
        EXPECT_TRUE(drops.contains('"' + weapon + '"')) << weapon;
}

TEST_F(Balance, NamesOnlyChestsAndCurrenciesThatExist) {
    ExpectCurrency(data.CarSettings.SkipCurrency);
    for (const SharedChestType& chest : data.ChestTypes) {
        // The currency for videos is optional: an empty name is passed over, a filled one must
        // exist.
        if (!chest.VideoCurrency.empty())
            ExpectCurrency(chest.VideoCurrency);
        if (const SharedChestDrop* drop = chest.TryFindDropOfType("currency"))
            ExpectCurrency(drop->typeInfo);
    }
    for (const SharedPurchasableItem& item : data.PurchasableItems)
        for (const SharedPurchasableItemReward& reward : item.rewards)
            if (reward.type == "CHEST")
                ExpectChest(reward.typeInfo);
    // A step with the timetrial sprite is exempt, so its ItemID needn't name a chest.
    for (const SharedLeagueReward& step : data.LeagueRewards)
        if (step.Sprite != "timetrial")
            ExpectChest(step.ItemID);
    // Only the first pass is checked. With no pass at all, at(0) throws and the test fails.
    for (const SharedZestPassReward& tier : data.ZestPassData.Passes.at(0).Rewards) {
        ExpectChest(tier.FreeRewardChest);
        ExpectChest(tier.PremiumRewardChest);
    }
    for (const std::string& name : {data.Quests.Reward.typeInfo, data.Quests.SponsorQuestReward.typeInfo,
                                    data.Settings.VideoRewardChest, data.Clans.DailyReward, data.Clans.WeeklyReward})
        ExpectChest(name);
    // Equal neighbours pass; only a value lower than the one before it fails.
    EXPECT_TRUE(std::ranges::is_sorted(data.Leagues, {}, &SharedLeague::StartRank));
    EXPECT_TRUE(std::ranges::is_sorted(data.LeagueRewards, {}, &SharedLeagueReward::TrophyCount));
}

// The server's tests buy what costs coins or gems.
TEST_F(Balance, WhatHasATileCanBeSeenAndBought) {
    const Json storePrices = Content::ReadJson("Backend/StorePrices.json");
    // The section is kept as text, so an offer counts wherever in it the item is named.
    const std::string liveOffers = Content::ReadJson("Backend/ServerBalance.json")["LiveOffers"].Text();
    for (const SharedShopItem& tile : data.ShopItems) {
        // These two tiles are left out before the lookup, so they need neither a price nor a text
        // nor a picture here.
        if (tile.ItemID == "dailyshopitem" || tile.ItemID == data.Settings.PreRegRewardId)
            continue;
        SCOPED_TRACE(tile.ItemID);
        const SharedPurchasableItem* item = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, tile.ItemID);
        // The item is dereferenced below, and its only price is read as prices[0], so a tile that
        // fails here ends the test.
        ASSERT_TRUE(item && item->prices.size() == 1 && !item->rewards.empty());
        EXPECT_NE(Texts::Of(tile.Header), "") << "no text " << tile.Header;
        const std::string picture = "Ui/Shop/" + tile.Sprite + ".png";
        // A sprite is either the name of a chest or a picture in the shop's folder.
        EXPECT_TRUE(Shared::GetChestDef(tile.Sprite) || Content::Exists(picture)) << "no picture " << picture;
        // A special tile needs something that offers it: a live offer, or a name that marks it as
        // a starter, league or kart bundle.
        if (tile.Category == "special" && !liveOffers.contains(tile.ItemID))
            EXPECT_THAT(tile.ItemID, ContainsRegex("bundle_(starter|league|kart_)")) << "no offer sells it";
        const SharedPurchasableItemPrice& price = item->prices[0];
        if (price.currency == "iap") {
            // What is bought for real money has its price in the file of store prices, so the
            // amount here must stay 0.
            EXPECT_EQ(price.amount, 0);
            EXPECT_GT(storePrices.Get<double>(tile.ItemID), 0);
        } else if (price.currency == "video") {
            // For a video the item's id is also the name of a chest, and that chest says which
            // currency pays.
            ExpectCurrency(Shared::GetChestDef(tile.ItemID)->VideoCurrency);
        } else {
            EXPECT_GT(price.amount, 0);
            ExpectCurrency(price.currency);
        }
    }
    // Segment0, Segment5 and Segment45 match, while Segment12 and Segment90 don't.
    for (const SharedPurchaserSegmentationRule& rule : data.PurchaserSegmentation.SegmentationRules)
        EXPECT_THAT(rule.Segment, ContainsRegex("Segment[1-8]?[05]"));
}

TEST_F(Balance, EventsNameOnlyWhatExists) {
    // With an empty list the loops below would pass without checking anything.
    ASSERT_FALSE(data.PartySettings.Parties.empty() || data.SpecialEvents.Events.empty());
    for (const Party& party : data.PartySettings.Parties) {
        SCOPED_TRACE(party.Id);
        const PartyMatchmakingSettings& rules = party.MatchmakingSettings;
        // An empty PartyKart is allowed; a filled one must name a kart that exists.
        EXPECT_TRUE(rules.PartyKart.empty() || Shared::GetCarDef(rules.PartyKart));
        for (const std::string& track : rules.Tracks)
            EXPECT_TRUE(FindBy(data.Levels, &SharedLevel::LevelName, track));
        for (const PartyChallenge& challenge : party.Challenges) {
            EXPECT_TRUE(data.Quests.GetSharedQuestDef(challenge.Quest));
            ExpectChest(challenge.Reward);
        }
    }
    for (const SharedSpecialEvent& event : data.SpecialEvents.Events) {
        // The clock is set one second past the start of the event, so the check doesn't depend on
        // the day it runs. A date that can't be parsed makes value() throw.
        Time::SetUtcNow(DateTime::Parse(event.StartDate).value().AddSeconds(1));
        EXPECT_TRUE(event.IsActive()) << event.Id;
        ExpectChest(event.LoginChest);
        for (const std::string& quest : event.QuestDefs)
            EXPECT_TRUE(data.Quests.GetSharedQuestDef(quest)) << quest;
    }
}

TEST_F(Balance, EveryKartCanBeEarnedLevelledAndOffered) {
    for (const SharedCar& kart : data.Cars) {
        SCOPED_TRACE(kart.Name);
        // Only a kart with blueprints and without a scratch count has an unlock reward. For the
        // others the call has to throw, not return something empty.
        if (kart.BlueprintCount > 0 && kart.ScratchCount <= 0)
            EXPECT_NO_THROW(Shared::GetKartUnlockReward(kart.Name));
        else
            EXPECT_THROW(Shared::GetKartUnlockReward(kart.Name), std::runtime_error);

        // This is a copy, so raising its level in the loop leaves the user's own kart alone.
        BackendCar car = *User::Me()->GetBackendCar(kart.Name);
        EXPECT_EQ(car.Level, 1);
        // Every level up to the highest must leave coins above the amount before it, starting from
        // 0, and below the value that stands for unaffordable. A level without a cost would fail
        // the first of these.
        for (int coins = 0, points = 0; !car.IsMaxLevel(); ++car.Level) {
            const int coinsBefore = coins;
            car.CanLevelUp(coins, points);
            EXPECT_THAT(coins, AllOf(Gt(coinsBefore), Lt(BackendCar::unaffordable)));
            EXPECT_THAT(car.GetLevelProgressText(), ContainsRegex("[0-9]"));
        }

        // The offered kart must be set before the chests are asked for, because the part in them
        // has to belong to that kart.
        KartSegmentOfferController::SetCurrentOfferKartID(kart.Name);
        for (const char segment : std::string("0123457")) {
            const SharedChestType* chest = Shared::GetDynamicChestDef(std::string("KARTOFFER") + segment);
            // A missing chest is compared as an empty name, so it fails the check and isn't
            // dereferenced.
            EXPECT_EQ(chest ? chest->TryFindDropOfType("PART")->carName : "", kart.Name);
        }
    }
    // The offer still stands at the last kart of the loop, so the order of data.Cars has a say in
    // this name.
    EXPECT_EQ(Shared::GetDynamicChestDef("KARTOFFER3")->Name, "kartpartoffer30_rocket");
    // A segment that isn't known gives null.
    EXPECT_FALSE(Shared::GetDynamicChestDef("KARTOFFERx"));
}

// After a change of karts or parts, tools/balance/make.py has to run.
TEST_F(Balance, AgreesWithTheDefinitions) {
    const std::vector<Ref<PartDef>> parts = Assets::LoadAll<PartDef>("Parts");
    // Equal counts together with the lookup by name below also reveal an entry in the data that
    // has no definition, as long as no name occurs twice.
    EXPECT_EQ(parts.size(), data.Parts.size());
    for (const Ref<PartDef>& part : parts) {
        const SharedCarPart* entry = FindBy(data.Parts, &SharedCarPart::Name, part->Name());
        EXPECT_TRUE(entry && entry->Rarity == part->Rarity) << part->Name();
        EXPECT_TRUE(Shared::GetPartUpgradeCost(part->Name(), 0));
    }
    // This goes one way only: each defined kart needs an entry in the data. The cosmetics below
    // are checked in the same direction.
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts)
        EXPECT_TRUE(Shared::GetCarDef(kart->kartID)) << kart->kartID;
    for (const Ref<KartCustomizationDef>& cosmetic : KartManager::Instance()->GetAllCustomizationDefs())
        EXPECT_THAT(NamesOf(Shared::GetAllSharedCarSkins()), Contains(cosmetic->skinID));
}
