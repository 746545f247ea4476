#include "engine/describe/Types.h"
#include "ui/popups/PopupAnimator.h"
#include "ui/popups/PopupController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/QuestProgressPanel.h"
#include "ui/popups/TimedPopupCloser.h"
#include "ui/popups/TopLayer.h"

void AddPopupTypes(Types& types) {
    types.Add<PopupAnimator>();
    types.Add<PopupController>();
    types.Add<PopupManager>();
    types.Add<TimedPopupCloser>();
    types.Add<QuestProgressPanel>();
    types.Add<TopLayer>();
}
