#pragma once

#include "engine/scene/SceneObject.h"

#include <vector>

class Material;
class SpriteRenderer;

/// A pair of boost pads of which one is live at a time. The track's animations switch it, and let its lights flicker
/// as a warning.
class BoostPadSwitcher : public Component {
public:
    static void Describe(Description<BoostPadSwitcher>& d);

    void OnStart() override;
    void OnFrame() override;

    /// True makes pad A the live one, false pad B.
    void SwitchActive(bool activate);
    void SwitchFlickering(bool flicker);

    Ref<SceneObject> boostPadA, boostPadB;
    Ref<Material> enabledMaterial, disabledMaterial;
    Ref<SceneObject> lightsRoot;
    /// Shown while their pad is live.
    std::vector<Ref<SceneObject>> activateA, activateB;
    float fadeOutTime = 0.2f;

private:
    void SwitchPad(SceneObject& pad, const std::vector<Ref<SceneObject>>& companions, bool live) const;
    void ShowLights() const;

    std::vector<Ref<SpriteRenderer>> lights;
    bool flickering = false;
    bool fadingOut = true;
    float lightsAlpha = 1;
};
