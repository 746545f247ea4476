#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "services/platform/StoreService.h"
#include "services/store/PurchaserSegment.h"

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The one way to what costs real money. It takes each payment that the store reports to the backend, which grants the
/// goods, and only then confirms it to the store. It goes with its scene: what is unfinished there, the store reports
/// to the next one.
class Purchaser : public SingletonBehaviour<Purchaser> {
public:
    /// For the title of that product's card.
    struct ProductTextColor {
        Color bottom, top;
        std::string productId;

        static void Describe(Description<ProductTextColor>& d);
    };

    static constexpr std::string_view NoAdsProductId = "com.orvalis.vantor_noads";
    static constexpr const char* ZestPassProductId = "com.orvalis.vantor_zestpass";
    /// With ten tiers.
    static constexpr const char* ZestPass10ProductId = "com.orvalis.vantor_zestpass10";
    static constexpr const char* ZestPassDiscountedProductId = "com.orvalis.vantor_zestpass_discount";
    static constexpr const char* ZestPass10DiscountedProductId = "com.orvalis.vantor_zestpass10_discount";

    /// Of the stored `PurchaserSegment`.
    static constexpr std::string_view PurchaserSegmentPrefKey = "purchaser-segment";

    /// The payment has begun.
    static inline Event<StoreProduct> OnBeginPurchase;
    /// The player has what was paid for.
    static inline Event<StoreProduct> OnSuccessfulPurchase;
    static inline Event<std::string> OnPreRegistrationRewardClaimed;

    static void Describe(Description<Purchaser>& d);

    static bool IsZestPass(std::string_view productId);
    /// The store is there, and has told its products.
    static bool IsInitialized();
    /// It has answered, whatever it said.
    bool HasAttemptedInitialization() const { return hasAttemptedInitialization || IsInitialized(); }

    /// Whether the player's record has it.
    static bool IsProductPurchased(std::string_view id);
    /// The reward for who was there before the game was out is no purchase, unless the caller counts it.
    static bool IsAnyProductPurchased(bool includePreRegistrationReward);
    /// The store sells it now.
    static bool IsValidProduct(const std::string& productId);
    /// As the store writes it. Empty for a product that it doesn't have.
    static std::string GetLocalPrice(const std::string& productId);
    /// So many times the price, as shops like to write it: 9.99 for twice 4.99.
    static std::string GetLocalPrice(const std::string& productId, float multiplier);
    /// By what the player has spent, and when.
    static PurchaserSegment GetPurchaserSegment();

    /// The store asks the player to pay. What comes of it is told by the events.
    void BuyProductID(const std::string& productId);
    void RestorePurchases();

    const std::vector<ProductTextColor>& CustomColors() const { return customColors; }

    bool DontDestroy() const override { return false; }
    void OnAwake() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void OnLogin(bool success);
    Routine InitializePurchasing();
    void CheckAndStoreCurrentPurchaserSegment();
    void CheckAndProcessPreRegistrationReward();

    void ProcessPurchase(const StoreProduct& purchase);
    void OnPurchaseFailed(const StoreProduct& product, StoreService::Failure reason);
    bool IsInHand(const StoreProduct& purchase) const;
    bool IsMomentFor(const StoreProduct& purchase) const;
    void GrantPurchase(const StoreProduct& purchase);
    static void OnGranted(const StoreProduct& purchase);
    void RetryGrant(const StoreProduct& purchase);

    /// By transaction, in this run. One that the backend has refused too often waits for the next start.
    static inline std::map<std::string, int> grantRetryCounts;

    std::vector<ProductTextColor> customColors;
    int maxGrantRetryCount = 3;

    bool hasAttemptedInitialization = false;
    std::deque<StoreProduct> pendingConfirmations;
    /// The transaction that the backend is asked about.
    std::optional<std::string> confirming;
    /// What the player is buying now. Older purchases wait for a quiet moment.
    std::string begunProduct;
    RoutineHandle connecting;
};
