#include "engine/describe/Types.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassPopupController.h"
#include "progression/pass/ZestPassPopupHelper.h"
#include "progression/pass/ZestPassPurchaseMenuController.h"
#include "progression/pass/ZestPassSkipPopupController.h"

void AddPassTypes(Types& types) {
    types.Add<ZestPassManager>();
    types.Add<ZestPassPopupController>();
    types.Add<ZestPassPopupHelper>();
    types.Add<ZestPassPurchaseMenuController>();
    types.Add<ZestPassSkipPopupController>();
}
