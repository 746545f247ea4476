/*
 * Takes the offers of the menu and the shop from their first showing to payment, and through the
 * awkward cases between: offers that end while they are looked at, wrong clocks, and purchases
 * confirmed late. Most tests start with EnterHome, then let Visit bring up offers or open the
 * shop, and buy through the payment sheet with Pay. Time is moved by hand, and last-chance bundles
 * are set up by writing their settings directly. The last two tests cover the pass and the
 * sponsor's chest.
 */
#include "backend/data/Currency.h"
#include "core/StoredTime.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "economy/offers/OfferController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopItemController.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/time/Time.h"
#include "localserver/store/Account.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassSkipPopupController.h"
#include "race/core/LevelManager.h"
#include "services/store/Purchaser.h"
#include "support/Display.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "support/TestRace.h"
#include "ui/keys/KeyPointer.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

using testing::ElementsAre, testing::StartsWith;

const std::string prefix = "com.orvalis.vantor_";

class Offers : public MenuTest {
protected:
    // Ends at home with no popup open and with the offers' own routine stopped, so that from then
    // on an offer comes up when a test visits home.
    void EnterHome(const PlayerChange& shape = {}) {
        LogIn(shape);
        // These settings are written before the scene opens, so that the menu finds them when it
        // starts.
        Settings::Set("pocket-money", R"({"money": 1000})");
        Settings::Set("SESSION_COUNT", 2);
        Settings::Set("FIRST_CAREER_RACE_FINISHED", 1);
        ASSERT_TRUE(OpenScene("mainmenu"));
        // The store and the daily deals both answer some time after the scene has opened, and the
        // tests need both.
        ASSERT_TRUE(RunUntil(
            [] { return Purchaser::IsInitialized() && DailyDealManager::Instance()->LatestResponse.has_value(); }));
        Settle();
        PopupManager::Instance()->ClosePopup(true);
        // Has to be over well within the 40 frames that Visit waits, or Visit would report that
        // nothing came up.
        OfferController::Instance()->secondsToSettle = 0.5f;
        // The routine of the first visit still waits for ever.
        OfferController::Instance()->StopAll();
    }

    /// What home brings up by itself.
    static std::string Visit() {
        // Closes what the last visit brought up, so that it isn't taken for the result of this
        // one. Offers come with the entry to home, hence the way through the garage.
        PopupManager::Instance()->ClosePopup(true);
        Open("GARAGE");
        Open("MULTIPLAYER");
        Frames(40);
        return OpenPopupName();
    }

    // Makes the product the bundle of the league just left, on sale for so many seconds more.
    // GetLastChanceBundle goes by these two entries, so no change of league is needed.
    static void SellForTheLastTime(const std::string& product, int seconds) {
        Settings::Set("previous-league-bundle", product);
        StoredTime::Set("previous-bundle-timer", Time::UtcNow().AddSeconds(seconds));
    }

    static void OpenShop(ShopController::ShopCategory category = ShopController::ShopCategory::SPECIAL) {
        // Set before the shop opens, since the shop reads it on the way in.
        ShopController::JumpToCategory = category;
        Open(ShopController::menuState);
        Frames(30);
    }

    // Searches afresh at each call and returns an empty reference if no tile has the id. That is
    // how the tests see that an offer has left the shop.
    static Ref<ShopItemController> Tile(std::string_view id) {
        for (const Ref<ShopItemController>& tile :
             ShopController::Instance()->object->AllInChildren<ShopItemController>())
            if (tile->Visuals().itemID == id)
                return tile;
        return {};
    }

    static void Pay() {
        // A copy, to be compared with the list as it grows. The purchase counts as done once the
        // player's own record has changed, not when the sheet closes.
        const auto before = User::Me()->PurchasedIaps;
        Tap(Shown("PaySheet/Pay"));
        ASSERT_TRUE(RunUntil([&] { return User::Me()->PurchasedIaps != before; }));
        Frames(50);
        Settle();
    }
};

