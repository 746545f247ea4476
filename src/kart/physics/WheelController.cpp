/*
 * Finds the ground below one wheel and writes it into `wheelData`. ManualFixedUpdate picks one of
 * three probes: the engine's colliders, the plane found last, or the collision tree. RecordHit
 * takes the distance as counted from the start of the probe's line and makes it count from the
 * wheel, while a failed probe goes to RecordMiss. ProbeLastPlane builds on the record of the step
 * before. GroundBetween leaves that record alone.
 */
#include "kart/physics/WheelController.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/SurfaceData.h"
#include "kart/physics/SurfaceDef.h"
#include "race/core/GameManager.h"
#include "race/core/SceneReferences.h"

using OptimizedRaycast::Raycast;

namespace {

/// Ground steeper than about 53 degrees is a wall.
constexpr float leastGroundNormalY = 0.6f;

// A normal with y 0.5, a slope of 60 degrees, carries only if the surface ignores the limit. Even
// then upright walls and overhangs don't, since y must be above 0.
bool Carries(Vec3 normal, const SurfaceData* ground) {
    const bool anySlope = ground && ground->surfaceDef && ground->surfaceDef->ignoreAngleLimit;
    return normal.y > (anySlope ? 0 : leastGroundNormalY);
}

} // namespace

void WheelController::WheelData::SetSurfaceDef(const Ref<SurfaceDef>& surface) {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    const Ref<SurfaceDef>& wanted = surface || !scene ? surface : scene->defaultSurface;
    // It seldom changes, and every wheel asks in every step.
    if (surfaceDef != wanted)
        surfaceDef = wanted;
}

void WheelController::Describe(Description<WheelController>& d) {
    d.Field("length", &WheelController::length);
    d.Field("layerMask", &WheelController::layerMask);
    d.Field("raycastInterval", &WheelController::raycastInterval);
    d.Field("useEngineRaycasts", &WheelController::useEngineRaycasts);
}

void WheelController::Init() {
    // Shared by all wheels, so those that start one after another get neighbouring numbers, and
    // with an interval above 1 their full queries fall on different frames.
    static int raycastDistCounter = 0;
    init = true;
    raycastDistribution = raycastDistCounter++;
    kartPhysics = InParents<KartPhysicsController>();
    // The scoring zones of a drift challenge lie on top of the road, and the tree knows nothing of them.
    if (!SceneReferences::Instance() || !SceneReferences::Instance()->collisionTree ||
        GameManager::gameType == GameType::DRIFT_CHALLENGE)
        useEngineRaycasts = true;
    // A wheel that has hit nothing yet still needs a surface, because RecordMiss sets none.
    wheelData.SetSurfaceDef({});
}

bool WheelController::IsFullQueryFrame() const {
    const int turn = Time::Frame() + raycastDistribution;
    // With an interval of 3 and a distribution of 1, frames 2, 5 and 8 are full. An interval of 0
    // must not reach the remainder, so there only a sum of 0 counts.
    return (raycastInterval == 0 ? turn : turn % raycastInterval) == 0;
}

void WheelController::ManualFixedUpdate() {
    if (!init)
        Init();
    const Vec3 up = kartPhysics->transformUp;
    const Vec3 position = transform->Position();
    const Vec3 start = position + up * length;

    if (useEngineRaycasts) {
        if (IsFullQueryFrame() ? ProbeEngine(start, up) : ProbeLastPlane(start, up))
            return RecordHit(cachedSurfaceData.Get());
    } else if (ProbeTree(start, up)) {
        return RecordHit(wheelData.hitInfo.triangle->surfaceData.Get());
    }
    RecordMiss(position - up * length);
}

std::optional<WheelController::Ground> WheelController::GroundBetween(Vec3 from, Vec3 to) const {
    const auto found = [](const auto& hit, const Ref<SurfaceData>& ground) {
        return Ground{Plane::Through(hit.point, hit.normal), Carries(hit.normal, ground.Get())};
    };
    if (useEngineRaycasts) {
        const std::optional<Hit> hit = Physics::Segment(from, to, layerMask);
        return hit ? std::optional(found(*hit, hit->collider->Get<SurfaceData>())) : std::nullopt;
    }
    OptimizedRaycast::RaycastHit hit;
    return Raycast::DoSweep(from, to, hit) ? std::optional(found(hit, hit.triangle->surfaceData)) : std::nullopt;
}

bool WheelController::ProbeEngine(Vec3 start, Vec3 up) {
    const std::optional<Hit> hit = Physics::Ray(start, -up, 2 * length, layerMask);
    // An engine hit has no triangle, and one left by the tree must not pass for it.
    wheelData.hitInfo.triangle = nullptr;
    if (!hit)
        return false;
    wheelData.hitInfo.distance = hit->distance;
    wheelData.hitInfo.point = hit->point;
    wheelData.hitInfo.normal = hit->normal;
    // The component is looked up only when the collider changes; steps between full queries use
    // the cached one.
    if (hit->collider != cachedCollider) {
        cachedCollider = hit->collider;
        cachedSurfaceData = cachedCollider->Get<SurfaceData>();
    }
    return true;
}

bool WheelController::ProbeLastPlane(Vec3 start, Vec3 up) {
    // After a miss the stored point is only the probe's end, which is no ground to extend.
    if (!wheelData.grounded)
        return false;
    OptimizedRaycast::RaycastHit& hit = wheelData.hitInfo;
    float distance = 0;
    Raycast::RaycastPlane(start, -up, hit.point, hit.normal, distance);
    // Put as a negation so that NaN fails too. A length of 0.6 lets 0 to 1.2 pass.
    if (!(distance >= 0 && distance <= 2 * length))
        return false;
    hit.point = start - up * distance;
    hit.distance = distance;
    hit.triangle = nullptr;
    return true;
}

bool WheelController::ProbeTree(Vec3 start, Vec3 up) {
    const Vec3 end = start - up * (2 * length);
    return IsFullQueryFrame() ? Raycast::DoRaycast(start, end, wheelData.hitInfo)
                              : Raycast::DoQuickRaycast(start, end, wheelData.hitInfo);
}

void WheelController::RecordHit(const SurfaceData* ground) {
    // Works in place, so it may run only once per probe. With a length of 0.6, a hit 0.5 from the
    // start becomes -0.1: ground above the wheel.
    wheelData.hitInfo.distance -= length;
    wheelData.isDynamic = ground && ground->isDynamic;
    wheelData.isDriftChallenge = ground && ground->isDriftChallenge;
    if (ground) {
        wheelData.dynamicRoot = ground->dynamicRoot;
        wheelData.SetSurfaceDef(ground->surfaceDef);
    } else {
        wheelData.SetSurfaceDef({});
    }
    wheelData.grounded = Carries(wheelData.hitInfo.normal, ground);
}

// Surface, normal and distance keep their last values, so in the air the wheel still names the
// ground it left.
void WheelController::RecordMiss(Vec3 probeEnd) {
    wheelData.grounded = false;
    wheelData.isDynamic = false;
    wheelData.isDriftChallenge = false;
    wheelData.hitInfo.point = probeEnd;
}
