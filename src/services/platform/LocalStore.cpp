#include "services/platform/LocalStore.h"

#include <algorithm>

RoutineOf<StoreService::Connection> LocalStore::Connect(std::vector<Offered> wanted) {
    co_await NextFrame();
    if (products.empty())
        co_return Connection::PurchasingUnavailable;
    std::erase_if(products, [&](const StoreProduct& product) {
        return std::ranges::find(wanted, product.id, &Offered::id) == wanted.end();
    });
    isConnected = !products.empty();
    if (!isConnected)
        co_return Connection::NoProductsAvailable;
    ReportOpenPurchases();
    co_return Connection::Connected;
}

const StoreProduct* LocalStore::Find(const std::string& id) const {
    const auto found = std::ranges::find(products, id, &StoreProduct::id);
    return isConnected && found != products.end() ? &*found : nullptr;
}

void LocalStore::Buy(const std::string& id) {
    const StoreProduct* product = Find(id);
    if (!product)
        return purchaseFailed.Raise({.id = id}, Failure::ProductUnavailable);
    StoreProduct purchase = *product;
    purchase.transactionId = std::to_string(++purchaseCount);
    purchase.receipt = R"({"Payload": "{\"json\": \"{\\\"purchaseState\\\": 0}\"}"})";
    open.push_back(purchase);
    purchased.Raise(purchase);
}

void LocalStore::Confirm(const StoreProduct& purchase) {
    std::erase_if(open, [&](const StoreProduct& each) { return each.transactionId == purchase.transactionId; });
}

void LocalStore::ReportOpenPurchases() {
    // A listener may confirm at once.
    for (const StoreProduct& purchase : std::vector(open))
        purchased.Raise(purchase);
}
