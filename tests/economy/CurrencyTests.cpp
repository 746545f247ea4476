/*
 * Drives the currency counters of the menu through gains, prices and interruptions, and checks
 * what they show against the balance. A gain runs in a set order: the old count is cached, the
 * balance changes, the cards register with their counter, and ExecuteAnimations lets the icons
 * fly. The later tests leave the counters and turn to the offers that CheckBalance opens when a
 * balance falls short, and to the texts and pictures of chests, bonuses and rewards. Most amounts
 * build on the 100 coins and 100 gems that SetUp gives.
 */
#include "economy/chests/ChestManager.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/interface/Image.h"
#include "presentation/characters/CharacterBuilder.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class Currencies : public MenuTest {
protected:
    void SetUp() override {
        EnterMenu([](Account& player) { player.Balance(Currency::coins) = player.Balance(Currency::gems) = 100; });
    }

    static CurrencyAnimationController& Counters() { return *CurrencyAnimationController::Instance(); }

    /// As a chest does, up to where its cards lie on the screen.
    void Grant(const std::string& currency, int amount, int cards, int gemPrice = 0) {
        // Has to come before the balance changes, since the counter starts from this count while
        // the icons are still on their way.
        Counters().CacheCurrencyCount();
        ChangePlayer([&](Account& player) {
            player.Balance(currency) += amount;
            player.Balance(Currency::gems) -= gemPrice;
        });
        Refresh();
        // The price is handed over apart from the gain, so that the counter can drop by it at
        // once. With the default of 0 nothing is taken off.
        Counters().SetNewCurrencies({{Currency::gems, gemPrice}});
        // One registration stands for one card, with the menu controller passed in the card's
        // place. With 0 cards the balance has changed but nothing is registered to fly.
        for (int i = 0; i < cards; ++i)
            Counters().CounterOf(currency)->AddToChestItemHelperList(MenuStateController::Instance());
        Frames(2);
    }

    // Looks under the coin counter alone, so icons of gems are not counted here.
    static int IconsFlying() {
        const std::vector<Ref<SceneObject>> all = Shown("Coins/Flying")->Children();
        return int(std::ranges::count(all, "FlyingIcon", &SceneObject::name));
    }

    // The name is looked up after the twenty frames, so a popup that was opened just before the
    // call has time to appear.
    static void TapInPopup(std::string_view name) {
        Frames(20);
        Tap(Shown(name));
    }
};

// A small gain sends one icon for each coin, a larger one 12 for each card: 5 coins give 5 icons,
// 600 coins from one card give 12, and 240 from two cards give 24. The counter has to rise with
// each icon that lands, and not at the start or the end of the flight.
TEST_F(Currencies, ACounterWaitsForItsIconsAndCountsWithThem) {
    struct Case {
        int gain, cards, icons;
    };
    // Carried from case to case, as the player stays the same: 100, then 105, 705 and 945.
    int balance = 100;
    for (const Case each : {Case{5, 1, 5}, Case{600, 1, 12}, Case{240, 2, 24}}) {
        Grant(Currency::coins, each.gain, each.cards);
        Counters().ExecuteAnimations();
        EXPECT_EQ(IconsFlying(), each.icons);
        EXPECT_TRUE(RunUntil([&] {
            const int arrived = each.icons - IconsFlying();
            // Checked on every pass of the wait, not just at the end. In the second case each icon
            // is worth 600 / 12 = 50, so the text reads 155 after the first one and 705 after the
            // last. The gains divide evenly by their icons, so the integer division drops nothing.
            EXPECT_EQ(TextOf("Coins/Amount"), std::to_string(balance + each.gain * arrived / each.icons));
            return arrived == each.icons;
        }));
        balance += each.gain;
        EXPECT_FALSE(Counters().CoinCurrencyHelper()->IsAnimating());
    }
}

// The balance goes to 100 + 4 - 30 = 74 in one step, but the counter has to show the two parts one
// after the other: 70 before any icon flies, then 74.
TEST_F(Currencies, APriceLeavesAtOnceAndTheGemsWonFollow) {
    Grant(Currency::gems, 4, 1, 30);
    EXPECT_EQ(TextOf("Gems/Amount"), "70");
    Counters().ExecuteAnimations();
    EXPECT_TRUE(RunUntil([] { return TextOf("Gems/Amount") == "74"; }));

    // Without cards there are no icons to wait for, so the counter animation by itself has to
    // bring the text from 74 to 80 within two frames.
    Grant(Currency::gems, 6, 0);
    Counters().GemCurrencyHelper()->ExecuteCounterAnimation();
    Frames(2);
    EXPECT_EQ(TextOf("Gems/Amount"), "80");
    EXPECT_FALSE(Counters().GemCurrencyHelper()->IsAnimating());
}

