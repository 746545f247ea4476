#include "progression/events/SpecialEventManager.h"

#include "backend/data/Shared.h"

#include <algorithm>
#include <span>

namespace {

std::span<const SharedSpecialEvent> EnabledSpecialEvents() {
    const SharedSpecialEvents& section = Shared::sharedData().SpecialEvents;
    return section.SpecialEventsEnabled ? section.Events : std::span<const SharedSpecialEvent>{};
}

} // namespace

bool SpecialEventManager::IsSpecialEventActive(std::string_view id) {
    return std::ranges::any_of(EnabledSpecialEvents(),
                               [&](const SharedSpecialEvent& event) { return event.Id == id && event.IsActive(); });
}

std::string SpecialEventManager::CurrentSpecialEventId() {
    const std::span events = EnabledSpecialEvents();
    const auto running = std::ranges::find_if(events, &SharedSpecialEvent::IsActive);
    return running == events.end() ? "" : running->Id;
}
