/*
 * Looks up what the store sells and what the current player owns, and changes neither. Product
 * questions go to the connected store by id, and ownership is read from the `PurchasedIaps` of the
 * player's record. `GetPurchaserSegment` joins the two: it prices the owned ids through
 * `Spending`, takes the highest rule that this meets, and may then step down by one. An id that
 * the store can't find gives false or an empty text instead of a failure.
 */
#include "services/store/Purchaser.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "services/platform/Services.h"

#include <algorithm>
#include <cmath>

// What the store sells, and what the player has bought.

namespace {

/// What a player has paid, at today's prices.
struct Spending {
    Decimal total, biggest;
    int count = 0;

    explicit Spending(const User& player) {
        for (const std::string& id : player.PurchasedIaps) {
            // Ids that the store doesn't sell now add neither money nor count. This test also
            // makes sure that `Find` below gives a product.
            if (!Purchaser::IsValidProduct(id))
                continue;
            const Decimal price = Services::store->Find(id)->localPrice;
            total = total + price;
            biggest = std::max(biggest, price);
            ++count;
        }
    }

    Decimal Average() const { return count > 0 ? total / count : Decimal(); }
    // Total and count must both be reached, but one big purchase is enough by itself.
    bool Meets(const SharedPurchaserSegmentationRule& rule, Decimal unit) const {
        return (total >= unit * rule.RequiredLTVRevenue && count >= rule.RequiredPurchaseCount) ||
               biggest >= unit * rule.RequiredBiggestPurchase;
    }
};

} // namespace

bool Purchaser::IsZestPass(std::string_view productId) {
    // By prefix, so the ten-tier and the discounted ids count too.
    return productId.starts_with(ZestPassProductId);
}

bool Purchaser::IsInitialized() {
    return Services::store->IsConnected();
}

bool Purchaser::IsProductPurchased(std::string_view id) {
    return std::ranges::count(User::Me()->PurchasedIaps, id) > 0;
}

bool Purchaser::IsAnyProductPurchased(bool includePreRegistrationReward) {
    const std::string& reward = Shared::sharedData().Settings.PreRegRewardId;
    return std::ranges::any_of(User::Me()->PurchasedIaps,
                               [&](const std::string& id) { return includePreRegistrationReward || id != reward; });
}

bool Purchaser::IsValidProduct(const std::string& productId) {
    const StoreProduct* product = Services::store->Find(productId);
    return product && product->isAvailable && product->localPrice > Decimal();
}

std::string Purchaser::GetLocalPrice(const std::string& productId) {
    const StoreProduct* product = Services::store->Find(productId);
    return product ? product->localPriceText : "";
}

std::string Purchaser::GetLocalPrice(const std::string& productId, float multiplier) {
    const StoreProduct* product = Services::store->Find(productId);
    if (!product)
        return {};
    // Rounded to whole cents first, so that a float error can't push `ceil` up by one unit. Twice
    // 4.99 gives 998 cents, 9.98 goes up to 10, and less 0.01 it is 9.99.
    const double cents = std::nearbyint(product->localPrice.ToDouble() * multiplier * 100);
    const std::string number = Texts::Number(std::ceil(cents / 100) - 0.01, 2);
    const std::string sign =
        product->ownCurrencySign.empty() ? Texts::CurrencySign(product->isoCurrency) : product->ownCurrencySign;
    const std::string& text = product->localPriceText;
    // The store's own text shows the side: if it starts with a digit, the sign goes behind the
    // number.
    const bool isSignLast = !text.empty() && text[0] >= '0' && text[0] <= '9';
    return isSignLast ? number + sign : sign + number;
}

PurchaserSegment Purchaser::GetPurchaserSegment() {
    const User& me = *User::Me();
    const SharedPurchaserSegmentation& data = Shared::sharedData().PurchaserSegmentation;
    const std::vector<SharedPurchaserSegmentationRule>& rules = data.SegmentationRules;
    const StoreProduct* baseline = Services::store->Find(data.ProductInRelationToMultipliers);
    if (me.PurchasedIaps.empty() || rules.empty() || !baseline)
        return PurchaserSegment::Segment5;

    const Spending spending(me);
    // The rules count in this unit, not in money, so they hold for any currency. The divisor is
    // kept at 1 or more against a division by zero.
    const Decimal unit = baseline->localPrice / std::max(data.ProductPriceNormalizationDivisor, 1);
    const auto highest =
        std::find_if(rules.rbegin(), rules.rend(), [&](const auto& rule) { return spending.Meets(rule, unit); });
    // Searched from the end, so the last rule that is met wins. With three rules and the last one
    // met, this is 3 - 1 = 2. With none met it is -1, which is raised to 0 below.
    int index = static_cast<int>(rules.rend() - highest) - 1;
    if (index > 0) {
        const SharedPurchaserSegmentationRule& rule = rules[index];
        const double days = (Time::UtcNow() - me.LastPurchaseTime).TotalDays();
        // Either a long pause or a low average costs one step, and both together cost no more.
        // Only full days count: 29.9 are 29.
        if (std::floor(days) >= data.DaysSincePurchaseToLowerSegment ||
            spending.Average() * rule.AveragePurchaseMultiplierToLowerSegment < unit * rule.PricePoint)
            --index;
    }
    return ParseEnum<PurchaserSegment>(rules[std::max(index, 0)].Segment).value_or(PurchaserSegment::Segment5);
}
