/*
 * Two components that set something once, when they start, and do not look at it again afterwards.
 */
#include "presentation/environment/SceneSwitches.h"

#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "progression/career/FtueCupController.h"
#include "progression/events/SpecialEventManager.h"

void EnableDepthTexture::OnStart() {
    Get<Camera>()->depthTexture = true;
}

void SpecialEventObject::Describe(Description<SpecialEventObject>& d) {
    d.Field("visibleDuringFtue", &SpecialEventObject::visibleDuringFtue);
    d.Field("specialEventId", &SpecialEventObject::specialEventId);
}

// An event that begins or ends later changes nothing here. `FtueCupController` is asked last, and
// needs to exist just when the event is active and `visibleDuringFtue` is false.
void SpecialEventObject::OnStart() {
    object->SetActive(SpecialEventManager::IsSpecialEventActive(specialEventId) &&
                      (visibleDuringFtue || FtueCupController::Instance()->IsFtueCupFinished()));
}