// Each visit brings up one offer, the fullest first, until none is left and home stays quiet.
TEST_F(Offers, HomeShowsEachOnceTheBestFirst) {
    EnterHome([](Account& player) { player.SkillRating = 1240; });
    EXPECT_TRUE(Shown("Offers/StarterBundle"));
    // While something lies in the top layer no offer may open. It isn't used up either, as the
    // next visit still brings the first one.
    TopLayer::Instance()->Open("AdPlayer");
    EXPECT_EQ(Visit(), "") << "an advertisement lies above";
    TopLayer::Instance()->Close();
    EXPECT_EQ(Visit(), "BundleFullPopup");
    EXPECT_THAT(Visit(), testing::AnyOf("BundlePopup", "DualBundlePopup"));
    EXPECT_EQ(Visit(), "BundlePopup");
    const std::string league = Settings::Text("current-league-bundle");
    EXPECT_EQ(league, OfferController::GetCorrectLeagueBundle());
    EXPECT_EQ(Visit(), "");

    ChangePlayer([](Account& player) { player.SkillRating = 5000; });
    Refresh();
    // The new bundle need not be set on the first visit, so up to four are made until the setting
    // changes. The old bundle then has to be on sale as the last chance.
    for (int visit = 0; visit < 4 && Settings::Text("current-league-bundle") == league; ++visit)
        Visit();
    ASSERT_TRUE(OfferController::GetLastChanceBundle());
    EXPECT_EQ(OfferController::GetLastChanceBundle()->productId, league);
    PassTime(49 * 3600);
    EXPECT_FALSE(OfferController::GetLastChanceBundle());
}

TEST_F(Offers, ABoughtBundleIsShownAndNoLongerOffered) {
    std::vector<std::string> told;
    // The click and the purchase are noted in one list, so the same id is expected twice at the
    // end.
    OfferController::OnOfferClicked.Add(this, [&](const std::string&, const std::string& id) { told.push_back(id); });
    OfferController::OnOfferPurchased.Add(this, [&](const std::string&, const std::string& id) { told.push_back(id); });
    EnterHome();
    const int gems = User::Me()->GetBalance(Currency::gems);
    Tap(Shown("Offers/StarterBundle"));
    ASSERT_EQ(OpenPopupName(), "BundleFullPopup");
    EXPECT_TRUE(Shown("BundleFullPopup/NoAds"));
    Tap(Shown("BundleFullPopup/Buy"));
    Pay();
    EXPECT_EQ(OpenPopupName(), "BundlePopup");
    // The popup now shows what was bought, so it must not offer it for sale again.
    EXPECT_FALSE(Shown("BundlePopup/Buy"));
    EXPECT_EQ(User::Me()->GetBalance(Currency::gems), gems + 390);
    EXPECT_EQ(TextOf("Currencies/Gems"), std::to_string(gems)) << "they fly in once they can be seen";
    Tap(Shown("BundlePopup/GotIt"));
    EXPECT_TRUE(RunUntil([&] { return TextOf("Currencies/Gems") == std::to_string(gems + 390); }));
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_FALSE(Shown("Offers/StarterBundle"));
    EXPECT_THAT(told, ElementsAre(prefix + "bundle_starter", prefix + "bundle_starter"));
}

