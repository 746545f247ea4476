#include "garage/drivers/FtueCharacterSelector.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "presentation/characters/CharacterDef.h"

void FtueCharacterSelector::Describe(Description<FtueCharacterSelector>& d) {
    d.Field("characterRoot", &FtueCharacterSelector::characterRoot, Mark::Required);
}

void FtueCharacterSelector::SetCharacterDef(const Ref<CharacterDef>& look) {
    characterDef = Assets::Copy(look);
}

void FtueCharacterSelector::UpdateSkin(const Ref<CharacterSkinDef>& skin) {
    constexpr std::string_view renderImageLayerName = "3D_UI";
    characterDef->characterSkinDef = skin;
    driver.Dress(characterDef, characterRoot, Layer::Named(renderImageLayerName));
}
