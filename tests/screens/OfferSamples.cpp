#include "screens/OfferSamples.h"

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
    EXPECT_TRUE(TestEngine::RunUntil([] { return Purchaser::IsInitialized(); }));
    return *PopupManager::Instance()->OpenPopup(popup, {}, {}, popup == "BundleFullPopup")->Get<BundlePopupHelper>();
}

std::string Bundle(const std::string& name) {
    return "com.orvalis.vantor_bundle_" + name;
}

} // namespace

void OfferSamples::StarterAtHome() {
    ASSERT_TRUE(TestEngine::RunUntil([] { return Purchaser::IsInitialized(); }));
    Settings::Set("SESSION_COUNT", 2);
    Settings::Set("FIRST_CAREER_RACE_FINISHED", 1);
    Backend::OnBackendUpdate.Raise();
}

void OfferSamples::Starter() {
    OpenBundles("BundleFullPopup").ShowBundlePopup(Bundle("starter"), true);
}

void OfferSamples::League() {
    OpenBundles("BundlePopup").ShowBundlePopup(Bundle("league8"), true);
}

void OfferSamples::Claimed() {
    OpenBundles("BundlePopup").ShowBundlePopup(Bundle("speed1"), false);
}

void OfferSamples::Pair() {
    BundlePopupHelper& popup = OpenBundles("DualBundlePopup");
    popup.ShowBundlePopup({{Bundle("drift3")}, {Bundle("tricks3")}}, Texts::Of("SHOP_OFFER_PAIR"));
    popup.SetTimerTargetTime(Time::UtcNow().AddSeconds(100'000));
}

void OfferSamples::KartPair() {
    OpenBundles("DualKartSegmentBundlePopup")
        .ShowBundlePopup({{Bundle("kart_4")}, {Bundle("kart_5")}}, Texts::Of("SHOP_OFFER_PAIR"));
}

void OfferSamples::Pass() {
    ASSERT_TRUE(RunUntilReally([] { return ZestPassManager::Instance()->CurrentZestPass(); }));
    ZestPassManager::ShowZestPassPopup();
}

void OfferSamples::PassInLastDays() {
    Pass();
    PopupManager::Instance()->CurrentOpenPopup()->Get<ZestPassPopupHelper>()->Initialize(true);
}

void OfferSamples::AskToPay() {
    Services::store->Buy("com.orvalis.vantor_gems1", "");
}

void OfferSamples::AskTooMuch() {
    Services::store->Buy(Bundle("league8"), "");
}

void OfferSamples::AskForPass() {
    ASSERT_TRUE(RunUntilReally([] { return ZestPassManager::Instance()->CurrentZestPass(); }));
    Services::store->Buy(Purchaser::ZestPass10DiscountedProductId, "");
}
