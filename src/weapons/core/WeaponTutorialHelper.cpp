/*
 * Switches the highlight and the vignette of the weapon tutorial. Ending it hides the highlight at
 * once but lets the vignette fade.
 */
#include "weapons/core/WeaponTutorialHelper.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "race/tutorials/RaceVignette.h"

void WeaponTutorialHelper::Describe(Description<WeaponTutorialHelper>& d) {
    d.Field("highlight", &WeaponTutorialHelper::highlight, Mark::Required);
    d.Field("vignette", &WeaponTutorialHelper::vignette, Mark::Required);
}

void WeaponTutorialHelper::ToggleHighlight(bool active) {
    highlight->SetActive(active);
}

void WeaponTutorialHelper::ShowVignette() {
    vignette->object->SetActive(true);
    vignette->FadeIn();
}

void WeaponTutorialHelper::EndTutorial() {
    ToggleHighlight(false);
    // A vignette that was never shown has nothing to fade, so it is left alone.
    if (vignette->object->ActiveSelf())
        vignette->FadeOut();
}
