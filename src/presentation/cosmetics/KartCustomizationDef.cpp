#include "presentation/cosmetics/KartCustomizationDef.h"

#include "backend/data/SharedCars.h"
#include "engine/describe/Description.h"
#include "engine/render/Mesh.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartManager.h"

void KartCustomizationDef::Describe(Description<KartCustomizationDef>& d) {
    d.Field("skinID", &KartCustomizationDef::skinID);
    d.Field("IncludedInFtue", &KartCustomizationDef::IncludedInFtue);
    d.Field("rarity", &KartCustomizationDef::rarity);
}

Rarity KartCustomizationDef::Rarity() const {
    if (!knownRarity) {
        const std::optional<SharedCarSkin> listed = KartManager::Instance()->GetSharedCarSkin(skinID);
        knownRarity = listed ? ParseEnum<::Rarity>(listed->Rarity).value_or(rarity) : rarity;
    }
    return *knownRarity;
}

void ExhaustAlignment::Describe(Description<ExhaustAlignment>& d) {
    d.Field("LocalPosition", &ExhaustAlignment::LocalPosition);
    d.Field("LocalRotation", &ExhaustAlignment::LocalRotation);
}

void KartSkinDef::Describe(Description<KartSkinDef>& d) {
    d.Base<KartCustomizationDef>();
    d.Field("TextureName", &KartSkinDef::TextureName);
    d.Field("EffectMapName", &KartSkinDef::EffectMapName);
    d.Field("CarModel", &KartSkinDef::CarModel);
    d.Field("ExhaustAlignments", &KartSkinDef::ExhaustAlignments);
}

void KartTrailDef::Describe(Description<KartTrailDef>& d) {
    d.Base<KartCustomizationDef>();
    d.Field("TrailObject", &KartTrailDef::TrailObject);
}

void KartDecalDef::Describe(Description<KartDecalDef>& d) {
    d.Base<KartCustomizationDef>();
    d.Field("picture", &KartDecalDef::picture);
}
