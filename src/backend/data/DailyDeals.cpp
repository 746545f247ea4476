/*
 * Prices the daily deals from the game data and works out when they change. A deal is known by its
 * index, which is compared with the discount indices; parts are priced by rarity and number of
 * copies, driver items by rarity alone. The calendar helpers are pure functions of the moment
 * passed in, and the `Describe` methods tie the document's names to the fields.
 */
#include "backend/data/DailyDeals.h"

#include "backend/FindBy.h"
#include "backend/data/SharedData.h"
#include "engine/describe/Description.h"
#include "engine/describe/Enums.h"

int DailyDealResponse::PriceOfPart(const SharedData& data, int index) const {
    // An index outside the list throws here, before any price is worked out.
    const DailyPart& deal = PartNames.at(index);
    const SharedCarPart* part = FindBy(data.Parts, &SharedCarPart::Name, deal.PartName);
    // A part that the game data doesn't know is priced as a common one; a rarity without a price
    // makes it 0.
    const int* coins = data.Settings.Parts.RarityPrices.Find(part ? part->Rarity : Rarity::COMMON);
    const int price = coins ? *coins * deal.PartCount : 0;
    // Integer division rounds down: 3 copies at 15 coins make 45, and half of that is 22.
    if (index == PartDiscountIndex)
        return price / 2;
    return index == 0 ? 0 : price;
}

std::optional<int> DailyDealResponse::PriceOfProp(const SharedData& data, std::string_view id, Rarity rarity) const {
    const SharedPlayerSkinRarity* prices =
        FindBy(data.PlayerSkinRarities, &SharedPlayerSkinRarity::Name, EnumName(rarity));
    const int index = IndexOfProp(id);
    // Without a usual price the item can't be bought, even if it is among today's. One that isn't
    // on sale, or whose rarity has no daily price, costs the usual price.
    if (!prices || !prices->Price || index < 0 || !prices->DailyPrice)
        return prices ? prices->Price : std::nullopt;
    // The index is 0 or more here, so a `PropDiscountIndex` of -1 discounts nothing.
    return index == PropDiscountIndex ? *prices->DailyPrice / 2 : *prices->DailyPrice;
}

int DailyDealResponse::IndexOfProp(std::string_view id) const {
    const auto found = std::ranges::find(PropIDs, id);
    return found == PropIDs.end() ? -1 : int(found - PropIDs.begin());
}

bool DailyDealResponse::IsSunday(DateTime moment) {
    // Day 6 from the start is the first Sunday, as 6 % 7 is 6; day 7 gives 0, a Monday again.
    constexpr int64_t daysInWeek = 7;
    // The calendar begins with a Monday.
    return moment.ticks / TimeSpan::ticksPerDay % daysInWeek == daysInWeek - 1;
}

DateTime DailyDealResponse::OfferRotationTime(DateTime moment) {
    const DateTime newYear = DateTime::FromCalendar({.year = moment.ToCalendar().year});
    // Whole days, counted from 0 on 1 January. An even count adds one day and an odd count two: 2
    // January (1) and 3 January (2) both lead to midnight on 4 January.
    const int64_t daysSince = (moment - newYear).ticks / TimeSpan::ticksPerDay;
    return moment.Date() + TimeSpan{(daysSince % 2 + 1) * TimeSpan::ticksPerDay};
}

void DailyPart::Describe(Description<DailyPart>& d) {
    d.Field("PartName", &DailyPart::PartName);
    d.Field("PartCount", &DailyPart::PartCount);
}

void LiveOpsOffer::Describe(Description<LiveOpsOffer>& d) {
    d.Field("OfferId", &LiveOpsOffer::OfferId);
    d.Field("Segment", &LiveOpsOffer::Segment);
    d.Field("Name", &LiveOpsOffer::Name);
    d.Field("Sprite", &LiveOpsOffer::Sprite);
    d.Field("Header", &LiveOpsOffer::Header);
    d.Field("Products", &LiveOpsOffer::Products);
    d.Field("Subtitle", &LiveOpsOffer::Subtitle);
    d.Field("Repurchasable", &LiveOpsOffer::Repurchasable);
}

void DailyDealResponse::Describe(Description<DailyDealResponse>& d) {
    d.Field("EndTime", &DailyDealResponse::EndTime);
    d.Field("PropIDs", &DailyDealResponse::PropIDs);
    d.Field("PartNames", &DailyDealResponse::PartNames);
    d.Field("PartStatus", &DailyDealResponse::PartStatus);
    d.Field("PartDiscountIndex", &DailyDealResponse::PartDiscountIndex);
    d.Field("PropDiscountIndex", &DailyDealResponse::PropDiscountIndex);
    // A sum of bits: 3 says that both the items and the parts were reset.
    d.Field("ResetStatus", &DailyDealResponse::ResetStatus);
    d.Field("KartOfferKartID", &DailyDealResponse::KartOfferKartID);
    d.Field("KartOfferEndTime", &DailyDealResponse::KartOfferEndTime);
    d.Field("CurrentOffers", &DailyDealResponse::CurrentOffers);
}
