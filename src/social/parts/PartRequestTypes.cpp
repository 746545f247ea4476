#include "engine/describe/Types.h"
#include "social/parts/PartRequestChatItem.h"
#include "social/parts/PartRequestPopup.h"

void AddPartRequestTypes(Types& types) {
    types.Add<PartRequestChatItem>();
    types.Add<PartRequestPopup>();
    types.Add<PartRequestPopupKartItem>();
    types.Add<PartRequestPopupPartItem>();
}
