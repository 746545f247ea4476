#include "localserver/economy/Deals.h"

#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/Wallet.h"
#include "localserver/store/Transaction.h"

#include <algorithm>

namespace {

int DealCount(const Transaction& transaction) {
    const DealRules& rules = transaction.world.balance.Deals;
    return DailyDealResponse::IsSunday(transaction.now) ? rules.SundayCount : rules.Count;
}

/// So many of the list, in any order, and those that are wanted first.
template<class Item, class IsWanted>
std::vector<Item> Draw(Transaction& transaction, std::vector<Item> items, const IsWanted& isWanted) {
    transaction.random.Shuffle(items);
    std::ranges::stable_partition(items, isWanted);
    items.resize(std::min<size_t>(items.size(), DealCount(transaction)));
    return items;
}

void DrawProps(Transaction& transaction, Account& player) {
    std::vector<std::string> sold;
    for (const SharedCarPart& item : transaction.world.balance.DriverItems)
        if (DailyDealResponse().PriceOfProp(transaction.data, item.Name, item.Rarity))
            sold.push_back(item.Name);
    // The game hides the whole section when there is none, so who has all of them sees some again.
    DailyDealResponse& deals = player.hidden.deals;
    deals.PropIDs = Draw(transaction, std::move(sold), [&](const std::string& name) {
        return std::ranges::count(player.CharacterPieces, name) == 0;
    });
    deals.PropDiscountIndex = transaction.random.Int(0, int(deals.PropIDs.size()));
}

void DrawParts(Transaction& transaction, Account& player) {
    const OrderedMap<Rarity, int>& copies = transaction.world.balance.Deals.Copies;
    std::vector<SharedCarPart> sold = transaction.data.Parts;
    std::erase_if(sold, [&](const SharedCarPart& part) { return !copies.Find(part.Rarity); });
    DailyDealResponse& deals = player.hidden.deals;
    deals.PartNames.clear();
    for (const SharedCarPart& part : Draw(transaction, std::move(sold), [&](const SharedCarPart& each) {
             return Loot::IsUseful(transaction.data, player, each);
         }))
        deals.PartNames.push_back({part.Name, *copies.Find(part.Rarity)});
    // Never the first, which is free.
    deals.PartDiscountIndex = transaction.random.Int(1, int(deals.PartNames.size()));
    player.DailyPartStatus = 0;
}

/// False while the day lasts.
bool BeginDay(Transaction& transaction, Account& player) {
    const DateTime midnight = transaction.now.Date() + TimeSpan{TimeSpan::ticksPerDay};
    // A later end comes from a clock that was ahead, and would hold them up until then.
    if (player.hidden.deals.EndTime == midnight)
        return false;
    // Those of the day before stay, in case that the clock is ahead.
    DailyDealResponse& deals = player.hidden.deals;
    deals.PartStatus = player.DailyPartStatus;
    deals.ResetStatus = player.DailyResetStatus;
    std::swap(deals, player.hidden.left.deals);
    player.DailyPartStatus = deals.PartStatus;
    player.DailyResetStatus = deals.ResetStatus;
    if (deals.EndTime == midnight)
        return true;
    deals.EndTime = midnight;
    player.DailyResetStatus = 0;
    DrawProps(transaction, player);
    DrawParts(transaction, player);
    return true;
}

/// Counts the periods of two days.
int64_t OfferNumber(const Transaction& transaction) {
    return DailyDealResponse::OfferRotationTime(transaction.now).ticks / TimeSpan::ticksPerDay / 2;
}

std::vector<LiveOpsOffer> OffersFor(const Transaction& transaction, const Account& player) {
    const std::vector<SharedPurchaserSegmentationRule>& segments =
        transaction.data.PurchaserSegmentation.SegmentationRules;
    std::vector<LiveOpsOffer> offers = transaction.world.balance.LiveOffers;
    std::erase_if(offers, [&](const LiveOpsOffer& offer) {
        return player.hidden.purchaserSegment >= std::ssize(segments) ||
               offer.Segment != segments[player.hidden.purchaserSegment].Segment;
    });
    if (offers.empty())
        return {};
    LiveOpsOffer current = offers[OfferNumber(transaction) % std::ssize(offers)];
    const std::string end = DailyDealResponse::OfferRotationTime(transaction.now).Iso();
    current.OfferId = fmt::format("{}_{}", current.Name, std::string_view(end).substr(0, end.find('T')));
    return {current};
}

} // namespace

DailyDealResponse Deals::Current(Transaction& transaction, Account& player) {
    BeginDay(transaction, player);
    DailyDealResponse reply = player.hidden.deals;
    reply.PartStatus = player.DailyPartStatus;
    reply.ResetStatus = player.DailyResetStatus;
    reply.KartOfferKartID = OfferKart(transaction);
    reply.KartOfferEndTime = DailyDealResponse::OfferRotationTime(transaction.now);
    reply.CurrentOffers = OffersFor(transaction, player);
    return reply;
}

void Deals::Reset(Transaction& transaction, Account& player, const std::string& kind) {
    Require(kind == "props" || kind == "parts", "There are no such deals");
    // A new day brings what was asked for, and its own reset is still to be had.
    if (BeginDay(transaction, player))
        return;
    const int used = kind == "props" ? DailyDealResponse::propsWereReset : DailyDealResponse::partsWereReset;
    Require((player.DailyResetStatus & used) == 0, "These deals have been renewed today", Refusal::Status::Conflict);
    player.DailyResetStatus |= used;
    kind == "props" ? DrawProps(transaction, player) : DrawParts(transaction, player);
}

void Deals::BuyPart(Transaction& transaction, Account& player, int index) {
    const DailyDealResponse& deals = player.hidden.deals;
    Require(index >= 0 && index < std::ssize(deals.PartNames), "There is no such deal", Refusal::Status::NotFound);
    Require((player.DailyPartStatus >> index & 1) == 0, "This deal has been taken", Refusal::Status::Conflict);
    Wallet::Charge(player, Currency::coins, deals.PriceOfPart(transaction.data, index));
    player.DailyPartStatus |= 1 << index;
    const auto& [part, count] = deals.PartNames[index];
    Loot::Grant(transaction, player, {.max = count, .min = count, .type = "PART", .partName = part}, "dailydeal");
}

const std::string& Deals::OfferKart(const Transaction& transaction) {
    const std::vector<SharedCar>& karts = transaction.data.Cars;
    return karts.at(OfferNumber(transaction) % std::ssize(karts)).Name;
}
