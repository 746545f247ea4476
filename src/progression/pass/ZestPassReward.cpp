#include "progression/pass/ZestPassReward.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/pass/ZestPassManager.h"
#include "ui/tooltips/ToolTipController.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr const char* bonusChest = "zestPassBonus";

void SetAllShown(const std::vector<Ref<SceneObject>>& objects, bool shown) {
    for (const Ref<SceneObject>& each : objects)
        each->SetActive(shown);
}

void ShowHint(std::string_view key) {
    ToolTipManager::Instance()->OpenToolTip(Texts::Of(key));
}

int CurrentSeason() {
    return ZestPassManager::Instance()->CurrentZestPass()->Season;
}

} // namespace

void ZestPassBaseReward::Describe(Description<ZestPassBaseReward>& d) {
    d.Field("sprite", &ZestPassBaseReward::sprite, Mark::Required);
    d.Field("currencyAmount", &ZestPassBaseReward::currencyAmount, Mark::Required);
    d.Field("emoteDisplay", &ZestPassBaseReward::emoteDisplay, Mark::Required);
    d.Field("toolTip", &ZestPassBaseReward::toolTip, Mark::Required);
    d.Field("claimObjs", &ZestPassBaseReward::claimObjs);
    d.Field("claimedObj", &ZestPassBaseReward::claimedObj);
    d.Field("lockImage", &ZestPassBaseReward::lockImage, Mark::Required);
    d.Method("OnButtonClick", &ZestPassBaseReward::OnButtonClick);
}

void ZestPassBaseReward::Initialize(int ofTier, const std::string& chest, bool enoughTokens) {
    tier = ofTier;
    isReached = enoughTokens;
    if (std::exchange(chestId, chest) != chest)
        ShowContents();
    const bool isClaimed = IsClaimed();
    SetAllShown(claimedObj, isClaimed);
    SetAllShown(claimObjs, CanClaim());
    lockImage->SetActive(!isClaimed && !CanClaim());
    // The language may have changed meanwhile.
    toolTip->Text = ChestManager::Instance()->GetInfoText(chestId);
    toolTip->object->SetActive(!isClaimed && !toolTip->Text.empty());
}

void ZestPassBaseReward::ShowContents() {
    const SharedChestType* chest = Shared::GetChestDef(chestId);
    const SharedChestDrop* emote = chest ? chest->TryFindDropOfType("emote") : nullptr;
    // An emote without a name is drawn by chance.
    emoteReward =
        emote && !emote->emoteName.empty() ? VanityActionManager::Instance()->GetEmoteDef(emote->emoteName) : nullptr;
    emoteDisplay->object->SetActive(bool(emoteReward));
    sprite->object->SetActive(!emoteReward);
    sprite->SetSprite(ChestManager::Instance()->GetChestSprite(chestId));
    PlayEmote();

    const std::optional<int> amount = ChestManager::GetKnownAmount(chestId);
    currencyAmount->object->SetActive(amount.has_value());
    RichTextExtensions::SetCurrencyText(*currencyAmount, amount.value_or(0));
}

void ZestPassBaseReward::PlayEmote() const {
    if (emoteReward)
        emoteDisplay->AnimateEmote(*emoteReward, 0, true, EmoteDisplay::Playing::Loop);
}

void ZestPassBaseReward::OnButtonClick() {
    if (!IsAvailable())
        ShowHint("ZEST_PASS_UNLOCK_TOOLTIP");
    else if (IsClaimed())
        ShowHint("TOOLTIP_REWARD_CLAIMED");
    else if (isReached)
        TryClaimReward();
    else
        ShowHint("TOOLTIP_NOT_ENOUGH_TOKENS");
}

void ZestPassBaseReward::TryClaimReward() {
    ChestClaim{.owner = this,
               .chestName = chestId,
               .send = [this](HttpCallback reply) { BackendClaim(std::move(reply)); },
               .errorKey = "ERRORPOPUP_CONTENT_LEAGUE_REWARD_FAILED",
               .drop = ChestClaim::Drop::WithReply,
               .waitsForConnection = true,
               .onEnd =
                   [this](bool succeeded) {
                       if (succeeded)
                           SetClaimed();
                       else
                           ZestPassManager::Instance()->RefreshRewardAvailableStatus();
                   }}
        .Start();
}

