/*
 * Changes the view distance and the sky's visibility while the local player's kart is inside
 * trigger volumes. The triggers raise static events that carry their settings; the controller
 * keeps the settings of those not yet left in a list and applies the last, or the defaults if the
 * list is empty. Camera and sky object come from outside through `Set`, and either may be missing.
 */
#include "presentation/lighting/SkyboxTrigger.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "net/game/MultiplayerCar.h"
#include "net/transport/NetUtils.h"
#include "race/results/ResultsController.h"

#include <algorithm>

void SkyboxTriggerSettings::Describe(Description<SkyboxTriggerSettings>& d) {
    d.Field("farClipLength", &SkyboxTriggerSettings::farClipLength);
    d.Field("skyboxEnabled", &SkyboxTriggerSettings::skyboxEnabled);
}

void SkyboxTrigger::Describe(Description<SkyboxTrigger>& d) {
    d.Field("settings", &SkyboxTrigger::settings);
}

void SkyboxTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase == Phase::Stay)
        return;
    // Other karts pass through the same volumes and must not change this player's view.
    if (const Ref<MultiplayerCar> kart = other->InParents<MultiplayerCar>(); kart && kart->IsMe())
        (phase == Phase::Enter ? OnEnter : OnExit).Raise(settings);
}

void SkyboxTriggerController::Describe(Description<SkyboxTriggerController>& d) {
    d.Field("defaultSettings", &SkyboxTriggerController::defaultSettings);
}

void SkyboxTriggerController::OnStart() {
    SkyboxTrigger::OnEnter.Add(this, &SkyboxTriggerController::TriggerEnter);
    SkyboxTrigger::OnExit.Add(this, &SkyboxTriggerController::TriggerExit);
    // The kart may be in a tunnel when it is put away for the podium, and then never leaves it.
    ResultsController::OnLoadResults.Add(this, [this] {
        // A later exit event then finds nothing to erase and merely applies the current settings
        // again.
        settingsList.clear();
        SetSettings();
    });
}

// Only stores the two; they take on settings at the next call of `SetSettings`.
void SkyboxTriggerController::Set(const Ref<SceneObject>& sky, const Ref<Camera>& camera) {
    skybox = sky;
    cam = camera;
}

void SkyboxTriggerController::TriggerEnter(SkyboxTriggerSettings settings) {
    settingsList.push_back(settings);
    SetSettings();
}

void SkyboxTriggerController::TriggerExit(SkyboxTriggerSettings settings) {
    // Searched by value, since triggers may overlap: enter A, enter B, leave A turns [A, B] into
    // [B], and B stays in force. Equal settings are listed once per entry, and an exit removes one
    // of them.
    if (const auto found = std::ranges::find(settingsList, settings); found != settingsList.end())
        settingsList.erase(found);
    SetSettings();
}

void SkyboxTriggerController::SetSettings() const {
    const SkyboxTriggerSettings& settings = settingsList.empty() ? defaultSettings : settingsList.back();
    if (cam)
        cam->far = settings.farClipLength;
    if (skybox)
        NetUtils::SetActiveFast(skybox, settings.skyboxEnabled);
}
