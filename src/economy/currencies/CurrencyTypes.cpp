#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/currencies/MissingCurrencyPopupHelper.h"
#include "engine/describe/Types.h"

void AddCurrencyTypes(Types& types) {
    types.Add<CurrencyAnimationController>();
    types.Add<CurrencyDef>();
    types.Add<CurrencyHelper>();
    types.Add<CurrencyManager>();
    types.Add<MissingCurrencyPopupHelper>();
}
