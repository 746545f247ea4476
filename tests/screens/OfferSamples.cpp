/*
 * Supplies the samples for bundle offers, the season pass and the payment sheet, each under its
 * name with a function that opens it. The bundle popups wait until the purchaser is initialized,
 * and the pass samples until there is a current pass; then they fill the popup or ask the store to
 * buy.
 */
#include "screens/SampleParts.h"

#include "backend/client/Backend.h"
#include "economy/offers/BundlePopupHelper.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassPopupHelper.h"
#include "services/platform/Services.h"
#include "services/platform/StoreService.h"
#include "services/store/Purchaser.h"
#include "support/EngineTest.h"
#include "support/Loopback.h"
#include "ui/popups/PopupManager.h"

namespace {

BundlePopupHelper& OpenBundles(const std::string& popup) {
    // EXPECT rather than ASSERT, because ASSERT can't be used in a function that returns a value.
    // After a failed wait the popup is opened all the same.
    EXPECT_TRUE(TestEngine::RunUntil([] { return Purchaser::IsInitialized(); }));
    return *PopupManager::Instance()->OpenPopup(popup, {}, {}, popup == "BundleFullPopup")->Get<BundlePopupHelper>();
}

std::string Bundle(const std::string& name) {
    return "com.orvalis.vantor_bundle_" + name;
}

/// Home from the second launch on.
void StarterAtHome() {
    ASSERT_TRUE(TestEngine::RunUntil([] { return Purchaser::IsInitialized(); }));
    // Both settings have to be in place before the update is raised, since its listeners run at
    // that moment.
    Settings::Set("SESSION_COUNT", 2);
    Settings::Set("FIRST_CAREER_RACE_FINISHED", 1);
    Backend::OnBackendUpdate.Raise();
}

void Starter() {
    OpenBundles("BundleFullPopup").ShowBundlePopup(Bundle("starter"), true);
}

void League() {
    OpenBundles("BundlePopup").ShowBundlePopup(Bundle("league8"), true);
}

void Claimed() {
    OpenBundles("BundlePopup").ShowBundlePopup(Bundle("speed1"), false);
}

void Pair() {
    BundlePopupHelper& popup = OpenBundles("DualBundlePopup");
    popup.ShowBundlePopup({{Bundle("drift3")}, {Bundle("tricks3")}}, Texts::Of("SHOP_OFFER_PAIR"));
    // Set after the popup is filled; 100,000 seconds are 27 hours, 46 minutes and 40 seconds, so
    // the timer shows more than a day.
    popup.SetTimerTargetTime(Time::UtcNow().AddSeconds(100'000));
}

void KartPair() {
    OpenBundles("DualKartSegmentBundlePopup")
        .ShowBundlePopup({{Bundle("kart_4")}, {Bundle("kart_5")}}, Texts::Of("SHOP_OFFER_PAIR"));
}

void PassOffer() {
    ASSERT_TRUE(RunUntilReally([] { return ZestPassManager::Instance()->CurrentZestPass(); }));
    ZestPassManager::ShowZestPassPopup();
}

void PassInLastDays() {
    PassOffer();
    // Initializes the popup that PassOffer has just opened a second time, so PassOffer must have
    // left it as the current one.
    PopupManager::Instance()->CurrentOpenPopup()->Get<ZestPassPopupHelper>()->Initialize(true);
}

void AskToPay() {
    Services::store->Buy("com.orvalis.vantor_gems1", "");
}

void AskTooMuch() {
    Services::store->Buy(Bundle("league8"), "");
}

void AskForPass() {
    ASSERT_TRUE(RunUntilReally([] { return ZestPassManager::Instance()->CurrentZestPass(); }));
    Services::store->Buy(Purchaser::ZestPass10DiscountedProductId, "");
}

} // namespace

// A name with an ending, such as BundlePopup_Claimed, stands for another state of the same popup
// and needs its own function.
SamplesByName OfferSamples() {
    return {
        {"BundleFullPopup", {Starter}},
        {"BundlePopup", {League}},
        {"BundlePopup_Claimed", {Claimed}},
        {"DualBundlePopup", {Pair}},
        {"DualKartSegmentBundlePopup", {KartPair}},
        {"MULTIPLAYER_Starter", {StarterAtHome}},
        {"PaySheet", {AskToPay}},
        {"PaySheet_Pass", {AskForPass}},
        {"PaySheet_TooLittle", {AskTooMuch}},
        {"ZestPassFullPopup", {PassOffer}},
        {"ZestPassFullPopup_Discount", {PassInLastDays}},
    };
}
