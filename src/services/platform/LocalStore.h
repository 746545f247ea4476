#pragma once

#include "services/platform/StoreService.h"

/// Sells the products that it is given, free and at once, and keeps its open purchases in memory. Without any, this
/// machine has no store.
class LocalStore final : public StoreService {
public:
    explicit LocalStore(std::vector<StoreProduct> products = {}) : products(std::move(products)) {}

    RoutineOf<Connection> Connect(std::vector<Offered> wanted) override;
    bool IsConnected() const override { return isConnected; }
    const StoreProduct* Find(const std::string& id) const override;
    void Buy(const std::string& id) override;
    void Confirm(const StoreProduct& purchase) override;
    void ReportOpenPurchases() override;
    bool CanRestore() const override { return false; }
    RoutineOf<bool> Restore() override { co_return false; }

private:
    std::vector<StoreProduct> products, open;
    bool isConnected = false;
    int purchaseCount = 0;
};
