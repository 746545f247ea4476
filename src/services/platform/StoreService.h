#pragma once

#include "engine/base/Event.h"
#include "engine/math/Decimal.h"
#include "engine/time/Routine.h"

#include <string>
#include <vector>

struct StoreProduct {
    /// The name that the game data have for it.
    std::string id;
    std::string storeSpecificId;
    bool isConsumable = true;
    bool isAvailable = true;
    Decimal localPrice;
    std::string isoCurrency;
    /// Of a currency that no country has.
    std::string ownCurrencySign;
    /// The price as the store writes it.
    std::string localPriceText;
    /// These belong to one purchase, and are empty before it.
    std::string receipt;
    std::string transactionId;
    std::string account;
};

/// Sells products for money. What was paid for stays open, also over a restart, until the game confirms that the player
/// has the goods.
class StoreService {
public:
    struct Offered {
        std::string id;
        bool isConsumable = true;
    };

    enum class Connection { Connected, PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
    enum class Failure {
        PurchasingUnavailable,
        ExistingPurchasePending,
        ProductUnavailable,
        SignatureInvalid,
        UserCancelled,
        PaymentDeclined,
        DuplicateTransaction,
        Unknown
    };

    /// A payment has come in, or is still open from earlier.
    Event<StoreProduct> purchased;
    Event<StoreProduct, Failure> purchaseFailed;

    virtual ~StoreService() = default;

    /// What is still open is reported after each successful connection.
    virtual RoutineOf<Connection> Connect(std::vector<Offered> products) = 0;
    virtual bool IsConnected() const = 0;
    /// Empty until connected, and for a product that the store doesn't have.
    virtual const StoreProduct* Find(const std::string& id) const = 0;
    /// Brings up the store's own payment sheet. One of the two events follows. `account` is who gets the product, and
    /// comes back with the purchase.
    virtual void Buy(const std::string& id, const std::string& account) = 0;
    virtual void Confirm(const StoreProduct& purchase) = 0;
    /// Reports all that is open again.
    virtual void ReportOpenPurchases() = 0;
    /// Not every platform brings back what was bought on another device.
    virtual bool CanRestore() const = 0;
    virtual RoutineOf<bool> Restore() = 0;
};
