#include "engine/describe/Types.h"
#include "ui/marks/NewItemIndicator.h"
#include "ui/marks/NewItemNotificationController.h"

void AddMarkTypes(Types& types) {
    types.Add<NewItemIndicator>();
    types.Add<NewItemNotificationController>();
}
