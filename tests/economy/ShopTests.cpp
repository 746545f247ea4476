#include "backend/client/Backend.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/deals/FreeIndicator.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopItemController.h"
#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "localserver/store/Account.h"
#include "services/ads/AdManager.h"
#include "services/store/Purchaser.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

using testing::AnyOf, testing::EndsWith, testing::HasSubstr, testing::StartsWith;

constexpr int day = 24 * 3600;

class Shop : public MenuTest {
protected:
    void Begin(int coins, int gems) {
        EnterMenu([&](Account& player) { SetMoney(player, coins, gems); });
        Open(ShopController::menuState);
    }

    static void FillPurse(int money) { Settings::Set("pocket-money", fmt::format(R"({{"money": {}}})", money)); }

    static void SetMoney(Account& player, int coins, int gems) {
        player.Balance(Currency::coins) = coins;
        player.Balance(Currency::gems) = gems;
    }

    static std::vector<Ref<ShopItemController>> Tiles() {
        return ShopController::Instance()->object->AllInChildren<ShopItemController>();
    }

    static Ref<ShopItemController> Tile(std::string_view id) {
        for (const Ref<ShopItemController>& tile : Tiles())
            if (tile->Visuals().itemID == id)
                return tile;
        return {};
    }

    static void Press(std::string_view id) {
        Tile(id)->Get<Button>()->clicked.Raise();
        Settle();
    }

    static std::string PriceOf(std::string_view id) { return Tile(id)->object->Find("Price")->Get<Text>()->GetText(); }

    static void Confirm() {
        Tap(Shown("Buy"));
        ASSERT_TRUE(RunUntil([] { return !PopupManager::Instance()->IsPopupActiveWithName("LoadingPopup"); }));
        Settle();
    }

    static void AwaitDeals(DateTime end) {
        ASSERT_TRUE(RunUntil([&] { return DailyDealManager::Instance()->DailyRefreshTime() == end; }));
    }

    /// The poor are told what they lack, and can think again.
    static void PressPoor(const std::string& id) {
        Press(id);
        if (Purchaser::IsValidProduct(id)) {
            EXPECT_FALSE(Shown("PaySheet/Pay"));
            Tap(Shown("PaySheet/Cancel"));
            return;
        }
        ASSERT_THAT(OpenPopupName(), StartsWith("Purchase"));
        Confirm();
        EXPECT_EQ(OpenPopupName(), "MissingCurrencyPopup");
        PopupManager::Instance()->ClosePopup(true);
    }

    /// It is shown more closely first, with its price.
    static void PressOffer(const std::string& id) {
        Press(id);
        EXPECT_NE(OpenPopupName().empty(), !TopLayer::IsOpen());
        if (TopLayer::IsOpen())
            Display::Press(Key::Escape);
        PopupManager::Instance()->ClosePopup(true);
        Settle();
    }

    static void PressRich(const std::string& id) {
        const ShopItemVisualDef look = Tile(id)->Visuals();
        const auto before = User::Me();
        Press(id);
        if (Purchaser::IsValidProduct(id)) {
            Tap(Shown("PaySheet/Pay"));
            ASSERT_TRUE(RunUntil([&] { return User::Me()->PurchasedIaps != before->PurchasedIaps; }));
            Settle();
        }
        if (!OpenPopupName().empty())
            Confirm();
        const ShopReward& reward = look.rewards.at(0);
        const bool isChest = reward.type == "CHEST";
        EXPECT_EQ(OpenPopupName(), "");
        if (reward.type == "CURRENCY") {
            EXPECT_TRUE(CurrencyAnimationController::Instance()->CounterOf(reward.typeInfo)->IsAnimating());
            Frames(150);
            const std::string counter = reward.typeInfo == Currency::coins ? "Currencies/Coins" : "Currencies/Gems";
            EXPECT_EQ(TextOf(counter), RichTextExtensions::GetCurrencyString(User::Me()->GetBalance(reward.typeInfo)));
        }
        EXPECT_EQ(Settle(), isChest ? "CHEST_OPEN" : "SHOP");
        if (reward.type == "PART")
            EXPECT_EQ(User::Me()->GetPart(reward.typeInfo)->Count,
                      reward.min + (before->GetPart(reward.typeInfo) ? before->GetPart(reward.typeInfo)->Count : 0));
        else if (reward.type == "SKIN")
            EXPECT_EQ(std::ranges::count(User::Me()->CharacterPieces, reward.typeInfo), 1);
        else if (!isChest)
            EXPECT_EQ(User::Me()->GetBalance(reward.typeInfo) - before->GetBalance(reward.typeInfo), reward.min);
        const std::string currency = reward.type == "PART" ? Currency::coins : Currency::gems;
        if (!isChest && !Purchaser::IsValidProduct(id))
            EXPECT_EQ(before->GetBalance(currency) - User::Me()->GetBalance(currency), look.priceValue);
        if (isChest) {
            ChestOpenMenuController::Instance()->OnClaimButton();
            EXPECT_EQ(Settle(), "SHOP");
        }
    }
};

} // namespace

