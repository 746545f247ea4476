#include "engine/describe/Types.h"
#include "ui/tooltips/ToolTipController.h"
#include "ui/tooltips/ToolTipManager.h"

void AddToolTipTypes(Types& types) {
    types.Add<OpenTooltip>();
    types.Add<ToolTipController>();
    types.Add<ToolTipManager>();
}