// Covers two endings: a tile that runs out while the key frame is on its row, and an offer that
// runs out while its popup is open.
TEST_F(Offers, WhatEndsUnderThePlayersEyesIsSoldNoMore) {
    EnterHome([](Account& player) { player.SkillRating = 1240; });
    const std::string pack = prefix + "bundle_league2";
    SellForTheLastTime(pack, 100);
    OpenShop();
    ASSERT_TRUE(Tile(pack));
    const std::vector<Ref<SceneObject>> tiles = Tile(pack)->object->Parent()->Children();
    const auto framed = [] {
        const Ref<Control>& chosen = KeyPointer::Instance()->Chosen();
        return chosen ? chosen->object : nullptr;
    };
    // Moves the frame to the last tile of the row, which is one of those that go with the bundle.
    // Nine steps are the limit, so a frame that gets stuck fails the check below instead of
    // looping for ever.
    for (int steps = 0; steps < 9 && framed() != tiles.back(); ++steps)
        Display::Press(Key::Right);
    ASSERT_EQ(framed(), tiles.back());
    PassTime(101);
    Frames(60);
    EXPECT_FALSE(Tile(pack));
    EXPECT_FALSE(tiles.back()->ActiveSelf());
    // The frame may not vanish with its tile, or someone who plays with keys would lose their
    // place. It has to pass to another tile in the same row.
    ASSERT_TRUE(framed());
    EXPECT_EQ(framed()->Parent(), tiles.back()->Parent()) << "its neighbour";

    const auto offers = OfferController::Instance()->GetPurchasableOffers(true);
    ASSERT_FALSE(offers.empty());
    const std::string offer = offers.begin()->second.Name;
    Tap(Tile(offer)->object);
    ASSERT_THAT(OpenPopupName(), testing::EndsWith("BundlePopup"));
    // The popup stays open meanwhile, so its button can still be pressed. The press must open no
    // payment sheet and has to say that the deal is over.
    PassTime(2 * 24 * 3600);
    Tap(Shown("Buy"));
    EXPECT_FALSE(TopLayer::IsOpen());
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr(Texts::Of("SHOP_DEAL_OVER"))));
    PopupManager::Instance()->ClosePopup(true);
    EXPECT_TRUE(RunUntil([&] { return !Tile(offer); }));
}

// The shop is opened at the chests while the bundle is still on sale elsewhere in it. When the
// bundle's tile goes, the chest tile has to keep its place on the screen.
TEST_F(Offers, OneThatGoesMovesNothingThatThePlayerLooksAt) {
    EnterHome([](Account& player) { player.SkillRating = 1240; });
    const std::string pack = prefix + "bundle_league2";
    SellForTheLastTime(pack, 100);
    OpenShop(ShopController::ShopCategory::CHESTS);
    const auto place = [] { return Tile("shopVideoChest")->object->transform->Position().x; };
    const float before = place();
    PassTime(101);
    ASSERT_TRUE(RunUntil([&] { return !Tile(pack); }));
    EXPECT_NEAR(place(), before, 0.01f);
}

// Here the payment sheet is already open when the time runs out. The tile goes from the shop, but
// the payment still has to go through and deliver the bundle.
TEST_F(Offers, WhoPaysForOneThatHasJustEndedGetsIt) {
    EnterHome([](Account& player) { player.SkillRating = 1240; });
    const std::string pack = prefix + "bundle_league2";
    SellForTheLastTime(pack, 100);
    OpenShop();
    Tap(Tile(pack)->object);
    PassTime(101);
    Frames(60);
    EXPECT_FALSE(Tile(pack));
    Pay();
    EXPECT_THAT(User::Me()->PurchasedIaps, ElementsAre(pack));
    EXPECT_EQ(OpenPopupName(), "BundlePopup");
    EXPECT_FALSE(Shown("BundlePopup/Buy"));
}

