#include "matchmaking/party/PartyMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/Phrases.h"
#include "core/RichTextExtensions.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "economy/claims/Purchase.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/party/PartyChallengeHelper.h"
#include "matchmaking/party/PartyHelper.h"
#include "matchmaking/screen/MatchmakingButtonHelper.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/LevelManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tooltips/ToolTipController.h"
#include "ui/tooltips/ToolTipManager.h"
#include "weapons/core/WeaponManager.h"

namespace {

int LivesLeft() {
    const auto& progress = User::Me()->PartyProgress;
    return progress ? progress->LivesLeft : 0;
}

Purchase::Price PriceOfLives(const PartyMatchmakingSettings& rules) {
    if (rules.LivesResetGems)
        return {Currency::gems, *rules.LivesResetGems};
    return {Currency::coins, rules.LivesResetCoins.value_or(0)};
}

std::string NamesOfTracks(const std::vector<std::string>& tracks) {
    if (tracks.empty() || tracks.size() >= LevelManager::Instance()->Levels.size())
        return Texts::Of("UI_ALL");
    std::vector<std::string> names;
    for (const std::string& id : tracks)
        if (const Ref<TrackDef> track = LevelManager::Instance()->GetLevel(id))
            names.push_back(Texts::Of(track->friendlyName));
    return Phrases::List(names);
}

/// Each run of a party has a number behind its name.
Ref<Sprite> PictureOf(const Party& party) {
    for (const std::string& path : Content::List("Ui/Events"))
        if (party.Id.starts_with(Content::NameOf(path)))
            return Assets::Load<Sprite>(path);
    return {};
}

} // namespace

void PartyMenuController::Describe(Description<PartyMenuController>& d) {
    using Self = PartyMenuController;
    d.Field("partyTitleText", &Self::partyTitleText, Mark::Required);
    d.Field("partyDescriptionText", &Self::partyDescriptionText, Mark::Required);
    d.Field("partyTimerText", &Self::partyTimerText, Mark::Required);
    d.Field("partyImage", &Self::partyImage, Mark::Required);
    d.Field("challenges", &Self::challenges);
    d.Field("challengeTitleText", &Self::challengeTitleText, Mark::Required);
    d.Field("challengeDescriptionText", &Self::challengeDescriptionText, Mark::Required);
    d.Field("challengeProgressText", &Self::challengeProgressText, Mark::Required);
    d.Field("challengeProgressBar", &Self::challengeProgressBar, Mark::Required);
    d.Field("progressRoot", &Self::progressRoot, Mark::Required);
    d.Field("claimButton", &Self::claimButton, Mark::Required);
    d.Field("claimedSign", &Self::claimedSign, Mark::Required);
    d.Field("rewardImage", &Self::rewardImage, Mark::Required);
    d.Field("rewardAmount", &Self::rewardAmount, Mark::Required);
    d.Field("rewardTooltip", &Self::rewardTooltip, Mark::Required);
    d.Field("rules", &Self::rules);
    d.Field("livesContainer", &Self::livesContainer, Mark::Required);
    d.Field("lifeBoxes", &Self::lifeBoxes);
    d.Field("raceButton", &Self::raceButton, Mark::Required);
    d.Field("buyLivesButton", &Self::buyLivesButton, Mark::Required);
    d.Field("buyLivesPrice", &Self::buyLivesPrice, Mark::Required);
    d.Field("buyLivesCurrencyIcon", &Self::buyLivesCurrencyIcon, Mark::Required);
    d.Field("gemSprite", &Self::gemSprite, Mark::Required);
    d.Field("coinSprite", &Self::coinSprite, Mark::Required);
    d.Method("ClaimReward", &Self::ClaimReward);
    d.Method("ResetLives", &Self::ResetLives);
    d.Method("LivesTooltip", &Self::LivesTooltip);
    d.Method("OnGarageButtonClick", &Self::OnGarageButtonClick);
}

