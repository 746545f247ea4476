#include "backend/FindBy.h"
#include "backend/client/Authorization.h"
#include "backend/data/StoreReceipt.h"
#include "engine/describe/Description.h"
#include "localserver/economy/Loot.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/routes/Routes.h"
#include "services/store/Purchaser.h"

#include <algorithm>

// What the store was paid for, and its gift.

namespace {

constexpr char storeSource[] = "store";
constexpr int tiersWithPass = 10;

const SharedPurchasableItem& StoreProductNamed(const SharedData& data, std::string_view name) {
    const SharedPurchasableItem* item = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, name);
    Require(item && item->IsIAP(), "The store doesn't sell this", Refusal::Status::NotFound);
    return *item;
}

void GrantProduct(Call& call, const SharedPurchasableItem& item) {
    Account& me = call.Me();
    if (Purchaser::IsZestPass(item.Name))
        SeasonPass::Buy(call, me, item.Name.contains("zestpass10") ? tiersWithPass : 0);
    Loot::Grant(call, me, item, storeSource);
    me.PurchasedIaps.push_back(item.Name);
    me.LastPurchaseTime = call.now;
}

/// The game asks until it has heard that the goods are there, so each payment counts once. A repeated question is told
/// again what it has brought.
void GrantPurchase(Call& call, const std::string& product, const std::string& /*kart*/) {
    const StoreReceipt receipt = StoreReceipt::ReadSigned(call.request.body, Authorization::ReadSalt());
    Account& me = call.Me();
    Require(receipt.productId == product, "This receipt is for something else");
    Require(receipt.account == StoreReceipt::AccountOf(call.world.id, me.Id), "This receipt is somebody else's",
            Refusal::Status::Forbidden);
    Require(receipt.purchaseState == StoreReceipt::paid, "The payment hasn't come in yet", Refusal::Status::Conflict);

    const Database::Row earlier =
        call.database.Run("SELECT rewards FROM receipts WHERE id = ?", {receipt.transactionId});
    if (!earlier.empty()) {
        me.Rewards = Read<std::vector<BackendReward>>(Json::ParseOrThrow(earlier[0]));
        return;
    }
    GrantProduct(call, StoreProductNamed(call.data, product));
    call.database.Run("INSERT INTO receipts VALUES (?, ?, ?, ?, ?)",
                      {receipt.transactionId, me.Id, product, call.now.UnixMilliseconds(), Write(me.Rewards).Text()});
}

void GrantPreRegistrationGift(Call& call, const std::string& product, const std::string& /*kart*/) {
    const SharedSettings& settings = call.data.Settings;
    const std::optional<DateTime> date = DateTime::Parse(settings.PreRegRewardDate);
    Require(product == settings.PreRegRewardId && date, "This is no gift", Refusal::Status::NotFound);
    Require(call.now >= *date, "It is too early for this gift");
    Require(std::ranges::count(call.Me().PurchasedIaps, product) == 0, "This gift was taken",
            Refusal::Status::Conflict);
    Loot::Grant(call, call.Me(), StoreProductNamed(call.data, product), storeSource);
    call.Me().PurchasedIaps.push_back(product);
}

} // namespace

void AddStoreRoutes(RouteTable& routes) {
    routes.Post("/economy/purchase/{product}/{kart}", GrantPurchase);
    routes.Get("/economy/prereg/{product}/{kart}", GrantPreRegistrationGift);
}
