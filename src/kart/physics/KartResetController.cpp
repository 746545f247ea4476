/*
 * Watches a kart during the race and puts it back on the track when one of four checks fails.
 * ManualUpdate runs the checks in turn; three of them count seconds in a timer that falls back to
 * 0 once the fault ends, while the drive zone check acts at once. All of them end in ResetToTrack,
 * which clears the kart's state and leaves the new pose to PlaceOnTrack. Each reset also restarts
 * resetTimer, which holds back all checks for minTimeBetweenResets.
 */
#include "kart/physics/KartResetController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/SurfaceDef.h"
#include "kart/physics/WheelController.h"
#include "presentation/cosmetics/KartTrail.h"
#include "race/ai/KartAIController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/core/SceneReferences.h"
#include "race/ui/UIController.h"

namespace {

// CheckSurface judges the road by this wheel alone, so the kart needs at least three wheels in its
// list.
constexpr std::size_t backRightWheel = 2;

/// Only ground counts: on top of another kart or an obstacle the wheels would find nothing to stand on.
Vec3 GroundNear(Vec3 point) {
    const LayerMask ground = LayerMask::Of({"ground", "dynamic_ground"});
    // The ray starts 5 above the point, so ground that lies somewhat higher than the spline is
    // found too. For a point at height 10 and ground at 9.6 the result is 9.6; without a hit the
    // point itself is used.
    if (const std::optional<Hit> hit = Physics::Ray(point + Vec3{0, 5, 0}, Vec3::down, Physics::endless, ground))
        return hit->point;
    Log::Info("Reset raycast didn't hit track");
    return point;
}

} // namespace

void KartResetController::Describe(Description<KartResetController>& d) {
    d.Field("airborneResetThreshold", &KartResetController::airborneResetThreshold);
    d.Field("wrongDirectionResetThreshold", &KartResetController::wrongDirectionResetThreshold);
    d.Field("wrongDirectionNoticeThreshold", &KartResetController::wrongDirectionNoticeThreshold);
    d.Field("offroadResetThreshold", &KartResetController::offroadResetThreshold);
    d.Field("minTimeBetweenResets", &KartResetController::minTimeBetweenResets);
    d.Field("offroadShortcutResetThreshold", &KartResetController::offroadShortcutResetThreshold);
}

void KartResetController::OnCreate() {
    kartPhysicsController = Get<KartPhysicsController>();
    lapCheck = Get<LapCheck>();
}

void KartResetController::OnStart() {
    // The zone is read once, so moving it later has no effect. Without one, driveZoneBounds stays
    // empty and CheckDriveZone does nothing.
    if (SceneReferences::Instance() && SceneReferences::Instance()->driveZone) {
        const Transform& zone = *SceneReferences::Instance()->driveZone;
        driveZoneBounds = Box::Around(zone.Position(), zone.LocalScale() * 2);
    }
    kartTrail = InChildren<KartTrail>();
    // The own kart's trail stays off while the camera flies and is switched on by this event; for
    // other karts PlaceOnTrack does it directly.
    if (kartTrail && IsOwnKart())
        CameraFollowController::OnResetDone.Add(kartTrail, &KartTrail::EnableTrails);
}

void KartResetController::OnDestroy() {
    if (kartTrail)
        CameraFollowController::OnResetDone.Remove(kartTrail, &KartTrail::EnableTrails);
}

bool KartResetController::IsOwnKart() const {
    return kartPhysicsController->physicsSettings->IsOwnKart();
}

void KartResetController::ManualUpdate() {
    const Ref<RaceController> race = RaceController::Instance();
    if (!race || !race->HasStarted())
        return;
    const float frameTime = Time::Delta();
    // Counts only once the race has started, so the first checks also wait for
    // minTimeBetweenResets. Until then the other timers stand still.
    resetTimer += frameTime;
    if (resetTimer < minTimeBetweenResets)
        return;
    CheckDriveZone();
    CheckDirection(frameTime);
    CheckSurface(frameTime);
    CheckAirTime(frameTime);
}

void KartResetController::CheckDriveZone() {
    if (driveZoneBounds && !driveZoneBounds->Contains(transform->Position())) {
        Log::Info("drivezone reset");
        ResetToTrack();
    }
}

