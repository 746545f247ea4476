#pragma once

#include "backend/data/Rarity.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct SharedData;

/// Copies of one kart part that are sold together.
struct DailyPart {
    std::string PartName;
    int PartCount = 0;

    static void Describe(Description<DailyPart>& d);
};

/// Store products that are on offer for a short time, for the players of one purchaser segment.
struct LiveOpsOffer {
    /// Another one each time that the offer comes.
    std::string OfferId;
    std::string Segment;
    std::string Name;
    std::string Sprite;
    std::string Header;
    std::vector<std::string> Products;
    std::string Subtitle;
    bool Repurchasable = false;

    static void Describe(Description<LiveOpsOffer>& d);
};

/// What is on sale today: the backend draws it for each player. Deals are bought by their index. The prices are worked
/// out here for both sides, so that what a tile shows is what is charged.
struct DailyDealResponse {
    DateTime EndTime;
    /// Items for the driver.
    std::vector<std::string> PropIDs;
    std::vector<DailyPart> PartNames;
    /// The bit of each part that has been bought.
    int PartStatus = 0;
    /// These two cost half.
    int PartDiscountIndex = 0;
    int PropDiscountIndex = -1;
    int ResetStatus = 0;
    std::string KartOfferKartID;
    DateTime KartOfferEndTime;
    std::vector<LiveOpsOffer> CurrentOffers;

    /// The bits of `ResetStatus`.
    static constexpr int propsWereReset = 1, partsWereReset = 2;

    /// In coins. The first part costs nothing.
    int PriceOfPart(const SharedData& data, int index) const;
    /// In gems, for any item of that rarity: one on sale today is cheaper. Nothing if it can't be bought.
    std::optional<int> PriceOfProp(const SharedData& data, std::string_view id, Rarity rarity) const;
    /// -1 if it isn't on sale today.
    int IndexOfProp(std::string_view id) const;

    /// On Sundays there are twice as many deals.
    static bool IsSunday(DateTime moment);
    /// When the offers of that moment end: at the beginning of an even day of the year, or at New Year.
    static DateTime OfferRotationTime(DateTime moment);

    static void Describe(Description<DailyDealResponse>& d);
};
