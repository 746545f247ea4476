#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <vector>

class QuestDef;

/// Tells which of the game data's seasonal events are running. While they are switched off there, none is.
class SpecialEventManager {
public:
    static bool IsSpecialEventActive(std::string_view id);
    /// The first that is running; empty if none is.
    static std::string CurrentSpecialEventId();
    /// Whether the event runs or not. Names without a definition are left out.
    static std::vector<Ref<QuestDef>> GetSpecialEventQuestDefs(std::string_view id);
    /// Those of all running events that count something.
    static std::vector<Ref<QuestDef>> GetCurrentSpecialEventsQuestDefs();
};
