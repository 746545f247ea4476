#include "weapons/ai/WeaponAIController.h"

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "weapons/core/WeaponController.h"

void WeaponAIController::ManualLateUpdate() {
    if (!boostTimer || !Enabled())
        return;
    *boostTimer -= Time::Delta();
    if (*boostTimer > 0)
        return;
    boostTimer.reset();
    if (const Ref<WeaponController> slot = Get<WeaponController>(); slot->HasBoost())
        slot->TryUseWeapon();
}

void WeaponAIController::SetUseBoostAtShortcut() {
    boostTimer = Random::rules.Float(0.7f, 0.9f);
}
