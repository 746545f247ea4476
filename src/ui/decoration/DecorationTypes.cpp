/*
 * Adds the menu's decoration components to the given type table.
 */
#include "engine/describe/Types.h"
#include "ui/decoration/CountdownTimer.h"
#include "ui/decoration/DragImageEnabler.h"
#include "ui/decoration/MainMenuBackgroundController.h"
#include "ui/decoration/MenuMotion.h"
#include "ui/decoration/RectAnimator.h"
#include "ui/decoration/UIIndicatorHelper.h"

void AddDecorationTypes(Types& types) {
    types.Add<CountdownTimer>();
    types.Add<DragImageEnabler>();
    types.Add<MainMenuBackgroundController>();
    // Shares the header MenuMotion.h with ScrollingBG, which is why neither has an include of its
    // own name.
    types.Add<MenuImageMover>();
    types.Add<RectAnimator>();
    types.Add<ScrollingBG>();
    types.Add<UIIndicatorHelper>();
}
