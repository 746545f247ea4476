/*
 * Aims a shadow projector at the kart from above, tilted partly towards the way the light falls.
 * `OnStart` collects the meshes that receive the shadow and reads the light's direction once;
 * `OnLateFrame` then places the projector anew in each frame. `CanFall` has to be true before this
 * starts, since `OnStart` uses the scene's references without asking.
 */
#include "presentation/karts/CarShadowController.h"

#include "engine/describe/Description.h"
#include "engine/render/ProjectedShadow.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "kart/data/KartDef.h"
#include "presentation/karts/ShadowTarget.h"
#include "race/core/SceneReferences.h"

namespace {

constexpr float projectorDistance = 3;

} // namespace

void CarShadowController::Describe(Description<CarShadowController>& d) {
    d.Field("visualTarget", &CarShadowController::visualTarget, Mark::Required);
    d.Field("maxAngle", &CarShadowController::maxAngle);
}

bool CarShadowController::CanFall() {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    return scene && scene->binaryRoot && scene->light;
}

void CarShadowController::OnStart() {
    const SceneReferences& scene = *SceneReferences::Instance();
    const Ref<KartDef> model = InParents<KartDef>();
    kartTransform = model->transform;
    // Kept from the start on, so a light that turns later does not move the shadow.
    lightForward = scene.light->transform->Forward();
    const Ref<ProjectedShadow> projector = Get<ProjectedShadow>();
    projector->sprite = model->shadowSprite;
    for (const Ref<MeshRenderer>& road : scene.binaryRoot->AllInChildren<MeshRenderer>())
        projector->AddTarget(road);
    for (const Ref<ShadowTarget>& floor : Scenes::FindAll<ShadowTarget>())
        floor->Initialize(transform);
}

void CarShadowController::OnLateFrame() {
    const Vec3 down = -kartTransform->Up();
    // The sum of the two directions points midway between them. Light at 40 degrees from the
    // kart's down tilts the shadow by 20; at 80 degrees it would be 40, which `maxAngle` holds at
    // 30.
    const Vec3 direction = TurnTowards(down, lightForward + down, maxAngle);
    // The projector stands back against its own direction so that it looks at the kart. The kart's
    // forward serves as its upward direction, which makes the shadow turn with the kart.
    transform->SetPose(visualTarget->Position() - direction * projectorDistance,
                       LookRotation(direction, visualTarget->Forward()));
}
