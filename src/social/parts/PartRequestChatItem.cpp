/*
 * Shows a part request in the chat and lets the player give copies to it. A tap is counted in
 * queuedDonations at once and shown by Refresh, while SendLater gathers taps and Send passes them
 * on as one batch. OnAnswer takes the batch off both counters again, whether it was accepted or
 * not. Until then every limit is reckoned as the record plus queuedDonations, and inFlight never
 * exceeds queuedDonations.
 */
#include "social/parts/PartRequestChatItem.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "social/clans/ClanHelper.h"
#include "social/clans/ClanManager.h"
#include "social/profile/NameColorer.h"
#include "startup/assets/CommonAssetManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Empty while it counts.
Ref<CurrencyHelper> FreeCoinCounter() {
    const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance();
    // Null as well where there are no counters at all, so both callers check before they animate
    // anything.
    const Ref<CurrencyHelper> coins = counters ? counters->CoinCurrencyHelper() : nullptr;
    return coins && !coins->IsAnimating() ? coins : nullptr;
}

} // namespace

void PartRequestChatItem::Describe(Description<PartRequestChatItem>& d) {
    using Self = PartRequestChatItem;
    d.Field("requesterName", &Self::requesterName, Mark::Required);
    d.Field("partName", &Self::partName, Mark::Required);
    d.Field("rarityName", &Self::rarityName, Mark::Required);
    d.Field("ownedText", &Self::ownedText, Mark::Required);
    d.Field("requesterRole", &Self::requesterRole, Mark::Required);
    d.Field("progressText", &Self::progressText, Mark::Required);
    d.Field("ageText", &Self::ageText, Mark::Required);
    d.Field("buttonCaption", &Self::buttonCaption, Mark::Required);
    d.Field("partIcon", &Self::partIcon, Mark::Required);
    d.Field("rarityBackground", &Self::rarityBackground, Mark::Required);
    d.Field("progressBar", &Self::progressBar, Mark::Required);
    d.Field("buttonImage", &Self::buttonImage, Mark::Required);
    d.Field("donateButton", &Self::donateButton, Mark::Required);
    d.Field("lockMaterial", &Self::lockMaterial);
    d.Field("nameColorer", &Self::nameColorer, Mark::Required);
    d.Field("rewardIcon", &Self::rewardIcon, Mark::Required);
    d.Method("DonatePressed", &Self::DonatePressed);
}

bool PartRequestChatItem::Initialize(const PartRequest& request) {
    const Ref<PartDef> part = PartHelper::Instance()->GetPart(request.PartId);
    // Leaves before anything is stored, so a fresh item keeps the id 0 and Refresh goes on
    // ignoring it.
    if (!part)
        return false;
    partRequest = request;
    const std::shared_ptr<User> me = User::Me();
    const RarityData& look = CommonAssetManager::Instance()->LookOf(part->Rarity);
    // Depends on the giver's trophies, not on the requester's.
    donateLimit = Shared::sharedData().PartRequestSettings.GetDonateLimit(part->Rarity, me->SkillRating);
    // Nobody can give to their own request.
    donateButton->object->SetActive(request.UserId != me->Id);

    requesterName->SetText(request.UserName);
    requesterRole->SetText(ClanHelper::GetClanMemberStatusTranslation(request.UserId));
    // The requester may not be found among the members; the name then keeps the colour it has.
    if (const ClanMember* member = ClanHelper::GetClanMember(request.UserId))
        nameColorer->RefreshColor(member->PublicUser.ToUser());
    ageText->SetText(ClanManager::TimeSince(request.CreatedAt));
    partName->SetText(part->GetFriendlyName());
    partIcon->SetSprite(part->Icon);
    rarityName->SetText(look.RarityText());
    rarityName->SetColor(look.Color);
    rarityBackground->SetSprite(look.BackgroundSprite);
    // Needs partRequest and donateLimit, so it comes after both are set.
    Refresh();
    return true;
}

void PartRequestChatItem::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &PartRequestChatItem::Refresh);
}

/// Who leaves the chat right after a tap has given all the same.
void PartRequestChatItem::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &PartRequestChatItem::Refresh);
    Send();
}

void PartRequestChatItem::Refresh() {
    // Backend updates can arrive from OnEnable on, before Initialize has supplied a request.
    if (partRequest.Id == 0)
        return;
    const BackendPart* own = User::Me()->GetPart(partRequest.PartId);
    const PartUpgradePrice* price = own ? own->NextUpgradePrice() : nullptr;
    ownPartCount = own ? own->Count : 0;
    // A part the player owns but can't upgrade further has no next price. A part that isn't owned
    // has none either, but doesn't count as finished.
    isOwnPartMaxLevel = own && !price;
    ownedText->SetText(isOwnPartMaxLevel
                           ? Texts::Of("GARAGE_UPGRADE_MAX")
                           : fmt::format("<size=130%>{}</size>/{}", SpareCopies(), price ? price->parts : 0));

    // Taps show at once: with 4 of 10 given and 2 queued it reads 6/10. The cap keeps text and bar
    // from passing Max.
    const int progress = std::min(partRequest.Progress + queuedDonations, partRequest.Max);
    progressText->SetText(fmt::format("{}/{}", progress, partRequest.Max));
    // A request with a Max of 0 counts as full, which also avoids the division by zero.
    progressBar->SetFill(partRequest.Max > 0 ? float(progress) / float(partRequest.Max) : 1);
    buttonCaption->SetText(Texts::Of(isOwnPartMaxLevel ? "BUTTON_FREE" : "TEAM_PART_REQUEST_DONATE"));
    // Only the look changes. The button still takes taps, so that DonatePressed can explain what
    // is wrong.
    buttonImage->SetMaterial(CanDonate() ? nullptr : lockMaterial);
}

