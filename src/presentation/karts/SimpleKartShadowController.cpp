#include "presentation/karts/SimpleKartShadowController.h"

#include "engine/describe/Description.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/WheelController.h"

void SimpleKartShadowController::Describe(Description<SimpleKartShadowController>& d) {
    d.Field("yOffset", &SimpleKartShadowController::yOffset);
    d.Field("fadeSpeed", &SimpleKartShadowController::fadeSpeed);
    d.Field("fadeHeight", &SimpleKartShadowController::fadeHeight);
}

void SimpleKartShadowController::OnCreate() {
    const Ref<KartDef> kart = InParents<KartDef>();
    physics = InParents<KartPhysicsController>();
    visualRoot = kart->visualRoot;
    sprite = InChildren<SpriteRenderer>();
    sprite->sprite = kart->shadowSprite;
    groundLayers = Layer::Named("ground");
    positionFrom = positionTo = transform->LocalPosition();
}

std::optional<Plane> SimpleKartShadowController::FindGround() const {
    Vec3 points, normals;
    float count = 0;
    for (const Ref<WheelController>& wheel : physics->wheels) {
        if (wheel->IsGrounded()) {
            points += wheel->wheelData.hitInfo.point;
            normals += wheel->wheelData.hitInfo.normal;
            ++count;
        }
    }
    if (count > 0)
        return Plane::Through(points / count, normals);
    if (const std::optional<Hit> hit =
            Physics::Ray(physics->transform->Position(), Vec3::down, fadeHeight, groundLayers))
        return Plane::Through(hit->point, hit->normal);
    return {};
}

void SimpleKartShadowController::ManualFixedUpdate() {
    positionFrom = positionTo;
    rotationFrom = rotationTo;
    targetAlpha = 0;
    const std::optional<Plane> ground = FindGround();
    if (!ground)
        return;

    const Transform& body = *physics->transform;
    const float height = ground->Distance(body.Position());
    const Vec3 normal = body.DirectionToLocal(ground->normal);
    const Vec3 heading = visualRoot->LocalRotation() * Vec3::forward;
    positionTo = normal * (yOffset - height);
    rotationTo = LookRotation(ProjectOnPlane(heading, normal), normal);
    targetAlpha = Clamp01(1 - height / fadeHeight);
}

void SimpleKartShadowController::ManualLateUpdate() {
    const float fraction = Time::StepFraction();
    transform->SetLocalPose(Lerp(positionFrom, positionTo, fraction), Lerp(rotationFrom, rotationTo, fraction),
                            Vec3::one);
    sprite->color.a = MoveTowards(sprite->color.a, targetAlpha, Time::Delta() * fadeSpeed);
}
