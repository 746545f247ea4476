/*
 * Fades fadeRoot in or out within a second through the object's ActionHandler.
 */
#include "race/ui/RaceFadeController.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float fadeTime = 1;

} // namespace

void RaceFadeController::Describe(Description<RaceFadeController>& d) {
    d.Field("fadeRoot", &RaceFadeController::fadeRoot);
}

void RaceFadeController::FadeFromBlack() {
    Get<Tessaly::ActionHandler>()->FadeTo(fadeRoot, 1, 0, fadeTime)->Disable(fadeRoot);
}

void RaceFadeController::FadeToBlack() {
    // FadeFromBlack leaves fadeRoot disabled at its end, so it must be switched on before it can
    // show.
    fadeRoot->SetActive(true);
    Get<Tessaly::ActionHandler>()->FadeTo(fadeRoot, 0, 1, fadeTime);
}
