#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class KartExhaustController;

/// Makes a kart's model tremble with its engine: always in menus, and on the grid until the race starts, harder while
/// the player charges the start boost.
class KartShaker : public Component {
public:
    static void Describe(Description<KartShaker>& d);

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    /// From now on KartVisualController calls `ShakeKart`. No kart trembles while it drives, whatever it asks for.
    void InitializeRaceShakeSettings(float speed, float shakeX, float shakeY, bool shakeDuringDriving);
    void IsLocalPlayerCheck(bool isMe);
    void SetExhaustController(const Ref<KartExhaustController>& controller);

    void ShakeKart();
    void OnStartBoostUpdate(float boost, bool input);
    void OnRaceStart();

    float GetShakeSpeed() const { return shakeSpeed; }
    void SetShakeSpeed(float newValue) { shakeSpeed = newValue; }

private:
    float shakeSpeed = 30;
    float shakeAmountY = 0.005f;
    float shakeAmountX = 0.001f;
    bool shakeInMenu = true;
    bool isShaking = true;
    float timer = 0;
    float boostMultiplier = 1;
    Vec3 originalPosition;
    Ref<KartExhaustController> exhaustController;
};
