#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

struct SharedChestType;
struct StoreProduct;

/// A chest with parts for one kart, which the backend names with its daily deals. There are six products of different
/// sizes. Nothing offers them so far, but what the store reports as bought is shown.
class KartSegmentOfferController : public SingletonBehaviour<KartSegmentOfferController> {
public:
    struct KartOffer {
        std::string Header;
        std::vector<std::string> Products;
        DateTime EndTime;
    };

    /// The offer, and the product.
    static inline Event<std::string, std::string> OnOfferPurchased, OnOfferClicked;
    /// The offer twice, and both products.
    static inline Event<std::string, std::string, std::string, std::string> OnDualOfferViewed;

    /// Empty while no kart is on offer.
    static const std::string& GetCurrentOfferKartID() { return offerKartID; }
    static void SetCurrentOfferKartID(std::string kartID) { offerKartID = std::move(kartID); }
    static std::string GetAnalyticsOfferId();

    /// Not twice for one kart.
    static bool CanShowKartSegmentOfferBundle();
    static bool CanPurchaseCurrentOffer();
    /// By id. None come from anywhere yet.
    static OrderedMap<std::string, KartOffer> GetPurchasableOffers() { return {}; }
    /// False if there is none.
    bool ShowKartSegmentOfferBundle() const;
    void ShowKartSegmentOffer(const std::string& offerId, const KartOffer& offer) const;
    /// Null if there is none.
    static const SharedChestType* GetKartSegmentChest(int purchaserSegmentIndex);

    void OnAwake() override;

private:
    void OnSuccessfulPurchase(const StoreProduct& product);
    void OnKartBundleClicked(const std::string& productId);

    static inline std::string offerKartID;
};
