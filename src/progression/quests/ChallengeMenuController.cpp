#include "progression/quests/ChallengeMenuController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "progression/quests/ChallengeHelper.h"
#include "progression/quests/QuestManager.h"

#include <algorithm>

namespace {

void Fill(ChallengeMenuController::ChallengeUIData& area) {
    // A copy, since a row may cause a new record.
    const std::vector<QuestData::QuestSlot> slots = User::Me()->QuestData.GetSlotsOfType(area.Type);
    const auto add = [&](bool isClaimable) {
        for (int index = 0; index < std::ssize(slots); ++index)
            if ((slots[index].IsComplete() && !slots[index].Claimed) == isClaimable)
                area.rows.Add<ChallengeHelper>()->Initialize(slots[index], index);
    };
    area.rows.Clear();
    add(true);
    add(false);
    if (area.emptyNotice)
        area.emptyNotice->SetActive(
            std::ranges::none_of(area.rows.Rows(), [](const auto& row) { return row->ActiveSelf(); }));
}

} // namespace

void ChallengeMenuController::ChallengeUIData::Describe(Description<ChallengeUIData>& d) {
    d.Field("rows", &ChallengeUIData::rows, Mark::Required);
    d.Field("Type", &ChallengeUIData::Type);
    d.Field("emptyNotice", &ChallengeUIData::emptyNotice);
}

void ChallengeMenuController::Describe(Description<ChallengeMenuController>& d) {
    d.Field("data", &ChallengeMenuController::data, Mark::Required);
}

void ChallengeMenuController::OnEnable() {
    QuestManager::OnQuestsChanged.Add(this, &ChallengeMenuController::InitializeChallengeAreas);
    InitializeChallengeAreas();
    // Its rows may tell less than the last race has promised.
    QuestManager::Instance()->CheckPendingQuestProgress();
}

void ChallengeMenuController::OnDisable() {
    QuestManager::OnQuestsChanged.Remove(this, &ChallengeMenuController::InitializeChallengeAreas);
}

void ChallengeMenuController::InitializeChallengeAreas() {
    std::ranges::for_each(data, Fill);
}