TEST_F(Offers, AClockThatWasWrongKeepsNoneAway) {
    EnterHome([](Account& player) { player.SkillRating = 1240; });
    constexpr std::string_view passKey = "NextZestPassPopupTime";
    constexpr int day = 24 * 3600;
    // The stored time says when the pass may be shown again. A time in the past or right now shows
    // it, and 6 days ahead holds it back. 8 or 372 days ahead is further than the wait can be, so
    // it must come from a wrong clock and is ignored.
    const struct {
        int daysToPass;
        bool isShown;
    } cases[] = {{-358, true}, {0, true}, {6, false}, {8, true}, {372, true}};
    for (const auto& each : cases) {
        StoredTime::Set(passKey, Time::UtcNow().AddSeconds(each.daysToPass * day));
        EXPECT_EQ(Visit() == "ZestPassFullPopup", each.isShown) << each.daysToPass;
    }

    const std::string pack = prefix + "bundle_league2";
    SellForTheLastTime(pack, day);
    // With the clock a year ahead, the bundle's one day is long over. A year back, its end lies
    // 366 days off, which is too far to be believed. Both hide the bundle, but neither may erase
    // it, as it has to be there again once the clock is right.
    for (const int days : {365, -365}) {
        PassTime(days * double(day));
        EXPECT_FALSE(OfferController::GetLastChanceBundle());
        PassTime(-days * double(day));
        EXPECT_TRUE(OfferController::GetLastChanceBundle());
    }
}