TEST_F(Currencies, ACounterThatShowsTheNewBalanceAlreadyIsNotSetBackByItsIcons) {
    const Ref<SceneObject> counter = Shown("Coins");
    // While it is hidden the balance rises to 160, and the counter takes up that amount when it is
    // shown again. The icons that fly afterwards must not start it from 100.
    counter->SetActive(false);
    Grant(Currency::coins, 60, 1);
    counter->SetActive(true);
    Counters().ExecuteAnimations();
    // Also stops as soon as the text leaves 160, so the check below catches a wrong amount in the
    // middle of the flight and not just one that remains at its end.
    EXPECT_TRUE(RunUntil([] { return IconsFlying() == 0 || TextOf("Coins/Amount") != "160"; }));
    EXPECT_EQ(TextOf("Coins/Amount"), "160");
}

// However a grant is cut short or overlaps with another, the counter has to come to rest on the
// real balance. The cases run on one player and add up to 110, 130, 160 and 170 coins, so an
// amount that one case leaves behind would show in the next.
TEST_F(Currencies, NoCounterStaysBehind) {
    const std::pair<const char*, Function<void()>> cases[] = {{"no cards", [&] { Grant(Currency::coins, 10, 0); }},
                                                              {"a grant whose cards were never taken",
                                                               [&] {
                                                                   Grant(Currency::coins, 10, 1);
                                                                   // Caches the count anew while the card of the first
                                                                   // grant is still registered.
                                                                   Grant(Currency::coins, 10, 1);
                                                               }},
                                                              {"a grant during a flight",
                                                               [&] {
                                                                   Grant(Currency::coins, 20, 1);
                                                                   Counters().ExecuteAnimations();
                                                                   // Comes while icons of the first 20 coins are in the
                                                                   // air, so the cached count and the flight overlap.
                                                                   Grant(Currency::coins, 10, 1);
                                                               }},
                                                              {"hidden during a flight", [&] {
                                                                   Grant(Currency::coins, 10, 1);
                                                                   Counters().ExecuteAnimations();
                                                                   const Ref<SceneObject> counter = Shown("Coins");
                                                                   // Hiding the counter has to end the flight at once.
                                                                   // No frame passes before the icons are counted.
                                                                   counter->SetActive(false);
                                                                   counter->SetActive(true);
                                                                   EXPECT_EQ(IconsFlying(), 0);
                                                               }}};
    for (const auto& [name, arrange] : cases) {
        arrange();
        Counters().ExecuteAnimations();
        EXPECT_TRUE(RunUntil([] { return !Counters().CoinCurrencyHelper()->IsAnimating(); })) << name;
        Frames();
        // Compared with the balance the game holds and not with fixed numbers, so cases can be
        // added or reordered freely.
        EXPECT_EQ(TextOf("Coins/Amount"), std::to_string(User::Me()->GetBalance(Currency::coins))) << name;
    }
}

// CheckBalance tells whether the balance suffices, and its third argument allows it to open an
// offer for what is missing. Having exactly the amount is enough: 100 of 100 passes, 101 does not.
// Power points open no offer even when it is allowed, which is why no popup is open after the
// first three calls.
TEST_F(Currencies, MissingCoinsAreSoldForGemsAndMissingGemsForPocketMoney) {
    CurrencyManager& manager = *CurrencyManager::Instance();
    EXPECT_TRUE(manager.CheckBalance(Currency::coins, 100, true));
    EXPECT_FALSE(manager.CheckBalance(Currency::coins, 101, false));
    EXPECT_FALSE(manager.CheckBalance(Currency::powerPoints, 9999, true));
    EXPECT_EQ(OpenPopupName(), "");

    std::vector<int> coinsOnReturn;
    // Notes the balance at each call. The expected 100 and 150 show that the callback runs twice,
    // once before the bought coins are there and once after.
    const auto wayBack = [&](bool) { coinsOnReturn.push_back(User::Me()->GetBalance(Currency::coins)); };
    EXPECT_FALSE(manager.CheckBalance(Currency::coins, 130, true, wayBack));
    // 130 asked for less 100 held leaves 30 missing. The pack holds 50, so the purchase ends at
    // 150 coins and not at 130.
    EXPECT_THAT(TextOf("Words"), HasSubstr("30 <"));
    EXPECT_THAT(TextOf("Pack/Amount"), StartsWith("50 <"));
    TapInPopup("Buy");
    ASSERT_TRUE(RunUntil([] { return OpenPopupName().empty(); }));
    EXPECT_THAT(coinsOnReturn, ElementsAre(100, 150));
    // The price is asked of the manager, so the test holds whatever 50 coins cost.
    EXPECT_EQ(StoredPlayer().Balance(Currency::gems), 100 - manager.GetCoinsGemPrice(50));

    // The caller finds the coins still missing when the offer closes, and so opens it again.
    const auto asksAgain = [&](bool) { manager.CheckBalance(Currency::coins, 1'000'000, true); };
    manager.CheckBalance(Currency::coins, 1'000'000, true, asksAgain);
    TapInPopup("Buy");
    // What must be open now is the offer that the callback has asked for again, not the sources of
    // gems, and the coins have to stand at 150 as before.
    EXPECT_FALSE(Shown("GemSources"));
    EXPECT_TRUE(Shown("Buy"));
    EXPECT_EQ(StoredPlayer().Balance(Currency::coins), 150);
}

