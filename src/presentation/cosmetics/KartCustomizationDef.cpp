/*
 * Names the fields of paint jobs, trails and decals for the description system and looks up their
 * rarity. The derived types describe the shared base first and then add their own fields.
 */
#include "presentation/cosmetics/KartCustomizationDef.h"

#include "backend/data/SharedCars.h"
#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartManager.h"

void KartCustomizationDef::Describe(Description<KartCustomizationDef>& d) {
    d.Field("skinID", &KartCustomizationDef::skinID);
    d.Field("friendlyNameTranslationKey", &KartCustomizationDef::friendlyNameTranslationKey);
    d.Field("icon", &KartCustomizationDef::icon);
    d.Field("IncludedInFtue", &KartCustomizationDef::IncludedInFtue);
}

// Asks KartManager by skinID and keeps a found rarity in the mutable member, so later calls skip
// the search. An unlisted skin gives COMMON without storing it, so the next call asks again and
// can still find an entry added since.
Rarity KartCustomizationDef::Rarity() const {
    if (!rarity)
        if (const std::optional<SharedCarSkin> listed = KartManager::Instance()->GetSharedCarSkin(skinID))
            rarity = ParseEnum<::Rarity>(listed->Rarity);
    return rarity.value_or(::Rarity::COMMON);
}

void ExhaustAlignment::Describe(Description<ExhaustAlignment>& d) {
    d.Field("LocalPosition", &ExhaustAlignment::LocalPosition);
    d.Field("LocalRotation", &ExhaustAlignment::LocalRotation);
}

void KartSkinDef::Describe(Description<KartSkinDef>& d) {
    d.Base<KartCustomizationDef>();
    // The only field here that is marked as required.
    d.Field("kartIcon", &KartSkinDef::kartIcon, Mark::Required);
    d.Field("TextureName", &KartSkinDef::TextureName);
    d.Field("EffectMapName", &KartSkinDef::EffectMapName);
    d.Field("CarModel", &KartSkinDef::CarModel);
    d.Field("ExhaustAlignments", &KartSkinDef::ExhaustAlignments);
}

void KartTrailDef::Describe(Description<KartTrailDef>& d) {
    d.Base<KartCustomizationDef>();
    d.Field("trail", &KartTrailDef::trail);
}

void KartDecalDef::Describe(Description<KartDecalDef>& d) {
    d.Base<KartCustomizationDef>();
    d.Field("DecalMaterial", &KartDecalDef::DecalMaterial);
}
