/*
 * Decides whether the kart offer may be shown, opens its popup and opens the chest once a bundle
 * is bought. The kart's id is static and is set from outside. It names the offer in the events and
 * is stored when the popup opens, which keeps the same kart from passing the check again.
 * Purchases and clicks on cards come in through the two events that `OnAwake` listens to.
 */
#include "economy/offers/KartSegmentOfferController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/offers/BundlePopupHelper.h"
#include "economy/offers/KartSegmentBundleHelper.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "services/store/Purchaser.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

constexpr std::string_view kartOfferLastCarPrefKey = "kartOfferLastCar";

} // namespace

void KartSegmentOfferController::OnAwake() {
    Purchaser::OnSuccessfulPurchase.Add(this, &KartSegmentOfferController::OnSuccessfulPurchase);
    KartSegmentBundleHelper::OnKartBundleClicked.Add(this, &KartSegmentOfferController::OnKartBundleClicked);
}

std::string KartSegmentOfferController::GetAnalyticsOfferId() {
    return "KART_OFFER_" + offerKartID;
}

bool KartSegmentOfferController::CanShowKartSegmentOfferBundle() {
    return Shared::sharedData().Settings.EnableKartSegmentOffer &&
           offerKartID != Settings::Text(kartOfferLastCarPrefKey) && CanPurchaseCurrentOffer();
}

bool KartSegmentOfferController::CanPurchaseCurrentOffer() {
    // It takes both: an end that is still ahead, and at least one token in the player's balance.
    return DailyDealManager::Instance()->KartOfferEndTime() > Time::UtcNow() &&
           User::Me()->GetBalance("kartOfferToken") > 0;
}

bool KartSegmentOfferController::ShowKartSegmentOfferBundle() const {
    const OrderedMap<std::string, KartOffer> offers = GetPurchasableOffers();
    if (offers.empty())
        return false;
    const auto& [id, offer] = *offers.begin();
    OnDualOfferViewed.Raise(GetAnalyticsOfferId(), GetAnalyticsOfferId(), offer.Products.at(0), offer.Products.at(1));
    ShowKartSegmentOffer(id, offer);
    return true;
}

void KartSegmentOfferController::ShowKartSegmentOffer(const std::string& offerId, const KartOffer& offer) const {
    const std::vector<BundlePopupData> bundles = BundlePopupData::OfOffer(offerId, offer.Products);
    if (bundles.empty())
        return;
    // Stored only once there are bundles to show, so that an offer without them doesn't use up the
    // kart's one showing.
    Settings::Set(kartOfferLastCarPrefKey, offerKartID);
    Settings::Save();
    BundlePopupHelper& popup =
        *PopupManager::Instance()->OpenPopup("DualKartSegmentBundlePopup")->Get<BundlePopupHelper>();
    popup.ShowBundlePopup(bundles, Texts::Of(offer.Header));
    popup.SetTimerTargetTime(offer.EndTime);
}

const SharedChestType* KartSegmentOfferController::GetKartSegmentChest(int purchaserSegmentIndex) {
    // Segment 3 gives the chest `KARTOFFER3`.
    return Shared::GetDynamicChestDef(fmt::format("KARTOFFER{}", purchaserSegmentIndex));
}

void KartSegmentOfferController::OnSuccessfulPurchase(const StoreProduct& product) {
    // This hears of other purchases too. `OfferController` skips the ids with this same text, so
    // both checks must change together, or a purchase is handled twice or not at all.
    if (!product.id.contains("bundle_kart_"))
        return;
    Log::Info("HandleSuccessfulPurchase: Kart offer: " + product.id);
    PopupManager::Instance()->ClosePopup();
    OnOfferPurchased.Raise(GetAnalyticsOfferId(), product.id);
    // The segment is the last character alone, so an id must end in a single digit:
    // `bundle_kart_4` gives 4, but `bundle_kart_12` would give 2.
    const int segment = product.id.back() - '0';
    if (const SharedChestType* chest = GetKartSegmentChest(segment)) {
        // The chest is named first, since the call that opens it isn't told which one it is.
        ChestOpenMenuController::PrepareChest(chest->Name);
        ChestOpenMenuController::OnOpenChest(0);
    } else {
        Log::Error(fmt::format("Could not fetch chest based on segment index: {}", segment));
    }
    // Reached without a chest too, because the purchase has gone through either way.
    DailyDealManager::Instance()->GetCurrentDeals();
}

void KartSegmentOfferController::OnKartBundleClicked(const std::string& productId) {
    OnOfferClicked.Raise(GetAnalyticsOfferId(), productId);
}
