#include "garage/scene/RotationController.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "ui/menu/MenuStateController.h"

#include <numeric>

namespace {

constexpr std::size_t framesAveraged = 4;
/// A stage coasts on at this share of the finger's speed.
constexpr float coastingShare = 0.5f;
constexpr float steepestTilt = 35;

} // namespace

void RotationController::Describe(Description<RotationController>& d) {
    d.Field("defaultAngle", &RotationController::defaultAngle);
    d.Field("rearAngle", &RotationController::rearAngle);
    d.Field("rotateSpeed", &RotationController::rotateSpeed);
    d.Field("rotateInertia", &RotationController::rotateInertia);
    d.Field("resetRotationTime", &RotationController::resetRotationTime);
    d.Field("resetRotationLerpValue", &RotationController::resetRotationLerpValue);
    d.Field("tiltLift", &RotationController::tiltLift);
    d.Method("OnBeginDrag", &RotationController::OnBeginDrag);
    d.Method("OnRotate", &RotationController::OnRotate);
    d.Method("OnEndDrag", &RotationController::OnEndDrag);
}

void RotationController::OnCreate() {
    MenuStateController::OnMenuStateChanged.Add(this, &RotationController::OnMenuStateChanged);
    restPosition = transform->LocalPosition();
    Place();
}

void RotationController::OnMenuStateChanged(std::string) {
    moveCamera = true;
    rotating = false;
}

void RotationController::ChangeYAxisRotation(bool tilts) {
    YAxisRotation = tilts;
    moveCamera = moveCamera || !tilts;
}

void RotationController::ShowRear(bool shows) {
    const float before = RestAngle();
    showsRear = shows;
    angles.x += before - RestAngle();
    isSentToRest = true;
}

void RotationController::OnRotate(Vec2 rotateAmount) {
    if (!moveCamera || Time::Delta() <= 0)
        return;
    const Vec2 turn = -Vec2{rotateAmount.x, YAxisRotation ? rotateAmount.y : 0} * rotateSpeed;
    angles += turn;
    velocities.push_back(turn / Time::Delta() * coastingShare);
    if (velocities.size() > framesAveraged)
        velocities.pop_front();
    resetRotationTimer = 0;
    rotating = true;
    isSentToRest = false;
}

void RotationController::OnEndDrag() {
    const auto count = static_cast<float>(std::max<std::size_t>(velocities.size(), 1));
    velocity = std::accumulate(velocities.begin(), velocities.end(), Vec2{}) / count;
    rotating = false;
}

void RotationController::OnLateFrame() {
    const float dt = Time::Delta();
    const bool staysAsLeft = !moveCamera || resetRotationTime < 0;
    if (isSentToRest || (!rotating && !staysAsLeft && resetRotationTimer >= resetRotationTime)) {
        angles *= std::pow(1 - resetRotationLerpValue, 60 * dt);
        isSentToRest = isSentToRest && Length(angles) > 0.5f;
    } else if (!rotating && !staysAsLeft) {
        resetRotationTimer += dt;
        velocity *= std::pow(rotateInertia, dt);
        angles += velocity * dt;
    }
    angles = {std::remainder(angles.x, 360.0f), Clamp(angles.y, 0.0f, steepestTilt)};
    Place();
}

void RotationController::Place() const {
    const Quat tilt = AngleAxis(-angles.y, Vec3::right);
    const float lift = tiltLift * (tilt * Vec3::forward).y;
    transform->SetLocalPosition(restPosition + Vec3::up * lift);
    transform->SetLocalRotation(tilt * AngleAxis(RestAngle() + angles.x, Vec3::up));
}
