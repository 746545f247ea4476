/*
 * Adds the event components to the list; SpecialEventManager has only static functions and needs
 * no entry.
 */
#include "engine/describe/Types.h"
#include "progression/events/EventButtonController.h"
#include "progression/events/EventManager.h"
#include "progression/events/NotificationHelper.h"

void AddEventTypes(Types& types) {
    types.Add<EventButtonController>();
    types.Add<EventManager>();
    types.Add<NotificationHelper>();
}
