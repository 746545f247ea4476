#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "services/platform/StoreService.h"

#include <string>
#include <string_view>

/// The one way to what costs real money: the store knows the prices, and takes the payment.
class Purchaser : public SingletonBehaviour<Purchaser> {
public:
    static constexpr std::string_view NoAdsProductId = "com.orvalis.vantor_noads";

    /// The payment has begun.
    static inline Event<StoreProduct> OnBeginPurchase;
    /// The player has what was paid for.
    static inline Event<StoreProduct> OnSuccessfulPurchase;

    /// The store sells it now.
    static bool IsValidProduct(const std::string& productId);
    /// As the store writes it. Empty for a product that it doesn't have.
    static std::string GetLocalPrice(const std::string& productId);
    /// Whether the player's record has it.
    static bool IsProductPurchased(std::string_view id);
    /// The reward for who was there before the game was out is no purchase, unless the caller counts it.
    static bool IsAnyProductPurchased(bool includePreRegistrationReward);

    bool HasAttemptedInitialization() const { return true; }

    void BuyProductID(const std::string& productId);
};