TEST_F(Shop, TheGuideLeadsThereAndCoinsAndGemsBuySomething) {
    EnterMenu([](Account& player) { player.SkillRating = 195; });
    Settings::Remove("tutorial_shop_shown");
    ChangePlayer([](Account& player) { player.SkillRating = 200; });
    Refresh();
    for (int visit = 0; visit < 3 && !MenuTutorialController::IsRunning("OPEN_SHOP"); ++visit) {
        Open("SINGLE_RACE");
        Open("HOME");
        Frames(60);
        Settle();
    }
    ASSERT_TRUE(MenuTutorialController::IsRunning("OPEN_SHOP"));
    Frames(50);
    ASSERT_EQ(Tap(Shown("Tabs/Shop")), "SHOP");
    Frames(50);
    MenuTutorialController::Instance()->OnCloseButton();
    PressRich("dailypart0");
    PressRich("coins1");
}

TEST_F(Shop, EveryTileGivesWhatItSaysOrTellsWhyNot) {
    Begin(0, 0);
    for (const std::string& table : Content::List("Texts")) {
        SCOPED_TRACE(table);
        Texts::SetLanguage(Content::NameOf(table));
        PassTime(day);
        AwaitDeals(Time::UtcNow().Date().AddSeconds(day));
        for (const bool isRich : {false, true}) {
            const int money = isRich ? 1'000'000 : 0;
            ChangePlayer([&](Account& player) { SetMoney(player, money, money); });
            FillPurse(money);
            Refresh();
            std::vector<std::string> ids;
            for (const Ref<ShopItemController>& tile : Tiles())
                ids.push_back(tile->Visuals().itemID);
            EXPECT_GE(ids.size(), 17);
            for (const std::string& id : ids) {
                SCOPED_TRACE(id);
                if (Tile(id)->Visuals().category == ShopController::ShopCategory::SPECIAL) {
                    PressOffer(id);
                    continue;
                }
                const bool isFree = PriceOf(id) == Texts::Of("BUTTON_FREE");
                if (isFree == isRich)
                    continue;
                isRich || isFree ? PressRich(id) : PressPoor(id);
            }
        }
    }
}

TEST_F(Shop, AtMidnightNothingIsSoldThatTheTileDidntShow) {
    Begin(1'000'000, 1'000'000);
    const std::string id = "dailypart1";
    const std::string shown = Tile(id)->Visuals().rewards[0].typeInfo;
    Press(id);
    PassTime(day);
    AwaitDeals(Time::UtcNow().Date().AddSeconds(day));
    ASSERT_NE(Tile(id)->Visuals().rewards[0].typeInfo, shown);
    Confirm();
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr(Texts::Of("SHOP_DEAL_OVER"))));
    EXPECT_EQ(StoredPlayer().GetBalance(Currency::coins), 1'000'000);
}

TEST_F(Shop, WhatComesLateLeadsNobodyBackWhoHasLeft) {
    EnterMenu([](Account& player) { SetMoney(player, 0, 1'000'000); });
    LossyLine line;
    for (const auto& [id, popups] : {std::pair{"dailypart1", 2}, {"shopChestHuge", 1}}) {
        Open(ShopController::menuState);
        Press(id);
        const int gems = User::Me()->GetBalance(Currency::gems);
        line.repliesToLose = Backend::maxResends;
        for (int i = 0; i < popups; ++i) {
            Frames(15);
            Tap(Shown("Buy"));
        }
        ASSERT_EQ(OpenPopupName(), "LoadingPopup");
        Display::Press(Key::Escape);
        Open("SINGLE_RACE");
        ASSERT_TRUE(RunUntil([&] { return User::Me()->GetBalance(Currency::gems) < gems; }));
        EXPECT_EQ(Settle(), "SINGLE_RACE") << id;
        EXPECT_EQ(OpenPopupName(), "") << id;
    }
    TakeErrors();
}

TEST_F(Shop, ALinkLeadsToItsCategoryAndTheTabsFollowThePage) {
    Begin(0, 0);
    // It opens where a part is free.
    EXPECT_TRUE(Shown("DealsTab")->Get<Toggle>()->IsOn());
    const ScrollView& page = *Shown("Page")->Get<ScrollView>();
    Open("SINGLE_RACE");
    for (const bool isInShop : {false, true}) {
        Tap(Shown("Currencies/Coins/ShopLink"));
        ASSERT_TRUE(RunUntil([&] { return page.Position().x > 0.99f; })) << isInShop;
        EXPECT_TRUE(Shown("CoinsTab")->Get<Toggle>()->IsOn());
        Tap(Shown("OffersTab"));
        ASSERT_TRUE(RunUntil([&] { return page.Position().x < 0.01f; }));
    }
    Tap(Shown("ChestsTab"));
    Frames(60);
    const float place = page.Position().x;
    PressRich("shopVideoChest");
    EXPECT_EQ(page.Position().x, place) << "as it was left for the chest";
}

