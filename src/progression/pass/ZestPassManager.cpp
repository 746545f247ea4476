#include "progression/pass/ZestPassManager.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Strings.h"
#include "engine/math/Math.h"
#include "engine/render/Sprite.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/pass/ZestPassPopupHelper.h"
#include "progression/pass/ZestPassPurchaseMenuController.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "services/notifications/LocalNotificationSender.h"
#include "services/store/Purchaser.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

/// 0 is a count that tokens may fly in from.
constexpr int notCachedYet = -1;

struct RunningSeason {
    int Season = 0;

    static void Describe(Description<RunningSeason>& d) { d.Field("Season", &RunningSeason::Season); }
};

/// The pictures are large, and only one season's are ever shown: they are loaded when they are asked for.
Ref<Sprite> FindLook(std::string_view name) {
    for (const std::string& path : Content::List("Ui/Pass"))
        if (EqualsIgnoringCase(Content::NameOf(path), name))
            return Assets::Load<Sprite>(path);
    return {};
}

Color ReadColor(const std::string& text, std::string_view kind) {
    if (const std::optional<Color> color = Color::Parse(text))
        return *color;
    Log::Error(fmt::format("Invalid {} color hex in shared for current Zest Pass", kind));
    return Color::white;
}

std::string EmoteIn(const std::string& chestName) {
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    const SharedChestDrop* drop = chest ? chest->TryFindDropOfType("emote") : nullptr;
    return drop ? drop->emoteName : "";
}

} // namespace

void ZestPassManager::NameGradient::Describe(Description<NameGradient>& d) {
    d.Field("top", &NameGradient::top);
    d.Field("bottom", &NameGradient::bottom);
}

float ZestPassManager::Stretch::ShareOf(int tokens) const {
    return InverseLerp(start, end, tokens);
}

std::string ZestPassManager::Stretch::TextOf(int tokens) const {
    return fmt::format("{}/{}", tokens - start, end - start);
}

void ZestPassManager::Describe(Description<ZestPassManager>& d) {
    d.Field("nameGradient", &ZestPassManager::nameGradient);
}

bool ZestPassManager::IsZestPassActive() {
    return IsZestPassActive(*User::Me());
}

bool ZestPassManager::IsZestPassActive(const User& user) {
    return user.ZestPassActive;
}

void ZestPassManager::OnAwake() {
    User::CachedEarnedZestPassTokens = notCachedYet;
    Backend::OnLogin.Add(this, &ZestPassManager::Init);
}

void ZestPassManager::OnEnable() {
    RaceController::OnRaceEnd.Add(this, &ZestPassManager::EnableTokenScheduling);
    Purchaser::OnSuccessfulPurchase.Add(this, &ZestPassManager::OnSuccessfulPurchase);
}

void ZestPassManager::OnDisable() {
    RaceController::OnRaceEnd.Remove(this, &ZestPassManager::EnableTokenScheduling);
    Purchaser::OnSuccessfulPurchase.Remove(this, &ZestPassManager::OnSuccessfulPurchase);
}

void ZestPassManager::OnSuccessfulPurchase(const StoreProduct& product) {
    LocalNotificationSender::Instance()->ScheduleZestPassTokensAvailableNotification();
    LocalNotificationSender::Instance()->ScheduleZestPassTokensFullNotification();
    // Tokens that come with it weren't earned, so they don't fly in later.
    if (Purchaser::IsZestPass(product.id))
        User::Me()->CacheEarnedZestPassToken();
    if (Purchaser::IsZestPass(product.id) && LevelManager::Instance()->IsMainMenu()) {
        PopupManager::Instance()->ClosePopup(true);
        MenuStateController::OpenMenu(ZestPassPurchaseMenuController::menuState);
    }
}

void ZestPassManager::EnableTokenScheduling() {
    if (GameManager::IsOnline())
        ScheduleTokenNotifications = true;
}

