/*
 * Plays a shop on this machine: prices come from a content file, and money and open orders from
 * one entry in the settings. Connect must come first, since Find and Buy know just the products
 * that it has filled in. Buy shows a PaySheet, whose yes leads to Pay; Pay stores the order and
 * reports it through the purchased event, and Confirm takes it out again. The purse isn't kept in
 * the object but read afresh through OpenPurse.
 */
#include "services/platform/LocalStore.h"

#include "backend/client/Authorization.h"
#include "backend/data/StoreReceipt.h"
#include "engine/base/Files.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/program/Program.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "services/store/PaySheet.h"

#include <algorithm>

namespace {

constexpr std::string_view purseKey = "pocket-money";
constexpr TimeSpan week{7 * TimeSpan::ticksPerDay};
const Decimal weeklyMoney = *Decimal::Parse("1.25");

// A missing file is read as {}, and a text that doesn't parse ends as an empty object, so a bad
// file doesn't keep the store from being made.
LocalStore::Trial ReadStoreTrial(const std::filesystem::path& file) {
    const Json wanted = Json::Parse(Files::ReadText(file).value_or("{}"), file.string()).value_or(Json::Object());
    return {.declines = wanted.Get<bool>("declines"),
            .secondsToPay = wanted.Get<double>("secondsToPay"),
            .hasPreRegistered = wanted.Get<bool>("hasPreRegistered")};
}

/// Leaves the purse as it was if it can't be written.
bool Save(const LocalStore::Purse& purse) {
    const std::string before = Settings::Text(purseKey, "{}");
    Settings::Set(purseKey, Write(purse).Text());
    if (Settings::Save())
        return true;
    // The old text goes back, or the next OpenPurse would show money spent that was never written.
    Settings::Set(purseKey, before);
    return false;
}

// For a price of 4.99 and 3 in the purse it names 1.99 as missing. The wait is until the next
// weekly money, which need not be enough for the price.
std::string TellWhatIsMissing(const LocalStore::Purse& purse, Decimal price) {
    const double wait = (purse.nextMoney - Time::UtcNow()).TotalSeconds();
    return Texts::Format(Texts::Of("PAY_SHORT"), LocalStore::PriceText(price - purse.money),
                         LocalStore::PriceText(weeklyMoney), NetUtils::HumanTimeAgo(static_cast<float>(wait)));
}

} // namespace

void LocalStore::Order::Describe(Description<Order>& d) {
    // These names are the keys in the stored purse; a renamed one wouldn't find what an earlier
    // run has written.
    d.Field("id", &Order::id);
    d.Field("product", &Order::product);
    d.Field("account", &Order::account);
    d.Field("paid", &Order::paid);
}

void LocalStore::Purse::Describe(Description<Purse>& d) {
    d.Field("money", &Purse::money);
    d.Field("nextMoney", &Purse::nextMoney);
    d.Field("orders", &Purse::orders);
}

LocalStore::LocalStore(Trial trial) : trial(trial) {}

LocalStore::LocalStore(const std::filesystem::path& trialFile) : LocalStore(ReadStoreTrial(trialFile)) {}

std::string LocalStore::PriceText(Decimal price) {
    return sign + Texts::Number(price.ToDouble(), 2);
}

LocalStore::Purse LocalStore::OpenPurse() {
    constexpr TimeSpan year{365 * TimeSpan::ticksPerDay};
    const DateTime now = Time::UtcNow();
    // A first run finds nothing stored and keeps this: the first money, and the next in a week.
    Purse purse{.nextMoney = now + week};
    if (const std::optional<Json> stored = Json::Parse(Settings::Text(purseKey, "{}"), purseKey))
        ReadInto(purse, *stored);
    // A clock that was wrong for a while neither makes the player rich nor keeps them waiting.
    purse.nextMoney = std::clamp(purse.nextMoney, now - year, now + week);
    // Pays once for each week begun since. If money was due 10 days ago, it pays for then and for
    // 3 days ago, 2.50 in all, and the next is due in 4 days. After the clamp to a year there are
    // at most 53 payments. Nothing is stored here: until somebody saves the purse, each call works
    // out the same weeks again from the stored date.
    for (; purse.nextMoney <= now; purse.nextMoney = purse.nextMoney + week)
        purse.money = purse.money + weeklyMoney;
    return purse;
}

RoutineOf<StoreService::Connection> LocalStore::Connect(std::vector<Offered> wanted) {
    co_await NextFrame();
    const auto prices = Read<std::map<std::string, Decimal>>(Content::ReadJson("Backend/StorePrices.json"));
    // A product without a price in the file is left out, so Find returns null for it and Buy fails
    // with ProductUnavailable.
    for (const Offered& each : wanted)
        if (const auto price = prices.find(each.id); price != prices.end())
            products[each.id] = {.id = each.id,
                                 .storeSpecificId = each.id,
                                 .isConsumable = each.isConsumable,
                                 .localPrice = price->second,
                                 .isoCurrency = "XXX",
                                 .ownCurrencySign = sign};
    if (products.empty())
        co_return Connection::NoProductsAvailable;
    // The weeks count from the first day on.
    Save(OpenPurse());
    // The products are filled in by now, which Report needs. Whoever listens to purchased hears of
    // open orders before the caller of Connect gets its answer.
    ReportOpenPurchases();
    // A price of zero marks the gift. It is no order in the purse, so Confirm finds nothing to
    // remove for it.
    for (const auto& [id, product] : products)
        if (trial.hasPreRegistered && product.localPrice == Decimal())
            Report({.id = "gift", .product = id});
    co_return Connection::Connected;
}

