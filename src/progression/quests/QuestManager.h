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
};

/// The player's quests. So far it only tells the party quest.
class QuestManager {
public:
    /// Null if there is none. It holds until the player's record is replaced.
    static const QuestData::QuestSlot* GetCurrentPartyQuest();
    /// Empty if there is no such quest, or no definition of it.
    static Ref<QuestDef> GetCurrentPartyQuestDef();
};
