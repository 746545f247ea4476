#include "engine/render/RenderTypes.h"

#include "engine/describe/Types.h"
#include "engine/models/ModelTemplate.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/LevelsOfDetail.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/ProjectedShadow.h"
#include "engine/render/ShadeReceiver.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/TrailRenderer.h"

void AddRenderTypes(Types& types) {
    types.Add<Atmosphere>();
    types.Add<Camera>();
    types.Add<LevelsOfDetail>();
    types.Add<Light>();
    types.Add<LineRenderer>();
    types.Add<Material>();
    types.Add<MeshRenderer>();
    types.Add<Particles>();
    types.Add<ProjectedShadow>();
    types.Add<ShadeReceiver>();
    types.Add<SkinnedRenderer>();
    types.Add<Sprite>();
    types.Add<SpriteRenderer>();
    types.Add<TrailRenderer>();
    types.AddModelFormat(".glb", ReadModelTemplate);
}