void KartResetController::CheckDirection(float frameTime) {
    // Negative when the kart's nose points more than 90 degrees away from the track's direction.
    // The way it moves does not matter, so reversing while facing forwards is not counted.
    const bool facesBackwards = Dot(lapCheck->GetSplineData().GetDirection(), transform->Forward()) < 0;
    wrongDirectionTimer = facesBackwards ? wrongDirectionTimer + frameTime : 0;
    if (wrongDirectionTimer >= wrongDirectionResetThreshold) {
        ResetToTrack();
        // ResetToTrack can return early and leave the timer as it was, so it is cleared here as
        // well.
        wrongDirectionTimer = 0;
    }
    NotifyWrongDirection(wrongDirectionTimer >= wrongDirectionNoticeThreshold);
}

// Acts only on a change, so it can be called every frame without switching the display again each
// time.
void KartResetController::NotifyWrongDirection(bool wrong) {
    if (wrong == WrongDirectionNotified)
        return;
    WrongDirectionNotified = wrong;
    // A rival that has spun round is no reason to warn the player.
    if (IsOwnKart() && UIController::Instance())
        UIController::Instance()->ActivateWrongWayElements(wrong);
}

void KartResetController::CheckSurface(float frameTime) {
    const Ref<SurfaceDef>& surface = kartPhysicsController->wheels[backRightWheel]->wheelData.GetSurfaceDef();
    if (!surface)
        return;
    if (surface->surfaceID == SurfaceDef::SurfaceID::RESET) {
        Log::Info("surface reset");
        ResetToTrack();
    }
    // Offroad means a surface on which a normal drift cannot start. With no surface under the
    // wheel the function has already returned, and the timer keeps its value.
    offroadTimer = surface->canStartDriftNormal ? 0 : offroadTimer + frameTime;
    // With the default thresholds a kart is reset after 4 seconds offroad, or after 10 on a
    // shortcut. The timer runs on in both cases, so a kart that leaves a shortcut after 6 seconds
    // and is still offroad is reset at once.
    if (offroadTimer >= offroadResetThreshold &&
        (!lapCheck->OnShortcut() || offroadTimer >= offroadShortcutResetThreshold)) {
        Log::Info("offroad reset");
        ResetToTrack();
        offroadTimer = 0;
    }
}

void KartResetController::CheckAirTime(float frameTime) {
    airborneTimer = kartPhysicsController->IsGrounded() ? 0 : airborneTimer + frameTime;
    if (airborneTimer >= airborneResetThreshold) {
        Log::Info("airborne reset");
        ResetToTrack();
        airborneTimer = 0;
    }
}

void KartResetController::ResetToTrack() {
    // While the camera is flying a reset, the call changes nothing: no timer restarts and the
    // count stays the same.
    if (CameraFollowController::Instance() && CameraFollowController::Instance()->isReseting)
        return;
    resetTimer = 0;
    if (!lapCheck)
        return;
    if (kartTrail)
        kartTrail->DisableTrails();
    Log::Info("reset to track");
    ++resetCount;
    wrongDirectionTimer = 0;
    NotifyWrongDirection(false);
    kartPhysicsController->Reset();
    Get<KartBoostController>()->landingBoostTimer = 0;
    PlaceOnTrack();
    if (const Ref<KartAIController> driver = InChildren<KartAIController>())
        driver->SetUseShortcut(false);
}

void KartResetController::PlaceOnTrack() {
    const MySplineResult spot = lapCheck->GetRespawnResult();
    // One unit above the ground, so that the kart drops onto its wheels and does not start inside
    // the track.
    const Vec3 position = GroundNear(spot.GetPosition()) + Vec3::up;
    const Quat rotation = LookRotation(spot.GetDirection(), Vec3::up);
    if (IsOwnKart() && CameraFollowController::Instance()) {
        // The camera takes over the move from here, so the pose of the own kart is not set in this
        // function.
        CameraFollowController::Instance()->InitReset(position, rotation, spot.GetDirection());
        return;
    }
    kartPhysicsController->rb->SetPose(position, rotation);
    // Has to follow SetPose, so that interpolation starts from the new pose and not from the place
    // the kart left.
    kartPhysicsController->InitInterpolation();
    if (kartTrail)
        kartTrail->EnableTrails();
}
