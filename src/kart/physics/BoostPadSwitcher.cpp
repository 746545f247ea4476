/*
 * Swaps two boost pads between live and dead, and flickers a group of lights. SwitchActive gives
 * the pads opposite states, each with its collider, material and companion objects.
 * SwitchFlickering sets the mode; OnFrame then moves one shared alpha down and up, and ShowLights
 * copies it to the lights that OnStart collected.
 */
#include "kart/physics/BoostPadSwitcher.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"

void BoostPadSwitcher::Describe(Description<BoostPadSwitcher>& d) {
    d.Field("boostPadA", &BoostPadSwitcher::boostPadA);
    d.Field("boostPadB", &BoostPadSwitcher::boostPadB);
    d.Field("enabledMaterial", &BoostPadSwitcher::enabledMaterial);
    d.Field("disabledMaterial", &BoostPadSwitcher::disabledMaterial);
    d.Field("lightsRoot", &BoostPadSwitcher::lightsRoot);
    d.Field("activateA", &BoostPadSwitcher::activateA);
    d.Field("activateB", &BoostPadSwitcher::activateB);
    d.Field("fadeOutTime", &BoostPadSwitcher::fadeOutTime);
    d.Method("SwitchActive", &BoostPadSwitcher::SwitchActive);
    d.Method("SwitchFlickering", &BoostPadSwitcher::SwitchFlickering);
}

void BoostPadSwitcher::OnStart() {
    // The lights are gathered once, so renderers added under the root later don't flicker.
    if (lightsRoot)
        lights = lightsRoot->AllInChildren<SpriteRenderer>();
}

void BoostPadSwitcher::SwitchActive(bool activate) {
    SwitchPad(*boostPadA, activateA, activate);
    SwitchPad(*boostPadB, activateB, !activate);
}

void BoostPadSwitcher::SwitchPad(SceneObject& pad, const std::vector<Ref<SceneObject>>& companions, bool live) const {
    // Each pad object must carry both a BoxCollider and a MeshRenderer.
    pad.Get<BoxCollider>()->SetEnabled(live);
    pad.Get<MeshRenderer>()->shared = {live ? enabledMaterial : disabledMaterial};
    for (const Ref<SceneObject>& companion : companions)
        companion->SetActive(live);
}

void BoostPadSwitcher::SwitchFlickering(bool flicker) {
    flickering = flicker;
    if (flicker)
        return;
    // Flickering can stop in the middle of a fade, so the lights go back to full brightness here,
    // and the next flicker begins by fading out.
    lightsAlpha = 1;
    fadingOut = true;
    ShowLights();
}

void BoostPadSwitcher::OnFrame() {
    if (!flickering || !lightsRoot)
        return;
    const float fadeInTime = fadeOutTime * 0.25f;
    // The lights come back four times as fast as they go: with a fadeOutTime of 0.2 s, a frame of
    // 0.01 s takes 0.05 off the alpha or adds 0.2.
    lightsAlpha = Clamp01(lightsAlpha + Time::Delta() / (fadingOut ? -fadeOutTime : fadeInTime));
    if (lightsAlpha > 0)
        ShowLights();
    // The direction turns only at the ends: fading out lasts until the alpha is 0, fading in until
    // it is 1.
    fadingOut = fadingOut ? lightsAlpha > 0 : lightsAlpha >= 1;
}

void BoostPadSwitcher::ShowLights() const {
    for (const Ref<SpriteRenderer>& light : lights)
        light->color.a = lightsAlpha;
}
