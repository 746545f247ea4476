#include "progression/quests/QuestManager.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "matchmaking/party/PartyHelper.h"

namespace {

constexpr std::size_t partyQuestList = 2;

} // namespace

void QuestDef::Describe(Description<QuestDef>& d) {
    d.Field("questID", &QuestDef::questID);
    d.Field("typeID", &QuestDef::typeID);
    d.Field("header", &QuestDef::header);
}

Ref<QuestDef> QuestManager::GetQuestDef(std::string_view questID) {
    for (const char* folder : {"QuestDefs", "QuestDefs/Party"})
        for (const Ref<QuestDef>& definition : Assets::LoadAll<QuestDef>(folder))
            if (definition->questID == questID)
                return definition;
    return {};
}

const QuestData::QuestSlot* QuestManager::GetCurrentPartyQuest() {
    const auto& lists = User::Me()->QuestData.Quests;
    return lists.size() > partyQuestList && !lists[partyQuestList].empty() ? &lists[partyQuestList].front() : nullptr;
}

Ref<QuestDef> QuestManager::GetCurrentPartyQuestDef() {
    const QuestData::QuestSlot* quest = GetCurrentPartyQuest();
    return quest ? PartyHelper::GetPartyQuestDef(quest->QuestId) : nullptr;
}
