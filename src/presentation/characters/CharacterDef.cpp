#include "presentation/characters/CharacterDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"

void CharacterDef::Describe(Description<CharacterDef>& d) {
    d.Field("outfit", &CharacterDef::outfit);
    d.Field("crest", &CharacterDef::crest);
}
