/*
 * Registers decals, skins, trails and the trail component with the engine's described types.
 */
#include "engine/describe/Types.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/cosmetics/KartTrail.h"

void AddCosmeticTypes(Types& types) {
    types.Add<KartDecalDef>();
    types.Add<KartSkinDef>();
    types.Add<KartTrail>();
    types.Add<KartTrailDef>();
}
