#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Camera;

struct SkyboxTriggerSettings {
    static void Describe(Description<SkyboxTriggerSettings>& d);

    float farClipLength = 1000;
    bool skyboxEnabled = true;

    bool operator==(const SkyboxTriggerSettings&) const = default;
};

/// A stretch of track in which the player sees less far, or no sky: a tunnel.
class SkyboxTrigger : public Component {
public:
    static void Describe(Description<SkyboxTrigger>& d);

    void OnTrigger(Phase phase, Ref<Collider> other) override;

    /// Only for the kart of the person at this device.
    static inline Event<SkyboxTriggerSettings> OnEnter, OnExit;

    SkyboxTriggerSettings settings;
};

/// Gives camera and sky the settings of the trigger that was entered last and not yet left.
class SkyboxTriggerController : public Component {
public:
    static void Describe(Description<SkyboxTriggerController>& d);

    void OnStart() override;

    void Set(const Ref<SceneObject>& sky, const Ref<Camera>& camera);
    void TriggerEnter(SkyboxTriggerSettings settings);
    void TriggerExit(SkyboxTriggerSettings settings);
    void SetSettings() const;

    SkyboxTriggerSettings defaultSettings;

private:
    Ref<SceneObject> skybox;
    Ref<Camera> cam;
    std::vector<SkyboxTriggerSettings> settingsList;
};
