#include "engine/describe/Types.h"
#include "services/notifications/LocalNotificationSender.h"

void AddNotificationTypes(Types& types) {
    types.Add<LocalNotificationSender>();
}
