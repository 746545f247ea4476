#include "engine/describe/Types.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterCustomizationDef.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/KartCharacterController.h"

void AddCharacterTypes(Types& types) {
    types.Add<AccessoryDef>();
    types.Add<CharacterBuilder>();
    types.Add<CharacterDef>();
    types.Add<CharacterHairColorDef>();
    types.Add<CharacterPieceDef>();
    types.Add<CharacterSkinDef>();
    types.Add<KartCharacterController>();
}
