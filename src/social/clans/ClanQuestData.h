#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <string>

enum class ClanQuestType { DAILY, WEEKLY };

/// The two quests that a clan's members work on together.
struct ClanQuestData {
    OrderedMap<ClanQuestType, std::string> CurrentQuestIDs;
    OrderedMap<ClanQuestType, int> QuestProgresses;
    OrderedMap<ClanQuestType, int> QuestTargetProgresses;
    OrderedMap<ClanQuestType, DateTime> QuestEndTimes;

    // 0 for a quest that isn't among them.
    int ProgressOf(std::string_view questId) const;
    int TargetOf(std::string_view questId) const;
    bool IsReached(std::string_view questId) const;
    static void Describe(Description<ClanQuestData>& d);
};
