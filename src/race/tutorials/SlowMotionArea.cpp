#include "race/tutorials/SlowMotionArea.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "race/tutorials/TimeScaleManager.h"
#include "race/ui/UIController.h"

#include <utility>

namespace {

// Asked at each touch: an area is there before the karts are.
bool IsPlayerCollider(const Ref<Collider>& collider) {
    const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart();
    return kart && kart->Get<KartPhysicsSettings>()->hitCollider == collider;
}

} // namespace

void SlowMotionArea::Describe(Description<SlowMotionArea>& d) {
    d.Field("startPoint", &SlowMotionArea::startPoint);
    d.Field("endPoint", &SlowMotionArea::endPoint);
    d.Field("timeScaleCurve", &SlowMotionArea::timeScaleCurve);
    d.Field("tutorialID", &SlowMotionArea::tutorialID);
}

void SlowMotionArea::OnTrigger(Phase phase, Ref<Collider> other) {
    if (!IsPlayerCollider(other))
        return;

    if (phase == Phase::Enter) {
        // Who is put back on the road here, or turns round, has read it.
        if (!std::exchange(hasOpenedTutorial, true))
            UIController::Instance()->OpenTutorial(tutorialID, 0.5f);
    } else if (phase == Phase::Stay) {
        PlayerInArea = true;
        const Vec3 way = endPoint->Position() - startPoint->Position();
        const float along = Dot(other->transform->Position() - startPoint->Position(), way);
        TimeScaleManager::Instance()->SetTargetScale(timeScaleCurve.At(InverseLerp(0, SquaredLength(way), along)), 10);
    } else {
        PlayerInArea = false;
        TimeScaleManager::Instance()->ResetScale();
    }
}

void SlowMotionArea::Disable() {
    TimeScaleManager::Instance()->ResetScale(7);
    PlayerInArea = false;
    object->SetActive(false);
}
