#pragma once

#include "engine/scene/Component.h"

#include <string_view>

/// On a kart that is only shown: it lets the body settle on its springs, and changes trail and decals in place.
class GarageKartController : public Component {
public:
    void OnEnable() override;
    void OnLateFrame() override;

    /// An empty template takes the trail off.
    void SetTrail(const Ref<SceneObject>& trail);
    /// As the decal manager has them for this kart.
    void SetDecals() const;

private:
    float fakeSuspensionTimer = 0;
    float amplitude = 0.07f;
    float startY = 0;
    Ref<SceneObject> currentTrail;
};

/// Shows one kart in its first paint, for the screens that reveal one.
class KartDisplay : public Component {
public:
    static void Describe(Description<KartDisplay>& d);

    void SpawnKart(std::string_view kartID) const;
    void OnDisable() override;

    Ref<SceneObject> kartRoot;
};
