#pragma once

#include "backend/client/HttpRequest.h"
#include "backend/data/DailyDeals.h"
#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/base/Function.h"

class PartDef;

/// Knows the deals of the day: items for the driver, which cost gems, and parts, which cost coins. It asks for them at
/// every login and when the day is over, since deals are bought by their index: what an index stands for must never
/// change under a tile that still shows the old deal.
class DailyDealManager : public SingletonBehaviour<DailyDealManager> {
public:
    /// A reply has replaced them.
    static inline Event<> OnDealsChanged;

    /// Nothing before the first reply.
    std::optional<DailyDealResponse> LatestResponse;

    const std::vector<std::string>& DailyPropIDs() const { return Deals().PropIDs; }
    const std::vector<DailyPart>& DailyPartDeals() const { return Deals().PartNames; }
    const std::vector<LiveOpsOffer>& CurrentOffers() const { return Deals().CurrentOffers; }
    int DiscountPartIndex() const { return Deals().PartDiscountIndex; }
    int DiscountPropIndex() const { return Deals().PropDiscountIndex; }
    DateTime DailyRefreshTime() const { return Deals().EndTime; }
    DateTime KartOfferEndTime() const { return Deals().KartOfferEndTime; }
    /// When the `CurrentOffers` end. Until the next reply they stay there all the same.
    DateTime GetOfferRotationTime() const;
    static bool IsSundaySale();

    /// `callback` runs after the last attempt, whatever its outcome.
    void GetCurrentDeals(Function<void()> callback = {});
    /// New deals of one kind, once a day.
    void ResetProps() { Reset("props", CanResetProps()); }
    void ResetParts() { Reset("parts", CanResetParts()); }
    bool CanResetProps() const;
    bool CanResetParts() const;

    /// False while the backend may have other deals by now than those that are known here.
    bool AreDealsCertain() const { return !mayBeOutdated; }
    bool HasPurchasedPartIndex(int index) const;
    /// Somebody has yet to take today's free part.
    bool HasFreePart() const { return !DailyPartDeals().empty() && !HasPurchasedPartIndex(0); }
    /// -1 if it isn't on sale today.
    int GetDailyPropIndex(std::string_view propId) const { return Deals().IndexOfProp(propId); }
    int GetPartGainAmount(int index) const { return DailyPartDeals().at(index).PartCount; }
    /// Empty for a part that this version of the game lacks.
    Ref<PartDef> GetOfferIndexPart(int index) const;
    /// In coins.
    int GetDailyPartPrice(int index) const;
    /// In gems, for any item of the driver. Nothing if it can't be bought.
    std::optional<int> GetPropPrice(std::string_view propId, Rarity rarity) const;
    /// `purchasableId` is "dailypart" or "dailyprop" with the deal's index. One that doesn't exist throws.
    void PurchaseDailyDeal(std::string_view purchasableId, HttpCallback callback) const;

    void OnAwake() override;
    void OnFrame() override;

private:
    const DailyDealResponse& Deals() const;
    void Reset(const std::string& kind, bool isAllowed);
    HttpCallback TakeReply(Function<void()> callback = {});
    void SetDealData(std::string_view reply);

    int requestsUnderWay = 0;
    bool mayBeOutdated = false;
    float secondsToNextTry = 0;
};
