#include "engine/describe/Types.h"
#include "ui/tutorial/MenuTutorialController.h"

void AddMenuTutorialTypes(Types& types) {
    types.Add<MenuTutorialController>();
}
