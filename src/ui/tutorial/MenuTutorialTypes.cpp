/*
 * Hands the component classes of the menu tutorial to the given type registry, in one function
 * that keeps no state of its own.
 */
#include "engine/describe/Types.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/MenuTutorialHandController.h"
#include "ui/tutorial/MenuTutorialLayer.h"
#include "ui/tutorial/TutorialOverlay.h"
#include "ui/tutorial/TutorialUITarget.h"

void AddMenuTutorialTypes(Types& types) {
    types.Add<MenuTutorialController>();
    types.Add<MenuTutorialHandController>();
    types.Add<MenuTutorialLayer>();
    types.Add<TutorialOverlay>();
    types.Add<TutorialUITarget>();
}