const StoreProduct* LocalStore::Find(const std::string& id) const {
    const auto found = products.find(id);
    if (found == products.end())
        return nullptr;
    // The player may have changed the language.
    found->second.localPriceText = PriceText(found->second.localPrice);
    // Points into the map, whose entries stay in place, but a later Find may rewrite the price
    // text.
    return &found->second;
}

void LocalStore::Buy(const std::string& id, const std::string& account) {
    const StoreProduct* product = Find(id);
    if (!product)
        return purchaseFailed.Raise({.id = id}, Failure::ProductUnavailable);
    const Purse purse = OpenPurse();
    // Holds if the player could pay and closes the sheet. With a reason set the sheet has no pay
    // button, so its answer is no and the refusal chosen below is raised.
    Failure refusal = Failure::UserCancelled;
    std::string reason;
    if (std::ranges::any_of(purse.orders,
                            [&](const Order& each) { return each.product == id && each.account == account; })) {
        refusal = Failure::ExistingPurchasePending;
        reason = Texts::Of("PAY_ORDERED");
    } else if (purse.money < product->localPrice) {
        refusal = Failure::PaymentDeclined;
        reason = TellWhatIsMissing(purse, product->localPrice);
    }
    // The sheet may stay open for long, so it gets a copy of the product and a share in the store
    // itself.
    const auto onAnswer = [self = shared_from_this(), product = *product, account, refusal](bool pays) {
        if (pays)
            self->Pay(product, account);
        else
            self->purchaseFailed.Raise(product, refusal);
    };
    // The sheet has dropped the callback if it didn't open, so this is the one event that follows.
    if (!PaySheet::Open({id, product->localPriceText, PriceText(purse.money), reason}, onAnswer))
        purchaseFailed.Raise(*product, Failure::ExistingPurchasePending);
}

void LocalStore::Pay(const StoreProduct& product, const std::string& account) {
    Purse purse = OpenPurse();
    const Order order{Codes::NewUuid(), product.id, account, Time::UtcNow().AddSeconds(trial.secondsToPay)};
    purse.money = purse.money - product.localPrice;
    purse.orders.push_back(order);
    // Save comes last, so that a declined payment writes nothing. With 3 in the purse and a price
    // of 4.99 the rest is -1.99, and it is declined too.
    const bool isPaid = !trial.declines && purse.money >= Decimal() && Save(purse);
    // OpenPurse reads what is stored: the new sum after a payment, the old one after a refusal. A
    // payment that comes in at once needs no second sheet.
    if (!isPaid || trial.secondsToPay > 0)
        PaySheet::Open({product.id, product.localPriceText, PriceText(OpenPurse().money),
                        Texts::Of(isPaid ? "PAY_LATER" : "PAY_DECLINED")});
    if (isPaid)
        Report(order);
    else
        purchaseFailed.Raise(product, Failure::PaymentDeclined);
}

void LocalStore::Confirm(const StoreProduct& purchase) {
    Purse purse = OpenPurse();
    // The transaction id is the order's id. Until it is erased here, the order is reported again
    // by each ReportOpenPurchases, also after a restart.
    if (std::erase_if(purse.orders, [&](const Order& each) { return each.id == purchase.transactionId; }) > 0)
        Save(purse);
}

void LocalStore::ReportOpenPurchases() {
    for (const Order& order : OpenPurse().orders)
        Report(order);
}

/// One whose payment is still on its way is reported again once it has come in.
void LocalStore::Report(const Order& order) {
    const StoreProduct* product = Find(order.product);
    // An order can outlast its product's place in the price file; then its id is all that is
    // known.
    StoreProduct purchase = product ? *product : StoreProduct{.id = order.product};
    const bool isPaid = order.paid <= Time::UtcNow();
    const StoreReceipt receipt{order.id, order.product, order.account,
                               isPaid ? StoreReceipt::paid : StoreReceipt::pending};
    purchase.receipt = receipt.SignedText(Authorization::ReadSalt());
    purchase.transactionId = order.id;
    purchase.account = order.account;
    purchased.Raise(purchase);
    // With secondsToPay at 60 the first report has a pending receipt, and a minute later a second
    // one says paid. The routine holds its own copy of the order, as the caller's list is gone by
    // then.
    if (!isPaid)
        Program::Start([self = shared_from_this(), order]() -> Routine {
            co_await Until([&] { return order.paid <= Time::UtcNow(); });
            self->Report(order);
        });
}