void ZestPassManager::Init(bool isLoggedIn) {
    if (!isLoggedIn)
        return;
    Backend::Instance()->GetLastSeason([self = Ref(this)](HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->TakeSeason(reply);
    });
}

void ZestPassManager::TakeSeason(const HttpRequest& reply) {
    const auto running = reply.IsSuccess() ? JsonExtensions::ParseJson<RunningSeason>(reply.Response()) : std::nullopt;
    if (running && running->Season > 0)
        season = running->Season;
    else
        Log::Info(fmt::format("No season for the pass: {} {}", reply.ResponseCode, reply.Response()));
    RefreshRewardAvailableStatus();
    isInitialized = true;
}

bool ZestPassManager::ZestPassEnabled() const {
    return Shared::sharedData().ZestPassData.ZestPassEnabled && CurrentZestPass() &&
           FtueCupController::Instance()->IsFtueCupFinished();
}

const SharedZestPassSeason* ZestPassManager::CurrentZestPass() const {
    const std::vector<SharedZestPassSeason>& passes = Shared::sharedData().ZestPassData.Passes;
    const auto current = std::ranges::find_if(
        passes, [this](const SharedZestPassSeason& pass) { return pass.Season == season && !pass.Rewards.empty(); });
    return current == passes.end() ? nullptr : &*current;
}

void ZestPassManager::RefreshRewardAvailableStatus() {
    Backend::Instance()->GetZestPassRewardTierStatus([self = Ref(this)](HttpRequest& reply) {
        if (self && reply.IsSuccess() && !reply.Response().empty())
            self->TakeRewardStatus(reply);
    });
}

void ZestPassManager::TakeRewardStatus(const HttpRequest& reply) {
    const std::optional<Json> status = JsonExtensions::ParseJson(reply.Response());
    if (!status)
        return;
    rewardTierStatus.clear();
    for (const auto& [tier, bits] : status->Members())
        if (const std::optional<int> index = ParseNumber<int>(tier); index && bits.IsNumber())
            rewardTierStatus[*index] = bits.As<int>();
    isRefreshedOnce = true;
    RewardStatusRefreshed.Raise();
}

bool ZestPassManager::IsRewardClaimed(int tier, bool free) const {
    const auto status = rewardTierStatus.find(tier);
    const auto wanted = free ? ZestPassTierStatus::FreeClaimed : ZestPassTierStatus::PremiumClaimed;
    return status != rewardTierStatus.end() && (status->second & static_cast<int>(wanted)) != 0;
}

void ZestPassManager::SetRewardStatus(int tier, ZestPassTierStatus status) {
    rewardTierStatus[tier] |= static_cast<int>(status);
    RefreshRewardAvailableStatus();
}

bool ZestPassManager::HasClaimableRewards(int tokenCount) const {
    if (!isRefreshedOnce)
        return false;
    if (tokenCount >= CurrentZestPass()->MaxTokens)
        return true;
    for (int tier = GetZestPassTier(tokenCount); tier >= 0; --tier)
        if (!IsRewardClaimed(tier, true) || (IsZestPassActive() && !IsRewardClaimed(tier, false)))
            return true;
    return false;
}

bool ZestPassManager::HasClaimableChallenges() {
    return std::ranges::any_of(User::Me()->QuestData.GetZestQuests(), [](const QuestData::QuestSlot& slot) {
        const Ref<QuestDef> quest = slot.QuestDef();
        return quest && QuestUtility::IsClaimable(slot) &&
               EarnableTokens(quest->RewardTokenAmount()) == quest->RewardTokenAmount();
    });
}

int ZestPassManager::EarnableTokens(int amount) {
    return IsZestPassActive() ? amount : std::min(amount, User::Me()->GetBalance(Currency::passAllowance));
}