void ZestPassFreeReward::Describe(Description<ZestPassFreeReward>& d) {
    d.Base<ZestPassBaseReward>();
}

bool ZestPassFreeReward::IsClaimed() const {
    return ZestPassManager::Instance()->IsRewardClaimed(tier, true);
}

void ZestPassFreeReward::BackendClaim(HttpCallback reply) const {
    Backend::Instance()->ClaimZestPassFreeChest(tier, CurrentSeason(), std::move(reply));
}

void ZestPassFreeReward::SetClaimed() const {
    ZestPassManager::Instance()->SetRewardStatus(tier, ZestPassTierStatus::FreeClaimed);
}

void ZestPassPremiumReward::Describe(Description<ZestPassPremiumReward>& d) {
    d.Base<ZestPassBaseReward>();
}

bool ZestPassPremiumReward::IsAvailable() const {
    return ZestPassManager::IsZestPassActive();
}

bool ZestPassPremiumReward::IsClaimed() const {
    return ZestPassManager::Instance()->IsRewardClaimed(tier, false);
}

void ZestPassPremiumReward::BackendClaim(HttpCallback reply) const {
    Backend::Instance()->ClaimZestPassPremiumChest(tier, CurrentSeason(), std::move(reply));
}

void ZestPassPremiumReward::SetClaimed() const {
    ZestPassManager::Instance()->SetRewardStatus(tier, ZestPassTierStatus::PremiumClaimed);
}

void ZestPassEmotePlayer::Describe(Description<ZestPassEmotePlayer>& d) {
    d.Field("emoteDisplay", &ZestPassEmotePlayer::emoteDisplay, Mark::Required);
}

void ZestPassEmotePlayer::OnEnable() {
    constexpr float delay = 0.2f;
    const ZestPassManager& manager = *ZestPassManager::Instance();
    const Ref<VanityAction> emote = manager.CurrentZestPass() ? manager.GetZestPassEmote() : nullptr;
    emoteDisplay->object->SetActive(bool(emote));
    if (emote)
        emoteDisplay->AnimateEmote(*emote, delay, true, EmoteDisplay::Playing::Loop);
}

void ZestPassBonusChestHelper::Describe(Description<ZestPassBonusChestHelper>& d) {
    d.Field("chestImage", &ZestPassBonusChestHelper::chestImage, Mark::Required);
    d.Field("tokenText", &ZestPassBonusChestHelper::tokenText, Mark::Required);
    d.Field("claimObjs", &ZestPassBonusChestHelper::claimObjs);
    d.Method("OnClaim", &ZestPassBonusChestHelper::OnClaim);
}

void ZestPassBonusChestHelper::Refresh() {
    ZestPassManager& manager = *ZestPassManager::Instance();
    const SharedZestPassSeason& pass = *manager.CurrentZestPass();
    chestImage->SetSprite(ChestManager::Instance()->GetChestSprite(bonusChest));
    tokenText->SetText(std::to_string(pass.MaxTokens - pass.Rewards.back().TokensRequired));
    SetAllShown(claimObjs, manager.GetTokenAmount() >= pass.MaxTokens);
}

void ZestPassBonusChestHelper::OnClaim() {
    ZestPassManager& manager = *ZestPassManager::Instance();
    if (manager.GetTokenAmount() < manager.CurrentZestPass()->MaxTokens)
        return ShowHint("TOOLTIP_NOT_ENOUGH_TOKENS");
    const auto send = [season = CurrentSeason()](HttpCallback reply) {
        Backend::Instance()->ClaimZestPassBonusChest(season, std::move(reply));
    };
    ChestClaim{.owner = this, .chestName = bonusChest, .send = send}.Start();
}
