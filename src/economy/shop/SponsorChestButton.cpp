#include "economy/shop/SponsorChestButton.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/ChestClaim.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "progression/quests/QuestManager.h"
#include "ui/decoration/CountdownTimer.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr const char* chestToken = "sponsorChestToken";

} // namespace

void SponsorChestButton::StatusContainer::Describe(Description<StatusContainer>& d) {
    d.Field("Status", &StatusContainer::Status);
    d.Field("Container", &StatusContainer::Container, Mark::Required);
}

void SponsorChestButton::Describe(Description<SponsorChestButton>& d) {
    d.Field("progressText", &SponsorChestButton::progressText, Mark::Required);
    d.Field("countdownTimer", &SponsorChestButton::countdownTimer, Mark::Required);
    d.Field("statusContainers", &SponsorChestButton::statusContainers);
    d.Method("Claim", &SponsorChestButton::Claim);
    d.Method("OnInfoButton", &SponsorChestButton::OnInfoButton);
}

SponsorChestButton::Status SponsorChestButton::GetStatus() {
    if (User::Me()->GetBalance(chestToken) == 0)
        return Status::Claimed;
    return QuestManager::GetAdsWatched() >= QuestManager::AdsPerSponsorChest ? Status::Claimable : Status::InProgress;
}

void SponsorChestButton::OnEnable() {
    timerRefreshed = false;
    Show(GetStatus());
}

void SponsorChestButton::Show(Status status) {
    currentStatus = status;
    adsShown = QuestManager::GetAdsWatched();
    progressText->SetText(fmt::format("{}/{}", adsShown, QuestManager::AdsPerSponsorChest));
    for (const StatusContainer& each : statusContainers)
        each.Container->SetActive(each.Status == status);
    if (status == Status::Claimed)
        CountDown();
}

void SponsorChestButton::OnFrame() {
    // The videos for new deals are watched on the same screen.
    if (const Status status = GetStatus(); status != currentStatus || QuestManager::GetAdsWatched() != adsShown)
        Show(status);
    else if (status == Status::Claimed)
        CountDown();
}

void SponsorChestButton::CountDown() {
    const BackendBalance* tokens = User::Me()->GetBalanceDef(chestToken);
    if (!tokens)
        return;
    countdownTimer->SetTargetTime(tokens->GetNextTime());
    if (tokens->GetNextTime() <= Time::UtcNow() && !std::exchange(timerRefreshed, true))
        Backend::Instance()->RefreshUser();
}

void SponsorChestButton::Claim() {
    ChestClaim{.owner = this,
               .chestName = Shared::sharedData().Quests.SponsorQuestReward.typeInfo,
               .send = [](HttpCallback reply) { Backend::Instance()->ClaimSponsorQuest(std::move(reply)); },
               .errorKey = "ERRORPOPUP_CONTENT_QUEST_CHEST",
               .onEnd =
                   [this](bool succeeded) {
                       if (succeeded)
                           QuestManager::ResetAdsWatched();
                       Show(GetStatus());
                   }}
        .Start();
}

void SponsorChestButton::OnInfoButton() {
    ToolTipManager::Instance()->OpenToolTip(Texts::Of("QUESTS_TYPE_SPONSOR"));
}
