#include "engine/describe/Types.h"
#include "garage/drivers/CharacterMenuController.h"
#include "garage/drivers/CharacterSelector.h"

void AddGarageDriverTypes(Types& types) {
    types.Add<CharacterMenuController>();
    types.Add<CharacterSelector>();
}