int PartRequestChatItem::SpareCopies() const {
    // The player's record doesn't know of the queued taps yet: 5 copies and 2 taps leave 3. It
    // never falls below 0.
    return std::max(ownPartCount - queuedDonations, 0);
}

int PartRequestChatItem::GetAmountDonated() const {
    // The list holds the giver's id once for each copy, so an id that is in it three times stands
    // for three copies.
    return partRequest.UserDonations ? int(std::ranges::count(*partRequest.UserDonations, User::Me()->Id)) : 0;
}

bool PartRequestChatItem::CanDonate() const {
    // Queued taps count against the limit and the request alike. With a limit of 5, 3 given and 1
    // queued, one more tap passes and the next doesn't. At the part's highest level the spare
    // copies don't matter.
    return GetAmountDonated() + queuedDonations < donateLimit && (isOwnPartMaxLevel || SpareCopies() > 0) &&
           partRequest.Progress + queuedDonations < partRequest.Max;
}

void PartRequestChatItem::DonatePressed() {
    const auto hint = [](const std::string& text) { ToolTipManager::Instance()->OpenToolTip(text); };
    // The two cases with an explanation come first; a request that is already full falls through
    // to CanDonate and is passed over silently.
    if (!isOwnPartMaxLevel && SpareCopies() < 1)
        return hint(Texts::Of("ERRORPOPUP_UPGRADE_PARTS"));
    if (GetAmountDonated() + queuedDonations >= donateLimit)
        return hint(Texts::Format(Texts::Of("TEAM_DONATE_LIMIT_TOOLTIP"), donateLimit));
    if (!CanDonate())
        return;
    ShowCoins();
    ++queuedDonations;
    Refresh();
    // Ending the earlier wait first leaves a single routine, so quick taps end up in one batch.
    batching.Stop();
    batching = Start(SendLater());
}

/// The counter itself changes with the answer.
void PartRequestChatItem::ShowCoins() {
    const Ref<CurrencyHelper> coins = FreeCoinCounter();
    // While the counter is busy a further tap shows no coins, but it is queued all the same.
    if (!coins)
        return;
    coins->CacheCurrencyCount(coins->Balance());
    coins->SetNewCurrencies(coins->Balance() + PartRequest::coinsPerCopy);
    coins->AddToChestItemHelperList(rewardIcon);
    coins->ExecuteAnimation(false);
}

/// Each tap begins the wait anew, and no batch goes out before the last one was answered.
Routine PartRequestChatItem::SendLater() {
    co_await Seconds(1);
    co_await RealSeconds(1);
    // OnAnswer brings inFlight back to 0, also after a refusal, so a failed batch doesn't hold up
    // the next.
    co_await Until([this] { return inFlight == 0; });
    Send();
}

void PartRequestChatItem::Send() {
    // With 5 queued and 3 of them under way, 2 go out. OnDisable calls this without waiting for
    // the last answer, and the subtraction keeps copies from being sent twice.
    const int copies = queuedDonations - inFlight;
    if (copies <= 0)
        return;
    inFlight += copies;
    // The size of the batch is kept with the answer because more taps may be queued by then. While
    // a resend is pending both counters stay as they are.
    const auto answer = [self = Ref(this), copies](const HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->OnAnswer(copies, reply.IsSuccess());
    };
    ClanManager::Instance()->DonateParts(partRequest, copies, answer);
}

/// Taps that came meanwhile go out with the next batch.
void PartRequestChatItem::OnAnswer(int copies, bool isAccepted) {
    inFlight -= copies;
    queuedDonations -= copies;
    // After a refusal the taps vanish from the shown progress here, and the copies count as spare
    // again.
    Refresh();
    if (isAccepted)
        CountCoins(copies);
}

/// The coins have come with the answer's record, and the counter hasn't shown them yet.
void PartRequestChatItem::CountCoins(int copies) {
    constexpr float secondsOfCounting = 0.5f;
    const Ref<CurrencyHelper> coins = FreeCoinCounter();
    if (!coins)
        return;
    // Starts below the balance by what the batch earned, three times coinsPerCopy for 3 copies,
    // and counts up to the balance itself.
    coins->CacheCurrencyCount(coins->Balance() - PartRequest::coinsPerCopy * copies);
    coins->SetNewCurrencies(coins->Balance());
    coins->InitializeAnimation();
    coins->ExecuteCounterAnimation(secondsOfCounting);
}
