#pragma once

#include "engine/scene/SceneObject.h"

class DamageController;
class KartBatteryController;
class KartBoostController;
class KartCharacterController;
class KartEffectsController;
class KartMaterialController;
class KartResetController;
class KartSoundController;
class KartVisibilityController;
class KartVisualController;
class MultiplayerCar;
class SimpleKartShadowController;
class WeaponController;

/// Calls a kart's components each step and frame, in one fixed order, and spares those that only make looks while
/// nobody sees the kart. New behaviour of karts hooks in here.
class KartUpdateController : public Component {
public:
    void OnStart() override { Init(); }
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

    /// Components that are added afterwards are not picked up.
    void Init();

private:
    bool NeedsLooks() const;

    Ref<DamageController> damage;
    Ref<WeaponController> weapon;
    Ref<KartBoostController> boosts;
    Ref<KartBatteryController> battery;
    Ref<KartResetController> reset;
    Ref<MultiplayerCar> network;

    Ref<KartVisibilityController> visibility;
    Ref<KartMaterialController> materials;
    Ref<KartCharacterController> character;
    Ref<KartVisualController> visuals;
    Ref<KartEffectsController> effects;
    Ref<SimpleKartShadowController> shadow;
    Ref<KartSoundController> sound;
};
