#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Ref.h"
#include "progression/quests/QuestData.h"

/// What a quest asks for, as far as a race needs to know it.
class QuestDef : public Asset {
public:
    static void Describe(Description<QuestDef>& d);

    std::string questID;
    /// What is counted.
    std::string typeID;
    /// The key of its title.
    std::string header;
};

/// The player's quests. So far it only finds their definitions, and the party quest.
class QuestManager {
public:
    /// Empty for an id without a definition.
    static Ref<QuestDef> GetQuestDef(std::string_view questID);
    /// Null if there is none. It holds until the player's record is replaced.
    static const QuestData::QuestSlot* GetCurrentPartyQuest();
    /// Empty if there is no such quest, or no definition of it.
    static Ref<QuestDef> GetCurrentPartyQuestDef();
};
