/*
 * Works out camera placements for three shots of a kart. SetKart must come first, since the
 * roadside shot and the one from ahead read the kart's interpolated position and its lap check.
 * The sweep only yields a direction, while the other two move the camera themselves. The shot from
 * ahead leaves the camera alone while there is no track to measure on.
 */
#include "race/camera/SpectatorShots.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/SplineSampler.h"
#include "net/game/MyInterpolateController.h"
#include "race/core/LapCheck.h"
#include "race/core/SceneReferences.h"

#include <algorithm>

namespace {

constexpr float sweepsPerSecond = 0.12f;
constexpr float secondsPerSpot = 2;
constexpr float searchMetres = 5;

// The y part is never above 0, so both ends of a sweep are level or point downwards.
Vec3 DrawSweepEnd() {
    const Vec2 around = Random::looks.InCircle();
    return Normalise(Vec3{around.x, -Random::looks.Float(0, 0.5f), around.y});
}

const SplineSampler* Track() {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    return scene ? scene->defaultSplineSampler.Get() : nullptr;
}

} // namespace

void SpectatorShots::Describe(Description<SpectatorShots>& d) {
    d.Field("lookAtPlayerOffset", &SpectatorShots::lookAtPlayerOffset);
    d.Field("lookAtPlayerDistance", &SpectatorShots::lookAtPlayerDistance);
    d.Field("lookAtPlayerYOffset", &SpectatorShots::lookAtPlayerYOffset);
}

void SpectatorShots::SetKart(const SceneObject& kart) {
    lapCheck = kart.Get<LapCheck>();
    targetInterpolateController = kart.InChildren<MyInterpolateController>();
}

void SpectatorShots::BeginSweep() {
    spectateAxis = DrawSweepEnd();
    spectateAxisTo = DrawSweepEnd();
}

Vec3 SpectatorShots::SweepDirection(float seconds) const {
    // At 0.12 sweeps a second, ends 90 degrees apart are 54 degrees into the turn after 5 seconds.
    // The whole turn takes about 8.3 seconds, after which the clamp holds the direction at its
    // end.
    const float degrees = Angle(spectateAxis, spectateAxisTo) * Clamp01(seconds * sweepsPerSecond);
    return TurnTowards(spectateAxis, spectateAxisTo, degrees);
}

void SpectatorShots::StepRoadside(Transform& camera, std::span<const Vec3> spots, float dt) {
    const Vec3 kart = targetInterpolateController->GetPosition();
    // Between changes of spot, or with no spots at all, the camera stays where it is and only
    // turns after the kart.
    if (spectateTrackTimer <= secondsPerSpot || spots.empty()) {
        camera.SetRotation(Slerp(camera.Rotation(), LookRotation(kart - camera.Position()), dt * 10));
        spectateTrackTimer += dt;
        return;
    }
    spectateTrackTimer = 0;

    const Vec3 road = lapCheck->result.GetPosition();
    const Vec3 nearest = std::ranges::min(spots, {}, [road](Vec3 spot) { return SquaredDistance(spot, road); });
    // If the nearest spot is still the same, the pose is left alone, so the smoothed turn goes on
    // without a jump.
    if (nearest != camera.Position())
        camera.SetPose(nearest, LookRotation(kart - nearest));
}

void SpectatorShots::BeginFromAhead(Transform& camera) {
    if (CanLookFromAhead())
        PlaceAhead(camera, PercentAhead());
}

void SpectatorShots::StepFromAhead(Transform& camera, float dt) {
    if (!CanLookFromAhead())
        return;
    const float percent = PercentAhead();
    // When the point passes the line, say from 0.98 to 0.01, smoothing would send the camera back
    // round the whole track, so it jumps. The starting value of 10 has the same effect on a first
    // step without a beginning.
    const bool hasWrapped = prevCamPercent >= percent + 0.2f;
    PlaceAhead(camera, hasWrapped ? percent : Lerp(prevCamPercent, percent, dt * 5));
}

bool SpectatorShots::CanLookFromAhead() const {
    return Track() && lapCheck && lapCheck->splineLength > 0;
}

// Searches only 5 metres either side of the last known place, so a nearby stretch of another part
// of the track isn't taken by mistake. On a 1000 metre track that is 0.005 each way, and an offset
// of 16 metres adds 0.016. A kart at 0.99 thus gives 1.006, which Repeat brings to 0.006. Needs
// CanLookFromAhead, as it divides by the length.
float SpectatorShots::PercentAhead() const {
    const float known = lapCheck->result.GetPercent();
    const float reach = searchMetres / lapCheck->splineLength;
    const MySplineResult kart =
        Track()->Project(targetInterpolateController->GetPosition(), Clamp01(known - reach), Clamp01(known + reach));
    return Repeat(kart.GetPercent() + lookAtPlayerOffset / lapCheck->splineLength, 1);
}

void SpectatorShots::PlaceAhead(Transform& camera, float percent) {
    // Keeps the percent really used, smoothed or not, as the start of the next step's smoothing.
    prevCamPercent = percent;
    const Vec3 kart = targetInterpolateController->GetPosition();
    const Vec3 ahead = Normalise(Track()->Evaluate(percent).GetPosition() - kart);
    camera.SetPosition(kart + ahead * lookAtPlayerDistance + Vec3::up * lookAtPlayerYOffset);
    camera.LookAt(kart);
}