int ZestPassManager::GetTokenAmount() {
    const int earned = User::CachedEarnedZestPassTokens;
    if (const SharedZestPassSeason* pass = CurrentZestPass();
        pass && earned != notCachedYet && std::exchange(cachedPreviousTokens, earned) != earned)
        LogZestPassTierAndSeason.Raise(GetZestPassTier(earned), pass->Season, IsZestPassActive() ? "True" : "False");
    const BackendBalance* tokens = User::Me()->GetBalanceDef(Currency::passTokens);
    return tokens ? tokens->Amount : 0;
}

int ZestPassManager::GetZestPassTier(int tokenCount) const {
    const std::vector<SharedZestPassReward>& tiers = CurrentZestPass()->Rewards;
    int tier = static_cast<int>(tiers.size()) - 1;
    while (tier >= 0 && tiers[tier].TokensRequired > tokenCount)
        --tier;
    return tier;
}

ZestPassManager::Stretch ZestPassManager::GetStretch(int tokenCount) const {
    const SharedZestPassSeason& pass = *CurrentZestPass();
    const int count = static_cast<int>(pass.Rewards.size());
    const int tier = GetZestPassTier(tokenCount);
    return {.tier = tier,
            .nextNumber = std::min(tier + 2, count),
            .start = tier < 0 ? 0 : pass.Rewards[tier].TokensRequired,
            .end = tier + 1 < count ? pass.Rewards[tier + 1].TokensRequired : pass.MaxTokens};
}

std::optional<DateTime> ZestPassManager::GetTokenRefreshTime() {
    const BackendBalance* allowance = User::Me()->GetBalanceDef(Currency::passAllowance);
    return allowance ? std::optional(allowance->GetNextTime()) : std::nullopt;
}

int ZestPassManager::GetSkipPrice() {
    const auto* item = FindBy(Shared::sharedData().PurchasableItems, &SharedPurchasableItem::Name, "zestpassTierSkip");
    if (!item) {
        Log::Error("Could not find Zest Pass skip purchasable item!");
        return -1;
    }
    const auto* price = FindBy(item->prices, &SharedPurchasableItemPrice::currency, Currency::gems);
    const int amount = price ? price->amount : -1;
    if (amount < 0)
        Log::Error("Could not find Zest Pass skip price!");
    return amount;
}

Ref<Sprite> ZestPassManager::GetCurrentPromoSprite() const {
    return FindLook(CurrentZestPass()->PromoSprite);
}

Ref<Sprite> ZestPassManager::GetBackgroundSprite(const std::string& name) {
    return FindLook(name);
}

Ref<Sprite> ZestPassManager::GetPopupBackgroundSprite(const std::string& name) {
    return FindLook(name);
}

Ref<Sprite> ZestPassManager::GetBackgroundExtraSprite(const std::string& name) {
    return FindLook(name);
}

Color ZestPassManager::GetCurrentAccentColor() const {
    return ReadColor(CurrentZestPass()->PopupAccentColor, "accent");
}

Color ZestPassManager::GetCurrentGlowColor() const {
    return ReadColor(CurrentZestPass()->PromoGlowColor, "glow");
}

Ref<VanityAction> ZestPassManager::GetZestPassEmote() const {
    for (const SharedZestPassReward& tier : CurrentZestPass()->Rewards)
        for (const std::string& chest : {tier.FreeRewardChest, tier.PremiumRewardChest})
            if (const std::string emote = EmoteIn(chest); !emote.empty())
                return VanityActionManager::Instance()->GetEmoteDef(emote);
    return {};
}

void ZestPassManager::ShowZestPassPopup() {
    const bool isDiscounted = SeasonManager::Instance()->IsEqualOrLessThanFiveDaysUntilSeasonChange();
    PopupManager::Instance()
        ->OpenPopup("ZestPassFullPopup", {}, {}, true)
        ->Get<ZestPassPopupHelper>()
        ->Initialize(isDiscounted);
}

void ZestPassManager::AdvertiseZestPass() const {
    if (ZestPassEnabled() && !IsZestPassActive())
        ShowZestPassPopup();
}
