#include "presentation/characters/CharacterCustomizationDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"

void CharacterCustomizationDef::Describe(Description<CharacterCustomizationDef>& d) {
    d.Field("alwaysUnlocked", &CharacterCustomizationDef::alwaysUnlocked);
    d.Field("rarity", &CharacterCustomizationDef::rarity);
}

// In a file "type" names the class, so the slots go by another word.
void CharacterPieceDef::Describe(Description<CharacterPieceDef>& d) {
    d.Base<CharacterCustomizationDef>();
    d.Field("slot", &CharacterPieceDef::type);
    d.Field("outfit", &CharacterPieceDef::outfit);
}

void AccessoryDef::Describe(Description<AccessoryDef>& d) {
    d.Base<CharacterCustomizationDef>();
    d.Field("slot", &AccessoryDef::type);
}
