#pragma once

#include "engine/scene/Component.h"
#include "weapons/core/WeaponDef.h"

class MeshRenderer;

/// Dresses the weapons for the special event that is running, when a race's scene starts.
class WeaponVisualManager : public Component {
public:
    struct EventWeaponVisuals {
        static void Describe(Description<EventWeaponVisuals>& d);

        std::string eventName;
        std::vector<WeaponVisuals> visuals;
    };

    static void Describe(Description<WeaponVisualManager>& d);

    void OnStart() override;

    std::vector<EventWeaponVisuals> alternateWeaponVisuals;
};

/// On a weapon's template: swaps the texture of its model. The material is shared, so every copy shows it.
class WeaponTextureChanger : public Component {
public:
    static void Describe(Description<WeaponTextureChanger>& d);

    void SetTexture(const Ref<Texture>& texture) const;
    void SetDefaultTexture() const { SetTexture(defaultTexture); }

    Ref<Texture> defaultTexture;
    Ref<MeshRenderer> meshRenderer;
};
