#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"
#include "services/platform/StoreService.h"

#include <filesystem>
#include <map>

/// Sells for pocket money, which it hands out itself: some at the start, and some more each week. A file may ask for a
/// try; each member may be missing, and so may the file:
///
///     {"declines": true, "secondsToPay": 60, "hasPreRegistered": true}
class LocalStore final : public StoreService, public std::enable_shared_from_this<LocalStore> {
public:
    struct Trial {
        bool declines = false;
        /// So long is a payment on its way.
        double secondsToPay = 0;
        /// Reports the gift for who wanted the game before it was out.
        bool hasPreRegistered = false;
    };

    /// Paid for, and not confirmed yet.
    struct Order {
        std::string id, product, account;
        /// When the payment has come in.
        DateTime paid;

        static void Describe(Description<Order>& d);
    };

    /// Money and orders are stored in one piece, so that no payment is without its order.
    struct Purse {
        static constexpr int firstMoney = 3;

        Decimal money = firstMoney;
        DateTime nextMoney;
        std::vector<Order> orders;

        static void Describe(Description<Purse>& d);
    };

    LocalStore() : LocalStore(Trial()) {}
    explicit LocalStore(Trial trial);
    explicit LocalStore(const std::filesystem::path& trialFile);

    RoutineOf<Connection> Connect(std::vector<Offered> wanted) override;
    bool IsConnected() const override { return !products.empty(); }
    const StoreProduct* Find(const std::string& id) const override;
    void Buy(const std::string& id, const std::string& account) override;
    void Confirm(const StoreProduct& purchase) override;
    void ReportOpenPurchases() override;
    bool CanRestore() const override { return false; }
    RoutineOf<bool> Restore() override { co_return false; }

    /// With a sign of its own: it must look like no real money.
    static std::string PriceText(Decimal price);
    /// As it is stored, with what has been put in since.
    static Purse OpenPurse();

private:
    void Pay(const StoreProduct& product, const std::string& account);
    void Report(const Order& order);

    static inline const std::string sign = R"(<sprite="money" index=0>)";

    const Trial trial;
    /// With prices in the language of the last look.
    mutable std::map<std::string, StoreProduct> products;
};
