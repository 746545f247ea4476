#include "social/clanmenus/TeamQuestItemHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "social/clans/ClanManager.h"
#include "ui/tooltips/ToolTipController.h"

void TeamQuestItemHelper::Describe(Description<TeamQuestItemHelper>& d) {
    using Self = TeamQuestItemHelper;
    d.Field("questType", &Self::questType);
    d.Field("claimBackground", &Self::claimBackground, Mark::Required);
    d.Field("doneSign", &Self::doneSign, Mark::Required);
    d.Field("typeText", &Self::typeText, Mark::Required);
    d.Field("titleText", &Self::titleText, Mark::Required);
    d.Field("descriptionText", &Self::descriptionText, Mark::Required);
    d.Field("timerText", &Self::timerText, Mark::Required);
    d.Field("progressText", &Self::progressText, Mark::Required);
    d.Field("progressBarFill", &Self::progressBarFill, Mark::Required);
    d.Field("rewardImage", &Self::rewardImage, Mark::Required);
    d.Field("tooltip", &Self::tooltip, Mark::Required);
    d.Method("OnClaimButton", &Self::OnClaimButton);
}

void TeamQuestItemHelper::OnEnable() {
    ClanManager::OnClanUpdated.Add(this, &TeamQuestItemHelper::RefreshQuest);
    QuestManager::Instance()->CheckPendingQuestProgress();
    RefreshQuest();
}

void TeamQuestItemHelper::OnDisable() {
    ClanManager::OnClanUpdated.Remove(this, &TeamQuestItemHelper::RefreshQuest);
}

/// When the quest's time is over, the next one comes with a new record.
void TeamQuestItemHelper::OnFrame() {
    timerCountdown -= Time::RealDelta();
    if (timerCountdown > 0)
        return;
    UpdateTimer();
    if (SecondsLeft().value_or(0) < 0)
        Backend::Instance()->RefreshUser();
}

bool TeamQuestItemHelper::IsRewardWaiting() const {
    const std::shared_ptr<User> me = User::Me();
    return !(questType == ClanQuestType::DAILY ? me->PendingTeamDailyReward : me->PendingTeamWeeklyReward).empty();
}

std::string TeamQuestItemHelper::GetChest() const {
    const SharedClans& rules = Shared::sharedData().Clans;
    const std::shared_ptr<User> me = User::Me();
    if (questType == ClanQuestType::DAILY)
        return IsRewardWaiting() ? me->PendingTeamDailyReward : rules.DailyReward;
    return IsRewardWaiting() ? me->PendingTeamWeeklyReward : rules.WeeklyReward;
}

void TeamQuestItemHelper::RefreshQuest() {
    const std::shared_ptr<User> me = User::Me();
    if (!me->Clan || !me->Clan->QuestData)
        return;
    const bool isWaiting = IsRewardWaiting();
    typeText->SetText(Texts::Of(questType == ClanQuestType::WEEKLY ? "QUESTS_CLASS_WEEKLY" : "QUESTS_CLASS_DAILY"));
    tooltip->Text = ChestManager::Instance()->GetInfoText(GetChest());
    claimBackground->SetActive(isWaiting);
    progressBarFill->object->Parent()->SetActive(!isWaiting);
    timerText->object->SetActive(!isWaiting);
    ShowProgress(*me->Clan->QuestData);
    UpdateTimer();
    // The chest may be for an earlier quest than the one that runs now.
    if (isWaiting) {
        titleText->SetText(Texts::Of("CAREER_RACE_SUCCESS"));
        descriptionText->SetText(Texts::Of("TEAM_QUEST_CHEST_WAITS"));
    }
}

void TeamQuestItemHelper::ShowProgress(const ClanQuestData& quests) {
    const Ref<QuestDef> quest = QuestManager::GetCurrentClanQuest(questType);
    const int progress = quest ? quests.ProgressOf(quest->questID) : 0;
    const int target = quest ? quests.TargetOf(quest->questID) : 0;
    titleText->SetText(quest ? Texts::Of(quest->header) : "");
    descriptionText->SetText(quest ? Texts::Format(Texts::Of(quest->content), target) : "");
    const bool isFetched = quest && quests.IsReached(quest->questID) && !IsRewardWaiting();
    doneSign->SetActive(isFetched);
    const ChestManager& chests = *ChestManager::Instance();
    rewardImage->SetSprite(isFetched ? chests.GetChestAltSprite(GetChest()) : chests.GetChestSprite(GetChest()));
    progressText->SetText(fmt::format("{}/{}", std::min(progress, target), target));
    progressBarFill->SetFill(target > 0 ? float(progress) / float(target) : 0);
}

std::optional<float> TeamQuestItemHelper::SecondsLeft() const {
    const std::optional<Clan>& clan = User::Me()->Clan;
    const DateTime* end = clan && clan->QuestData ? clan->QuestData->QuestEndTimes.Find(questType) : nullptr;
    return end ? std::optional(float((*end - Time::UtcNow()).TotalSeconds())) : std::nullopt;
}

/// The last minute counts as a whole one.
void TeamQuestItemHelper::UpdateTimer() {
    timerCountdown = secondsBetweenLooks;
    if (const std::optional<float> left = SecondsLeft())
        timerText->SetText(
            Texts::Format(Texts::Of("POPUP_TIME_LEFT"),
                          Trim(NetUtils::HumanTimeVerbose(std::max(*left, 60.0f), true, false, false, false, true))));
}

void TeamQuestItemHelper::OnClaimButton() {
    if (!IsRewardWaiting())
        return;
    ChestClaim{
        .owner = this,
        .chestName = GetChest(),
        .send = [type = questType](HttpCallback reply) { Backend::Instance()->ClaimClanQuestReward(type, reply); },
        .returnTo = Menus::clan,
        .onEnd = [this](bool) { RefreshQuest(); }}
        .Start();
}