void PartyMenuController::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &PartyMenuController::Refresh);
    Refresh();
    Start(KeepTimeFresh());
    // The record learns of a party when it is next asked for.
    if (PartyHelper::GetCurrentParty() && !User::Me()->PartyProgress)
        Backend::Instance()->RefreshUser();
}

void PartyMenuController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &PartyMenuController::Refresh);
}

Routine PartyMenuController::KeepTimeFresh() {
    constexpr float secondsBetweenUpdates = 60;
    while (PartyHelper::GetCurrentParty()) {
        partyTimerText->SetText(PartyHelper::GetPartyTimeLeftText());
        co_await Seconds(secondsBetweenUpdates);
    }
    MenuStateController::OpenMenu(MenuStateController::defaultMenuState);
}

void PartyMenuController::Refresh() {
    const Party* party = PartyHelper::GetCurrentParty();
    if (!party)
        return;
    partyTitleText->SetText(Texts::Of(party->LocalizedName));
    partyDescriptionText->SetText(Texts::Of(party->LocalizedDescription));
    if (const Ref<Sprite> picture = PictureOf(*party))
        partyImage->SetSprite(picture);
    raceButton->QueueToJoin = party->Id;
    ShowChallenges(*party);
    ShowRules(party->MatchmakingSettings);
    ShowLives(party->MatchmakingSettings);
    SetChallenge(PartyHelper::GetCurrentPartyChallengeIndex());
}

void PartyMenuController::ShowChallenges(const Party& party) {
    const int claimed = PartyHelper::GetClaimedChallengeCount();
    challenges.Clear();
    for (int i = 0; i < std::ssize(party.Challenges); ++i) {
        using enum PartyChallengeStatus;
        PartyChallengeHelper& icon = *challenges.Add<PartyChallengeHelper>();
        icon.Initialize(i, i < claimed ? COMPLETED : i == claimed ? CURRENT : LOCKED, party.Challenges[i].Reward);
        icon.OnClick.Clear();
        icon.OnClick.Add(this, &PartyMenuController::SetChallenge);
    }
}

void PartyMenuController::SetChallenge(int index) {
    const Party* party = PartyHelper::GetCurrentParty();
    if (!party || index >= std::ssize(party->Challenges))
        return;
    for (int i = 0; const Ref<SceneObject>& icon : challenges.Rows())
        icon->Get<PartyChallengeHelper>()->SetSelected(i++ == index);

    const PartyChallenge& challenge = party->Challenges[index];
    const SharedQuestDef* rules = Shared::sharedData().Quests.GetSharedQuestDef(challenge.Quest);
    const Ref<QuestDef> quest = PartyHelper::GetPartyQuestDef(challenge.Quest);
    const int target = rules ? rules->TargetProgress : 1;
    challengeTitleText->SetText(quest ? Texts::Of(quest->header) : challenge.Quest);
    challengeDescriptionText->SetText(quest ? Texts::Format(Texts::Of(quest->content), target) : "");

    const int claimed = PartyHelper::GetClaimedChallengeCount();
    const QuestData::QuestSlot* slot = QuestManager::GetCurrentPartyQuest();
    const int progress = index < claimed ? target : index == claimed && slot ? std::min(slot->Progress, target) : 0;
    const bool isClaimable = index == claimed && PartyHelper::CanClaimReward();
    challengeProgressText->SetText(fmt::format("{}/{}", progress, target));
    challengeProgressBar->SetFill(InverseLerp(0, target, progress));
    progressRoot->SetActive(index >= claimed && !isClaimable);
    claimButton->SetActive(isClaimable);
    claimedSign->SetActive(index < claimed);
    rewardImage->SetSprite(ChestManager::Instance()->GetChestSprite(challenge.Reward));
    const std::optional<int> amount = ChestManager::GetKnownAmount(challenge.Reward);
    rewardAmount->object->SetActive(amount.has_value());
    RichTextExtensions::SetCurrencyText(*rewardAmount, amount.value_or(0));
    rewardTooltip->Text = ChestManager::Instance()->GetInfoText(challenge.Reward);
}

