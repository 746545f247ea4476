#include "engine/describe/Types.h"
#include "progression/events/NotificationHelper.h"

void AddEventTypes(Types& types) {
    types.Add<NotificationHelper>();
}
