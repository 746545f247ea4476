#include "economy/offers/BundlePopupHelper.h"

#include "backend/data/Shared.h"
#include "economy/offers/BundleHelper.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "services/store/Purchaser.h"
#include "ui/decoration/CountdownTimer.h"

#include <algorithm>

std::vector<BundlePopupData> BundlePopupData::OfOffer(const std::string& offerId,
                                                      const std::vector<std::string>& products) {
    std::vector<BundlePopupData> bundles;
    for (const SharedShopItem& look : Shared::sharedData().ShopItems)
        if (std::ranges::count(products, look.ItemID) > 0)
            bundles.push_back({look.ItemID});
    if (bundles.empty())
        Log::Error(fmt::format("No products found for offer ID: {}. Check the offer's product IDs.", offerId));
    return bundles;
}

void BundlePopupHelper::Describe(Description<BundlePopupHelper>& d) {
    d.Field("Header", &BundlePopupHelper::Header, Mark::Required);
    d.Field("Bundles", &BundlePopupHelper::Bundles);
    d.Field("TimeLeftText", &BundlePopupHelper::TimeLeftText);
    d.Field("noCommercialsAd", &BundlePopupHelper::noCommercialsAd, Mark::Required);
}

void BundlePopupHelper::ShowBundlePopup(const std::vector<BundlePopupData>& bundleData, const std::string& dualHeader) {
    if (bundleData.empty())
        return Log::Error("BundleData was zero length!");
    noCommercialsAd->SetActive(bundleData[0].SuggestPurchase && !Purchaser::IsAnyProductPurchased(false));
    RemoveTimer();
    if (bundleData.size() > Bundles.size())
        Log::Error(fmt::format("BundlePopup was supplied with more than {} bundles", Bundles.size()));
    for (std::size_t i = 0; i < Bundles.size(); ++i) {
        Bundles[i]->object->SetActive(i < bundleData.size());
        if (i < bundleData.size())
            Bundles[i]->ShowBundle(bundleData[i].ProductId, bundleData[i].SuggestPurchase);
    }
    ShowHeader(bundleData[0], dualHeader);
}

void BundlePopupHelper::ShowBundlePopup(const std::string& productId, bool suggestPurchase) {
    ShowBundlePopup({{productId, suggestPurchase}});
}

void BundlePopupHelper::ShowHeader(const BundlePopupData& first, const std::string& dualHeader) const {
    const bool isForMany = Bundles.size() > 1;
    BundleHelper::ColorTitle(*Header, isForMany ? "" : first.ProductId);
    Header->SetText(isForMany               ? dualHeader
                    : first.SuggestPurchase ? Texts::Of("EVENT_BUNDLE_TITLE")
                                            : Texts::Of("POPUP_TITLE_STARTERBUNDLE_CLAIMED"));
}

void BundlePopupHelper::SetTimerTargetTime(DateTime target) {
    for (const Ref<BundleHelper>& bundle : Bundles)
        bundle->SetEndTime(target);
    if (!TimeLeftText)
        return;
    TimeLeftText->object->Parent()->SetActive(true);
    TimeLeftText->SetTargetTime(target);
}

void BundlePopupHelper::RemoveTimer() {
    if (TimeLeftText)
        TimeLeftText->object->Parent()->SetActive(false);
}