TEST_F(Currencies, WhatIsMissingIsPicturedAsThePackThatHoldsIt) {
    struct Case {
        std::string currency;
        int missing;
        const char* picture;
    };
    // The first two rows lie on either side of a limit: 600 missing coins still get the first
    // picture, 601 the second.
    const Case cases[] = {{Currency::coins, 600, "coins1"},
                          {Currency::coins, 601, "coins2"},
                          {Currency::coins, 900'000, "coins3"},
                          {Currency::gems, 81, "gems2"}};
    for (const auto& [currency, missing, picture] : cases) {
        // The player holds 100 of both currencies, so asking for 100 more than the missing amount
        // leaves exactly that amount missing.
        CurrencyManager::Instance()->CheckBalance(currency, 100 + missing, true);
        EXPECT_EQ(Shown("Pack/Picture")->Get<Image>()->GetSprite(), ShopController::GetRewardSprite(picture))
            << missing;
    }
}

// Both reads have to give 0, but the second one must not log the same error again.
TEST_F(Currencies, AMissingBalanceIsLoggedOnce) {
    EXPECT_EQ(User::Me()->GetBalance("shells") + User::Me()->GetBalance("shells"), 0);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(Currencies, EveryChestHasItsLookAndNoTooltipIsHalfFilled) {
    const ChestManager& chests = *ChestManager::Instance();
    for (const SharedChestType& chest : Shared::sharedData().ChestTypes) {
        EXPECT_TRUE(chests.GetChestSprite(chest.Name)) << chest.Name;
        // A brace left in the text would be a placeholder that was never filled in.
        EXPECT_THAT(chests.GetInfoText(chest.Name), testing::Not(HasSubstr("{"))) << chest.Name;
    }
    EXPECT_THAT(chests.GetInfoText("roadChest150"), StartsWith("Coins: 300. "));
    EXPECT_EQ(chests.GetChestVisuals("unknown")->ID, "empty");

    // What is returned for an unknown name has to be an object of its own. If it were the first
    // entry of the list, writing to it would change the text of a real chest item.
    chests.GetChestItemVisualDef("unknown")->description = "written";
    EXPECT_EQ(chests.chestItemVisuals.front()->description, "");
}

TEST_F(Currencies, BonusLinesHaveDashesOnlyWhenThereAreSeveral) {
    EXPECT_EQ(ShopController::FormatProductBonusContent({.bonusContent = {"SEASON_NAME"}, .bonusContentParam = {"3"}}),
              "Season 3\n");
    // The empty entry yields no line, yet it counts towards there being several, so the one line
    // left has a dash. The missing parameter is filled in as nothing, which leaves the space after
    // the word.
    EXPECT_EQ(ShopController::FormatProductBonusContent({.bonusContent = {"", "SEASON_NAME"}}), "- Season \n");
}

TEST_F(Currencies, ARewardIsWrittenAndPicturedAsWhatItIs) {
    // Equal bounds are written as one number instead of a range.
    EXPECT_EQ(CurrencyManager::GetRewardValueString({.min = 5, .max = 5}), "5");
    EXPECT_EQ(CurrencyManager::GetRewardValueString({.min = 100, .max = 250}), "100-250");
    // An accessory is pictured by its own menu icon, while a name that belongs to nothing gives an
    // empty reference.
    EXPECT_EQ(ShopController::GetRewardSprite("HatCap"),
              CharacterBuilder::Instance()->GetAccessory("HatCap")->menuIcon);
    EXPECT_FALSE(ShopController::GetRewardSprite("Nothing"));
    EXPECT_EQ(Counters().PowerpointCurrencyHelper(), Counters().CounterOf(Currency::powerPoints));
}

} // namespace
