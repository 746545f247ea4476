#include "backend/FindBy.h"
#include "backend/data/Currency.h"
#include "engine/describe/Description.h"
#include "engine/describe/Enums.h"
#include "localserver/economy/Deals.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/economy/Wallet.h"
#include "localserver/routes/Routes.h"

#include <algorithm>

namespace {

constexpr char purchaseSource[] = "purchase";

const SharedPurchasableItem& ItemForSale(const SharedData& data, std::string_view name) {
    const SharedPurchasableItem* item = FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, name);
    // What costs nothing here is sold in another way: for money, for a video, or as a deal of the day.
    Require(item && !item->prices.empty() &&
                std::ranges::none_of(item->prices, [](const auto& price) { return price.amount <= 0; }),
            "This is not for sale");
    return *item;
}

void Charge(Account& player, const SharedPurchasableItem& item) {
    for (const SharedPurchasableItemPrice& price : item.prices)
        Wallet::Charge(player, price.currency, price.amount);
}

Json CurrentDeals(Call& call) {
    return Write(Deals::Current(call, call.Me()));
}

Json ResetDeals(Call& call, const std::string& kind) {
    Deals::Reset(call, call.Me(), kind);
    return CurrentDeals(call);
}

void BuyDailyPart(Call& call, int index) {
    Deals::BuyPart(call, call.Me(), index);
}

/// What has rewards goes to the player, and so the selected kart doesn't matter.
void BuyItem(Call& call, const std::string& name, const std::string& /*kart*/) {
    const SharedPurchasableItem& item = ItemForSale(call.data, name);
    Require(!item.rewards.empty(), "This is not for sale");
    Charge(call.Me(), item);
    Loot::Grant(call, call.Me(), item, purchaseSource);
}

/// The price is rounded down, but never to nothing.
void BuyCoins(Call& call, int amount) {
    const int coinsPerGem = call.data.Settings.CoinsToGemRatio;
    Require(amount > 0 && coinsPerGem > 0, "These coins are not for sale");
    Wallet::Charge(call.Me(), Currency::gems, std::max(amount / coinsPerGem, 1));
    Wallet::Credit(call.Me(), Currency::coins, amount);
    call.Me().Rewards = {{RewardType::CURRENCY, Currency::coins, purchaseSource, amount}};
}

/// Every item that chests can hold is sold, too, if its rarity has a price.
void BuyDriverItem(Call& call, const std::string& name) {
    const SharedCarPart* item = FindBy(call.world.balance.DriverItems, &SharedCarPart::Name, name);
    const std::optional<int> price =
        item ? call.Me().hidden.deals.PriceOfProp(call.data, name, item->Rarity) : std::nullopt;
    Require(price.has_value(), "This item is not for sale");
    Require(std::ranges::count(call.Me().CharacterPieces, name) == 0, "This item is owned already");
    Wallet::Charge(call.Me(), Currency::gems, *price);
    call.Me().CharacterPieces.push_back(name);
    call.Me().Rewards = {{RewardType::SKIN, name, purchaseSource, 1}};
}

/// Gives the tokens that are missing to the next tier of the season's pass.
void SkipPassTier(Call& call, int season) {
    Require(season == SeasonCalendar::Current(call).number, "This season's pass has ended", Refusal::Status::Conflict);
    const SharedZestPassSeason pass = call.world.PassOf(season);
    int& tokens = call.Me().Balance(Currency::passTokens);
    const auto next = std::ranges::find_if(
        pass.Rewards, [&](const SharedZestPassReward& tier) { return tier.TokensRequired > tokens; });
    Require(next != pass.Rewards.end(), "The last tier has been reached", Refusal::Status::Conflict);
    Charge(call.Me(), ItemForSale(call.data, "zestpassTierSkip"));
    tokens = next->TokensRequired;
}

} // namespace

void AddShopRoutes(RouteTable& routes) {
    routes.Get("/economy/dailydeal/currentdeals", CurrentDeals);
    routes.Get("/economy/dailydeal/currentdeals/reset/{kind}", ResetDeals);
    routes.Get("/economy/rotatingpart/{index}", BuyDailyPart);
    routes.Get("/economy/purchase/{item}/{kart}", BuyItem);
    routes.Get("/economy/purchase/coins/{amount}", BuyCoins);
    routes.Get("/economy/purchase/skin/{item}", BuyDriverItem);
    routes.Get("/economy/purchase/zestpass/{season}/skip", SkipPassTier);
}