void PartyMenuController::ShowRules(const PartyMatchmakingSettings& settings) {
    rules.Clear();
    const auto rule = [this](std::string_view nameKey, const std::string& ruling) {
        rules.Add<PartyRuleHelper>()->Show(nameKey, ruling);
    };
    if (!settings.PartyKart.empty())
        rule("PARTY_RULE_KART", KartManager::Instance()->GetKartDef(settings.PartyKart)->GetLocalizedName());
    rule("PARTY_RULE_TRACKS", NamesOfTracks(settings.Tracks));
    if (settings.LapCount > 0)
        rule("SETTINGS_CUSTOMRACE_LAPCOUNT", std::to_string(settings.LapCount));
    if (settings.PlayerCount > 0)
        rule("SETTINGS_CUSTOMRACE_MAXPLAYERS", std::to_string(settings.PlayerCount));
    const std::vector<std::string> itemModes = WeaponManager::Instance()->GetItemModeNames();
    if (settings.ItemMode && *settings.ItemMode >= 0 && *settings.ItemMode < std::ssize(itemModes))
        rule("SETTINGS_CUSTOMRACE_ITEMMODE", itemModes[*settings.ItemMode]);
    if (settings.ForcedMirrorMode)
        rule("PARTY_RULE_MIRRORED", Texts::Of(*settings.ForcedMirrorMode ? "BUTTON_YES" : "BUTTON_NO"));
    if (settings.ExtraItemBoxes)
        rule("PARTY_RULE_SPECIAL", Texts::Of("SETTINGS_PARTY_EXTRA_ITEM_BOXES"));
}

void PartyMenuController::ShowLives(const PartyMatchmakingSettings& settings) {
    const int lives = settings.MaxLives.value_or(0);
    livesContainer->SetActive(lives > 0);
    raceButton->object->SetActive(lives == 0 || LivesLeft() > 0);
    buyLivesButton->SetActive(lives > 0 && LivesLeft() <= 0);
    lifeBoxes.Clear();
    for (int i = 0; i < lives; ++i)
        lifeBoxes.Add()->Child(0)->SetActive(i < lives - LivesLeft());

    const Purchase::Price price = PriceOfLives(settings);
    buyLivesPrice->SetText(std::to_string(price.amount));
    buyLivesCurrencyIcon->SetSprite(price.currency == Currency::gems ? gemSprite : coinSprite);
}

void PartyMenuController::ClaimReward() {
    if (!PartyHelper::CanClaimReward())
        return;
    const std::string chest =
        PartyHelper::GetCurrentParty()->Challenges[PartyHelper::GetCurrentPartyChallengeIndex()].Reward;
    ChestClaim{.owner = this,
               .chestName = chest,
               .send = [](HttpCallback reply) { Backend::Instance()->ClaimPartyReward(std::move(reply)); },
               .errorKey = "ERRORPOPUP_CONTENT_LEAGUE_REWARD_FAILED"}
        .Start();
}

void PartyMenuController::ResetLives() {
    const Party* party = PartyHelper::GetCurrentParty();
    if (!party)
        return;
    const Purchase::Price price = PriceOfLives(party->MatchmakingSettings);
    Purchase{.owner = this,
             .prices = {price},
             .send = [price](HttpCallback reply) { Backend::Instance()->ResetPartyLives(price.currency, reply); }}
        .Start();
}

void PartyMenuController::LivesTooltip() {
    if (const Party* party = PartyHelper::GetCurrentParty())
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Format(Texts::Of("TOOLTIP_PARTY_LIVES"), party->MatchmakingSettings.LowestWinPlacement.value_or(1)));
}

void PartyMenuController::OnGarageButtonClick() {
    const Party* party = PartyHelper::GetCurrentParty();
    const std::string kart = party ? party->MatchmakingSettings.PartyKart : "";
    if (kart.empty() || User::Me()->IsUnlocked(kart))
        MenuStateController::OpenMenu(Menus::garage);
    else
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_PARTY_KART_LOCKED"));
}
