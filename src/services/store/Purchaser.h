#pragma once

#include "core/SingletonBehaviour.h"

#include <string>
#include <string_view>

/// Buys things for real money. It has no store to connect to yet, so nobody has to wait for one.
class Purchaser : public SingletonBehaviour<Purchaser> {
public:
    static constexpr std::string_view NoAdsProductId = "com.orvalis.vantor_noads";

    /// As the store writes it. Empty for a product that it doesn't have.
    static std::string GetLocalPrice(const std::string& productId);
    /// Whether the player's record has it.
    static bool IsProductPurchased(std::string_view id);
    /// The reward for who was there before the game was out is no purchase, unless the caller counts it.
    static bool IsAnyProductPurchased(bool includePreRegistrationReward);

    bool HasAttemptedInitialization() const { return true; }
};
