/*
 * Registers the asset and component classes of the characters with the engine's type list, by one
 * call that names each concrete class.
 */
#include "engine/describe/Types.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterCustomizationDef.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionAccessory.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/characters/NpcCharacter.h"

// A new concrete class needs a line here. Shared bases such as CharacterCustomizationDef and
// ExpressionAccessory are left out; the latter could not be created anyway, since its
// SetExpression is pure virtual.
void AddCharacterTypes(Types& types) {
    types.Add<AccessoryAdjuster>();
    types.Add<AccessoryData>();
    types.Add<AccessoryDef>();
    types.Add<CharacterBuilder>();
    types.Add<CharacterDef>();
    types.Add<CharacterHairColorDef>();
    types.Add<CharacterPieceData>();
    types.Add<CharacterPieceDef>();
    types.Add<CharacterRef>();
    types.Add<CharacterSkinDef>();
    types.Add<ExpressionController>();
    types.Add<EyeExpressionAccessory>();
    types.Add<KartCharacterController>();
    types.Add<MouthExpressionAccessory>();
    types.Add<NpcCharacter>();
}