TEST_F(Shop, VideosBringNewDealsOnceADayAndOpenChests) {
    Begin(0, 0);
    for (const auto& [button, index] : {std::pair{"NewProps", "dailyprop0"}, {"NewParts", "dailypart0"}}) {
        const std::string before = Tile(index)->Visuals().rewards[0].typeInfo;
        ASSERT_TRUE(RunUntil([] { return AdManager::Instance()->IsRewardedAdAvailable(); }, 15));
        Tap(Shown(button));
        ASSERT_TRUE(RunUntil([&] { return Tile(index)->Visuals().rewards[0].typeInfo != before; }, 15)) << button;
        EXPECT_FALSE(Shown(button)->Get<Button>()->IsInteractable());
    }
    for (int left = 2; left >= 0; --left) {
        ASSERT_TRUE(RunUntil([] { return Tile("shopVideoChest")->Get<Button>()->IsInteractable(); }, 15));
        Press("shopVideoChest");
        ASSERT_TRUE(RunUntil([&] { return User::Me()->GetBalance("shopVideoChestToken") == left; }, 15));
        Settle();
        ChestOpenMenuController::Instance()->OnClaimButton();
        Settle();
    }
    Frames(2);
    EXPECT_THAT(PriceOf("shopVideoChest"), StartsWith("03:59:"));
}

TEST_F(Shop, HastyStepsBackLeadHome) {
    EnterMenu();
    MenuStateController::OpenMenu("CHARACTER_MENU");
    // While that opens, the way home is overtaken by another link.
    MenuStateController::Instance()->BackInHierarchy();
    Open(ShopController::menuState);
    for (int steps = 0; steps < 4 && Settle() != MenuStateController::defaultMenuState; ++steps)
        MenuStateController::Instance()->BackInHierarchy();
    EXPECT_EQ(Settle(), MenuStateController::defaultMenuState);
}

TEST_F(Shop, ItsTabTellsWhatIsFree) {
    EnterMenu();
    AwaitDeals(Time::UtcNow().Date().AddSeconds(day));
    EXPECT_TRUE(Shown("Tabs/Shop/Free"));
    Open(ShopController::menuState);
    PressRich("dailypart0");
    PressRich("shopVideoChest");
    Open("HOME");
    EXPECT_FALSE(Shown("Tabs/Shop/Free") || Shown("Tabs/Shop/Sale"));
    while (!DailyDealManager::IsSundaySale())
        PassTime(3600);
    ChangePlayer([](Account& player) { player.Balance("shopVideoChestToken") = 0; });
    AwaitDeals(Time::UtcNow().Date().AddSeconds(day));
    EXPECT_TRUE(Shown("Tabs/Shop/Free"));
    ChangePlayer([](Account& player) { player.DailyPartStatus = 1; });
    Refresh();
    Frames(2);
    EXPECT_TRUE(Shown("Tabs/Shop/Sale"));
}

TEST_F(Shop, TheStoresGemPacksAreThereWhereGemsAreMissing) {
    const std::string product = "com.orvalis.vantor_gems";
    WriteContent("Backend/StorePrices.json", fmt::format(R"({{"{0}1": 0.1, "{0}2": 0.2, "{0}4": 0.4}})", product));
    Begin(0, 0);
    EXPECT_FALSE(Tile(product + "3"));
    EXPECT_THAT(PriceOf(product + "2"), EndsWith("0.20"));
    for (const auto& [item, price] : {std::pair{"coins1", "0.10"}, {"coins2", "0.20"}, {"coins3", "0.40"}}) {
        ChangePlayer([](Account& player) { SetMoney(player, 0, 0); });
        Refresh();
        Press(item);
        Confirm();
        EXPECT_THAT(TextOf("MissingCurrencyPopup/Buy"), EndsWith(price));
        Tap(Shown("MissingCurrencyPopup/Buy"));
        EXPECT_EQ(OpenPopupName(), "PurchasePopup") << "waits below the payment";
        Tap(Shown("PaySheet/Pay"));
        ASSERT_TRUE(RunUntil([] { return User::Me()->GetBalance(Currency::gems) > 0; }));
        Settle();
        EXPECT_EQ(OpenPopupName(), "PurchasePopup") << "asks again, now that there are enough gems";
        PopupManager::Instance()->ClosePopup(true);
    }
}
