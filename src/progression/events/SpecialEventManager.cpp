/*
 * Answers questions about the seasonal events straight from the shared game data and keeps no
 * state. Each query goes through EnabledSpecialEvents, so the one switch there turns them all off
 * together. Quest definitions are loaded from the content by name.
 */
#include "progression/events/SpecialEventManager.h"

#include "backend/data/Shared.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "progression/quests/QuestUtility.h"

#include <algorithm>
#include <span>

namespace {

// Gives a view into the shared data, not a copy, so it should be used at once and not stored.
std::span<const SharedSpecialEvent> EnabledSpecialEvents() {
    const SharedSpecialEvents& section = Shared::sharedData().SpecialEvents;
    return section.SpecialEventsEnabled ? section.Events : std::span<const SharedSpecialEvent>{};
}

std::vector<Ref<QuestDef>> QuestDefsOf(const SharedSpecialEvent& event) {
    std::vector<Ref<QuestDef>> definitions;
    // The file is looked up with its ending but loaded without it. Names that fail either step are
    // skipped, and the rest keep their order.
    for (const std::string& name : event.QuestDefs)
        if (const std::string path = "QuestDefs/Event/" + name; Content::Exists(path + ".json"))
            if (const Ref<QuestDef> definition = Assets::Load<QuestDef>(path))
                definitions.push_back(definition);
    return definitions;
}

} // namespace

bool SpecialEventManager::IsSpecialEventActive(std::string_view id) {
    return std::ranges::any_of(EnabledSpecialEvents(),
                               [&](const SharedSpecialEvent& event) { return event.Id == id && event.IsActive(); });
}

std::string SpecialEventManager::CurrentSpecialEventId() {
    const std::span events = EnabledSpecialEvents();
    // When several events run at once, the order in the game data decides.
    const auto running = std::ranges::find_if(events, &SharedSpecialEvent::IsActive);
    return running == events.end() ? "" : running->Id;
}

std::vector<Ref<QuestDef>> SpecialEventManager::GetSpecialEventQuestDefs(std::string_view id) {
    const std::span events = EnabledSpecialEvents();
    const auto event = std::ranges::find(events, id, &SharedSpecialEvent::Id);
    return event == events.end() ? std::vector<Ref<QuestDef>>{} : QuestDefsOf(*event);
}

// Definitions without a typeID are dropped here, unlike in GetSpecialEventQuestDefs. A quest named
// by two running events appears twice.
std::vector<Ref<QuestDef>> SpecialEventManager::GetCurrentSpecialEventsQuestDefs() {
    std::vector<Ref<QuestDef>> definitions;
    for (const SharedSpecialEvent& event : EnabledSpecialEvents())
        if (event.IsActive())
            std::ranges::copy_if(QuestDefsOf(event), std::back_inserter(definitions),
                                 [](const Ref<QuestDef>& definition) { return !definition->typeID.empty(); });
    return definitions;
}