TEST_F(Offers, TheyAreForgottenByWhoRacesMeanwhile) {
    EnterHome();
    // Starts the search for an offer just before the race begins, so that it is still under way
    // when the menu goes. No popup may open over the race.
    OfferController::Instance()->CheckBundles();
    MenuStateController::OpenMenu("START_SINGLE_RACE");
    TestRace::AwaitGrid();
    Frames(60);
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(Offers, PartsForAKartAreShownWhenTheStoreReportsThem) {
    std::vector<std::string> told;
    KartSegmentOfferController::OnOfferPurchased.Add(
        this, [&](const std::string& offer, const std::string& id) { told = {offer, id}; });
    EnterHome();
    // Buys straight from the store and not through an offer's button, so the parts have to be
    // shown on the strength of the store's report alone.
    Purchaser::Instance()->BuyProductID(prefix + "bundle_kart_3");
    Frames(2);
    Pay();
    EXPECT_EQ(Settle(), "CHEST_OPEN");
    EXPECT_FALSE(User::Me()->Rewards.empty());
    EXPECT_THAT(told, ElementsAre(StartsWith("KART_OFFER_KART_"), prefix + "bundle_kart_3"));
}

// The player leaves while the purchase is unconfirmed, first for another menu and then for a race.
// The purchase may be recorded there, but it is reported and its chest opened only once the player
// is back home.
TEST_F(Offers, PartsForAKartThatComeLateAreShownAtHomeToWhoHasGoneElsewhere) {
    int told = 0;
    Purchaser::OnSuccessfulPurchase.Add(this, [&](const StoreProduct&) { ++told; });
    EnterHome();
    LossyLine line;
    for (const char* elsewhere : {"SINGLE_RACE", "START_SINGLE_RACE"}) {
        const std::size_t before = User::Me()->PurchasedIaps.size();
        told = 0;
        Purchaser::Instance()->BuyProductID(prefix + "bundle_kart_3");
        Frames(2);
        // As many replies are lost as there are resends, so the confirmation comes late but still
        // gets through.
        line.repliesToLose = Backend::maxResends;
        Tap(Shown("PaySheet/Pay"));
        ASSERT_TRUE(RunUntil([] { return OpenPopupName() == "LoadingPopup"; }));
        // Leaves the loading popup, while the purchase itself goes on.
        Display::Press(Key::Escape);
        MenuStateController::OpenMenu(elsewhere);
        // Both rounds buy the same product, so it is the length of the list that shows the new
        // purchase.
        ASSERT_TRUE(RunUntil([&] { return User::Me()->PurchasedIaps.size() > before; }));
        Frames(200);
        EXPECT_EQ(told, 0);
        // The race has a scene of its own, from which the menu has to be loaded again. The other
        // place is a state of the menu itself.
        if (LevelManager::Instance()->IsLevel())
            ASSERT_TRUE(OpenScene("mainmenu"));
        Settle();
        ASSERT_EQ(Open("MULTIPLAYER"), "MULTIPLAYER");
        PopupManager::Instance()->ClosePopup(true);
        ASSERT_TRUE(RunUntil([] { return MenuStateController::Instance()->CurrentMenuState() == "CHEST_OPEN"; }));
        EXPECT_EQ(told, 1);
        Settle();
        // Takes what is in the chest, which leads back to home, where the next round begins.
        ChestOpenMenuController::Instance()->OnClaimButton();
        EXPECT_EQ(Settle(), "MULTIPLAYER");
    }
    TakeErrors();
}

TEST_F(Offers, ThePassIsBoughtAndItsTiersSkipped) {
    EnterHome([](Account& player) { player.Balance(Currency::gems) = 1000; });
    ASSERT_TRUE(RunUntilReally([] { return ZestPassManager::Instance()->CurrentZestPass(); }));
    ZestPassManager::ShowZestPassPopup();
    Frames(2);
    Tap(Shown("Double/Pass10/Buy"));
    Pay();
    EXPECT_EQ(Settle(), "ZEST_PASS_UNLOCKED");
    EXPECT_TRUE(ZestPassManager::IsZestPassActive());
    const int tier = ZestPassManager::Instance()->GetCurrentZestPassTier();
    EXPECT_GE(tier, 9);
    Open("MULTIPLAYER");
    const int tokens = ZestPassManager::Instance()->GetTokenAmount();
    // The tiers that came with the purchase must not look like tokens won in play, so the counter
    // shows the full amount at once.
    EXPECT_EQ(TextOf("Goals/Pass/Tokens"), ZestPassManager::Instance()->GetStretch(tokens).TextOf(tokens))
        << "only what was earned flies in";

    PopupManager::Instance()->OpenPopup(ZestPassSkipPopupController::popupName);
    Frames(2);
    Tap(Shown("PurchaseZestPassSkip/Buy"));
    ASSERT_TRUE(RunUntil([&] { return ZestPassManager::Instance()->GetCurrentZestPassTier() == tier + 1; }));
    // The pass was paid for with money, so the skip is the only thing taken from the 1000 gems.
    EXPECT_EQ(User::Me()->GetBalance(Currency::gems), 1000 - ZestPassManager::GetSkipPrice());
    ZestPassManager::ShowZestPassPopup();
    EXPECT_TRUE(Shown("ZestPassFullPopup"));
}

// The count is changed while the shop is open, and the tile has to follow within two frames. 19 of
// 20 shows the progress without a button, and 20 brings the button.
TEST_F(Offers, TheSponsorGivesAChestForEveryTwentyVideos) {
    EnterHome();
    Settings::Set("sponsorChestAdViews", 18);
    Open("SHOP");
    // The videos for new deals are watched right there.
    Settings::Set("sponsorChestAdViews", 19);
    Frames(2);
    EXPECT_EQ(TextOf("SponsorChest/Watched"), "19/20");
    EXPECT_FALSE(Shown("SponsorChest/Claim"));
    Settings::Set("sponsorChestAdViews", 20);
    Frames(2);
    // Raises the click itself, so it doesn't matter where the button lies on the screen.
    Shown("SponsorChest/Claim")->Get<Button>()->clicked.Raise();
    ASSERT_TRUE(RunUntil([] { return User::Me()->GetBalance("sponsorChestToken") == 0; }));
    EXPECT_EQ(Settle(), "CHEST_OPEN");
    ASSERT_TRUE(RunUntil([] { return Settings::Int("sponsorChestAdViews") == 0; }));
    Open("SHOP");
    // After a claim the count is back at 0, but the tile first shows a wait. Nine hours later that
    // has to be over and the progress shown again.
    EXPECT_TRUE(Shown("SponsorChest/Wait"));
    PassTime(9 * 3600);
    EXPECT_TRUE(RunUntil([] { return bool(Shown("SponsorChest/Progress")); }));
}

} // namespace
