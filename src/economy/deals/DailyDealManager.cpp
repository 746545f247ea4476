#include "economy/deals/DailyDealManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "economy/claims/EconomyCall.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "engine/time/Time.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"

void DailyDealManager::OnAwake() {
    Backend::OnLogin.Add(this, [this](bool) { GetCurrentDeals(); });
}

void DailyDealManager::OnFrame() {
    constexpr float secondsBetweenTries = 5;
    const bool isDue = mayBeOutdated || (LatestResponse && Time::UtcNow() >= LatestResponse->EndTime);
    if (!isDue || requestsUnderWay > 0 || !Backend::HasLoggedIn() || (secondsToNextTry -= Time::RealDelta()) > 0)
        return;
    secondsToNextTry = secondsBetweenTries;
    GetCurrentDeals();
}

const DailyDealResponse& DailyDealManager::Deals() const {
    static const DailyDealResponse none;
    return LatestResponse ? *LatestResponse : none;
}

DateTime DailyDealManager::GetOfferRotationTime() const {
    constexpr TimeSpan moment{1};
    return DailyDealResponse::OfferRotationTime(LatestResponse ? LatestResponse->EndTime - moment : Time::UtcNow());
}

bool DailyDealManager::IsSundaySale() {
    return DailyDealResponse::IsSunday(Time::UtcNow());
}

void DailyDealManager::GetCurrentDeals(Function<void()> callback) {
    if (LatestResponse && Time::UtcNow() >= LatestResponse->EndTime)
        mayBeOutdated = true;
    Backend::Instance()->GetCurrentDeals(TakeReply(std::move(callback)));
}

void DailyDealManager::Reset(const std::string& kind, bool isAllowed) {
    if (!isAllowed)
        return;
    mayBeOutdated = true;
    // An advertisement was watched for it.
    Backend::Instance()->ResetDailyDeals(kind, [take = TakeReply()](HttpRequest& reply) {
        take(reply);
        if (reply.IsError() && !reply.IsResendPending)
            EconomyCall::ShowError("ERRORPOPUP_CONTENT_VIDEO_ERROR");
    });
}

HttpCallback DailyDealManager::TakeReply(Function<void()> callback) {
    ++requestsUnderWay;
    return [self = Ref(this), callback = std::move(callback)](HttpRequest& reply) {
        if (!self || reply.IsResendPending)
            return;
        --self->requestsUnderWay;
        if (reply.IsSuccess())
            self->SetDealData(reply.Response());
        if (callback)
            callback();
    };
}

void DailyDealManager::SetDealData(std::string_view reply) {
    std::optional<DailyDealResponse> deals = JsonExtensions::ParseJson<DailyDealResponse>(reply);
    if (!deals)
        return;
    User::Me()->DailyPartStatus = deals->PartStatus;
    User::Me()->DailyResetStatus = deals->ResetStatus;
    KartSegmentOfferController::SetCurrentOfferKartID(deals->KartOfferKartID);
    LatestResponse = std::move(deals);
    mayBeOutdated = requestsUnderWay > 0 && mayBeOutdated;
    OnDealsChanged.Raise();
}

bool DailyDealManager::CanResetProps() const {
    return (User::Me()->DailyResetStatus & DailyDealResponse::propsWereReset) == 0;
}

bool DailyDealManager::CanResetParts() const {
    return (User::Me()->DailyResetStatus & DailyDealResponse::partsWereReset) == 0;
}

bool DailyDealManager::HasPurchasedPartIndex(int index) const {
    return (User::Me()->DailyPartStatus >> index & 1) != 0;
}

Ref<PartDef> DailyDealManager::GetOfferIndexPart(int index) const {
    return PartHelper::Instance()->GetPart(DailyPartDeals().at(index).PartName);
}

int DailyDealManager::GetDailyPartPrice(int index) const {
    return Deals().PriceOfPart(Shared::sharedData(), index);
}

std::optional<int> DailyDealManager::GetPropPrice(std::string_view propId, Rarity rarity) const {
    return Deals().PriceOfProp(Shared::sharedData(), propId, rarity);
}

void DailyDealManager::PurchaseDailyDeal(std::string_view purchasableId, HttpCallback callback) const {
    const int index = purchasableId.back() - '0';
    if (purchasableId.contains("part"))
        Backend::Instance()->PurchaseRotatingPart(index, std::move(callback));
    else
        Backend::Instance()->PurchaseSkin(DailyPropIDs().at(index), std::move(callback));
}
