/*
 * Registers the decal manager, the atlas and the projector with the type registry it is given.
 */
#include "engine/describe/Types.h"
#include "presentation/decals/DecalManager.h"
#include "presentation/decals/DecalProjector.h"

void AddDecalTypes(Types& types) {
    types.Add<DecalManager>();
    types.Add<MeshDecals::DecalAtlas>();
    types.Add<MeshDecals::DecalProjector>();
}
