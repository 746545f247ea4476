#include "social/clanmenus/ClanMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/RichTextExtensions.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "net/room/Room.h"
#include "progression/leagues/SeasonManager.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanManager.h"
#include "ui/menu/MenuStateController.h"

void ClanMenuController::Describe(Description<ClanMenuController>& d) {
    using Self = ClanMenuController;
    d.Field("clanEmblem", &Self::clanEmblem, Mark::Required);
    d.Field("clanName", &Self::clanName, Mark::Required);
    d.Field("onlinePlayers", &Self::onlinePlayers, Mark::Required);
    d.Field("seasonText", &Self::seasonText, Mark::Required);
    d.Field("clanScore", &Self::clanScore, Mark::Required);
    d.Field("clanQuestCurrentScore", &Self::clanQuestCurrentScore, Mark::Required);
    d.Field("clanQuestTargetScore", &Self::clanQuestTargetScore, Mark::Required);
    d.Field("claimBackground", &Self::claimBackground, Mark::Required);
    d.Field("targetRewardChestElement", &Self::targetRewardChestElement, Mark::Required);
    d.Field("clanQuestScoreBarFill", &Self::clanQuestScoreBarFill, Mark::Required);
    d.Field("rewardChestImage", &Self::rewardChestImage, Mark::Required);
    d.Field("targetRewardChestImage", &Self::targetRewardChestImage, Mark::Required);
    d.Method("OnTeamButtonPressed", &Self::OnTeamButtonPressed);
    d.Method("ClaimTeamReward", &Self::ClaimTeamReward);
}

void ClanMenuController::OnEnable() {
    ClanManager::OnClanUpdated.Add(this, &ClanMenuController::Refresh);
    Refresh();
}

void ClanMenuController::OnDisable() {
    ClanManager::OnClanUpdated.Remove(this, &ClanMenuController::Refresh);
}

void ClanMenuController::Refresh() {
    const std::shared_ptr<User> me = User::Me();
    if (!me->Clan)
        return;
    clanEmblem->SetEmblem(me->Clan->Emblem);
    clanName->SetText(me->Clan->Name);
    RichTextExtensions::SetCurrencyText(*clanScore, me->Clan->Score);
    ShowRewards(me->Clan->Score, me->PendingTeamSeasonChest);
}

void ClanMenuController::ShowRewards(int score, const std::string& pendingChest) {
    const bool isPending = !pendingChest.empty();
    const SeasonManager& seasons = *SeasonManager::Instance();
    seasonText->SetText(isPending ? seasons.GetLocalizedSeasonName() : seasons.GetLocalizedSeasonEnd());
    ShowWay(score);
    // Until the last season's chest is fetched, it takes the place of the way to the next.
    claimBackground->SetActive(isPending);
    clanQuestScoreBarFill->object->Parent()->SetActive(!isPending);
    if (isPending) {
        rewardChestImage->SetSprite(ChestManager::Instance()->GetChestSprite(pendingChest));
        targetRewardChestElement->SetActive(false);
    }
}

void ClanMenuController::ShowWay(int score) {
    const std::vector<SeasonTeamReward>& tiers = Shared::sharedData().Seasons.SeasonTeamRewards;
    if (tiers.empty())
        return targetRewardChestElement->SetActive(false);
    // They are listed from the lowest up.
    const auto target = std::ranges::find_if(tiers, [&](const auto& tier) { return tier.MinimumTrophies > score; });
    const auto reached = std::ranges::find_if(tiers, [&](const auto& tier) { return tier.MinimumTrophies >= score; });
    const SeasonTeamReward& current = reached == tiers.begin() ? tiers.front() : *std::prev(reached);
    const SeasonTeamReward& next = target == tiers.end() ? tiers.back() : *target;
    const ChestManager& chests = *ChestManager::Instance();
    rewardChestImage->SetSprite(chests.GetChestSprite(current.RewardChest));
    targetRewardChestImage->SetSprite(chests.GetChestSprite(next.RewardChest));
    targetRewardChestElement->SetActive(target != tiers.end());
    RichTextExtensions::SetCurrencyText(*clanQuestCurrentScore, score);
    RichTextExtensions::SetCurrencyText(*clanQuestTargetScore, next.MinimumTrophies);
    clanQuestScoreBarFill->SetFill(next.MinimumTrophies > 0 ? float(score) / float(next.MinimumTrophies) : 1);
}

/// Who is in the clan's chat is there.
void ClanMenuController::OnFrame() {
    const std::shared_ptr<User> me = User::Me();
    if (!me->Clan)
        return;
    const Ref<ClanChatHelper>& chat = ClanChatHelper::Instance();
    if (chat && chat->IsConnected())
        onlinePlayers->SetText(fmt::format("{}/{}", std::max<size_t>(chat->netClient.Room->Clients.size(), 1),
                                           std::max<size_t>(me->Clan->Members.size(), 1)));
    else
        onlinePlayers->SetText(Texts::Of("TEAM_OFFLINE"));
}

void ClanMenuController::OnTeamButtonPressed() {
    ClanProfileMenuController::ShowOtherClan.reset();
    MenuStateController::OpenMenu(ClanProfileMenuController::menuState);
}

void ClanMenuController::ClaimTeamReward() {
    const std::string& chest = User::Me()->PendingTeamSeasonChest;
    if (chest.empty())
        return;
    ChestClaim{.owner = this,
               .chestName = chest,
               .send = [](HttpCallback reply) { Backend::Instance()->ClaimTeamSeasonReward(reply); },
               .returnTo = Menus::clan,
               .onEnd =
                   [](bool succeeded) {
                       if (succeeded)
                           OnClanRewardClaimed.Raise(ClanManager::OwnName());
                   }}
        .Start();
}
