/*
 * Colours the warning image from a wrapping timer and shows or hides it by switching its object.
 * Neither switch touches the timer, so the flicker goes on from wherever it stands.
 */
#include "weapons/objects/TargetLockController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "race/core/RaceController.h"

void TargetLockController::Describe(Description<TargetLockController>& d) {
    d.Field("targetLockImage", &TargetLockController::targetLockImage);
    d.Field("flickerTime", &TargetLockController::flickerTime);
}

void TargetLockController::OnFrame() {
    flickerTimer += Time::Delta();
    if (flickerTimer >= flickerTime)
        flickerTimer = 0;
    // Red for the first half of the cycle and white for the rest: with 0.25 seconds, the change
    // comes at 0.125.
    targetLockImage->SetColor(flickerTimer < flickerTime / 2 ? Color::red : Color::white);
}

void TargetLockController::ShowTargetLock() {
    targetLockImage->object->SetActive(true);
}

// A rocket also lets go when it is destroyed with its scene, which may be after the image.
void TargetLockController::HideTargetLock() {
    if (targetLockImage)
        targetLockImage->object->SetActive(false);
    else
        Log::Error("targetLockImage gameObject is null (TargetLockController.HideTargetLock()), " +
                   RaceController::Whereabouts());
}
