/*
 * Fills a pool of rows with the unfinished quests that fit the coming race, and hides the header
 * if there are none. While enabled it rebuilds the whole list at each OnQuestsChanged, so
 * OnDisable has to take the listener away again.
 */
#include "progression/quests/QuestMenuController.h"

#include "engine/describe/Description.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/party/PartyHelper.h"
#include "progression/career/FtueCupController.h"
#include "progression/quests/QuestItemHelper.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"

void QuestMenuController::Describe(Description<QuestMenuController>& d) {
    d.Field("questItems", &QuestMenuController::questItems, Mark::Required);
    d.Field("header", &QuestMenuController::header);
}

void QuestMenuController::OnEnable() {
    QuestManager::OnQuestsChanged.Add(this, &QuestMenuController::CreateQuestItems);
    CreateQuestItems();
}

void QuestMenuController::OnDisable() {
    QuestManager::OnQuestsChanged.Remove(this, &QuestMenuController::CreateQuestItems);
}

void QuestMenuController::CreateQuestItems() {
    // A party in the ranked queue still sees the league's quests.
    const bool isParty = PartyHelper::GetCurrentParty() && MatchmakingHelper::Instance()->Queue() != "Ranked";
    // Cleared before the cup is checked, so that until it is finished the list is empty and the
    // header hidden.
    questItems.Clear();
    if (FtueCupController::Instance()->IsFtueCupFinished())
        for (const QuestData::QuestSlot& slot : QuestManager::GetActiveQuests())
            if (const Ref<QuestDef> quest = slot.QuestDef();
                quest && !slot.IsComplete() && quest->IsForMode(isParty ? GameMode::PARTY : GameMode::LEAGUE))
                questItems.Add<QuestItemHelper>()->SetData(slot);
    if (header)
        header->SetActive(!questItems.Rows().empty());
}
