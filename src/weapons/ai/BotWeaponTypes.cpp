/*
 * Registers the computer drivers' weapon component with the given type registry.
 */
#include "engine/describe/Types.h"
#include "weapons/ai/WeaponAIController.h"

void AddBotWeaponTypes(Types& types) {
    types.Add<WeaponAIController>();
}
