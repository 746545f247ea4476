#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>

struct LiveOpsOffer;
struct StoreProduct;

/// Decides which bundles of the store are on sale for this player, and which of them home shows by itself: each kind
/// once, so that nobody is asked twice.
class OfferController : public SingletonBehaviour<OfferController> {
public:
    struct BundleData {
        std::string productId;
        DateTime bundleEndTime;
    };

    // Each tells the offer, and then its products.
    static inline Event<std::string, std::string> OnOfferViewed;
    /// Both offers, if there are two, come before their products.
    static inline Event<std::string, std::string, std::string, std::string> OnDualOfferViewed;
    static inline Event<std::string, std::string> OnOfferClicked;
    static inline Event<std::string, std::string> OnOfferPurchased;

    static void Describe(Description<OfferController>& d);

    /// Opens one popup at most. It waits for the store, the day's offers and the trophies on their way.
    void CheckBundles();

    bool CanBuyStarterBundle() const;
    std::string GetCurrentStarterBundleProductId() const;
    void ShowStarterBundlePopup();

    /// The best one that the player's trophies allow and that isn't owned. Empty if there is none.
    static std::string GetCorrectLeagueBundle();
    /// The one that it has replaced, for two days.
    static std::optional<BundleData> GetLastChanceBundle();

    /// By `OfferId`. The one that home has shown last can be left out.
    OrderedMap<std::string, LiveOpsOffer> GetPurchasableOffers(bool includeShownOnes) const;
    static bool IsValidOffer(const LiveOpsOffer& offer);
    void ShowOffer(const std::string& offerId, const LiveOpsOffer& offer);

    void OnAwake() override;

    /// So long home may bring up something else.
    float secondsToSettle = 1;

private:
    Routine CheckWhenReady();
    bool ShowPreRegistrationReward();
    bool ShowStarterBundle();
    bool ShowLiveOpsOffer();
    bool ShowLeagueBundle();
    bool ShowKartOffer();
    bool IsTimeForStarterBundle() const;
    void ShowBundle(const std::string& popup, const std::string& productId, bool suggestPurchase);

    void OnSuccessfulPurchase(const StoreProduct& product);
    void OnBundleClicked(const std::string& productId);

    /// These hours count from the beginning of the account, if the bundle doesn't come with the second launch.
    float requiredHoursForStarterBundle = 48, expirationHoursForStarterBundle = 48;
    bool expireStarterBundle = false;
    bool showStarterBundleAfterSecondSession = true;
    std::string starterBundleProductId = "com.orvalis.vantor_bundle_starter";
    std::string starterBundleVariantProductId = "com.orvalis.vantor_bundle_starter_1";

    /// Told with what the player does next.
    std::string lastDisplayedOfferId;
    RoutineHandle waiting;
};
