/*
 * Adds the components of both headers to the given type list, in alphabetical order.
 */
#include "engine/describe/Types.h"
#include "presentation/meshes/CombinedLightMaps.h"
#include "presentation/meshes/RenderImage.h"

void AddMeshTypes(Types& types) {
    types.Add<IgnoreCombineLightmaps>();
    types.Add<MeshCombineObject>();
    types.Add<RenderImage>();
    types.Add<SceneMeshCombinerHelper>();
}
