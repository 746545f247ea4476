/*
 * Exposes a marker's settings and, when its object starts, fixes its sideways place on the track
 * and shapes its trigger collider for the drivers' searches.
 */
#include "race/ai/AIObstacle.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/SplineSampler.h"
#include "race/core/SceneReferences.h"

void AIObstacle::Describe(Description<AIObstacle>& d) {
    d.Field("isStatic", &AIObstacle::isStatic);
    d.Field("radius", &AIObstacle::radius);
    d.Field("isAttractor", &AIObstacle::isAttractor);
    d.Field("attractorType", &AIObstacle::attractorType);
}

void AIObstacle::OnStart() {
    // Attractors count as static, so the block below gives them an offset as well.
    isStatic |= isAttractor;
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    if (isStatic && scene && scene->defaultSplineSampler) {
        const MySplineResult nearest = scene->defaultSplineSampler->Project(Position());
        offset = Dot(Position() - nearest.GetPosition(), nearest.GetRight());
    }
    SetRadius(radius);
    Get<SphereCollider>()->trigger = true;
    object->SetLayer(Layer::Named("aiObstacle"));
}

void AIObstacle::SetRadius(float metres) {
    radius = metres;
    // The collider's radius is divided by the largest axis scale: 3 metres on an object scaled (1,
    // 2, 1) becomes 1.5. At zero scale the collider keeps its old radius.
    const Vec3 scale = Abs(transform->WorldScale());
    if (const float largest = std::max({scale.x, scale.y, scale.z}); largest > 0)
        Get<SphereCollider>()->SetRadius(radius / largest);
}

Vec3 AIObstacle::Position() const {
    return transform->Position();
}
