#pragma once

#include "engine/scene/Component.h"

class Animator;
class Image;
class KartBatteryController;
class RectTransform;
class Text;
class Particles;

/// The battery of the race display: its charge, the speed that it gives, and the bolts that fly to it from coins.
class BatteryDisplay : public Component {
public:
    static void Describe(Description<BatteryDisplay>& d);

    void OnFrame() override;

    void SetBattery(KartBatteryController& kartBattery);
    void PlayLightningPickupAnimation();
    void OnChargeReceived();
    void OnDriftPartChargeReceived();
    void OnChargeLost();

    Ref<Image> batteryIndicator;
    /// It rides on the end of the fill.
    Ref<RectTransform> batteryCap;
    Ref<Transform> batteryIcon;
    Ref<Text> batteryEffectText;
    Ref<Animator> batteryAnimator;
    Ref<Particles> batterySparkle, chargeEffectHUD, chargeEffectHUDSpin;
    /// At full charge: sparks a frame, and at a time.
    int batterySparkMaxEmitCount = 5;
    int batterySparkMaxLimit = 20;
    Ref<SceneObject> lightningBoltPrefab;
    /// Bolts set out from its origin.
    Ref<SceneObject> lightningBoltEffectsParent;
    float lightningFlyTime = 0.35f;

private:
    void OnChargeChanged(float percent);
    int ShareOf(int whole) const;
    void Flash(Particles& effect);
    Routine FlyBolt();

    float batteryPercentage = 0;
    /// The speed that a full battery adds, in percent, and what the text says now.
    int batteryEffectMaxValue = 0;
    int shownEffect = 0;
};
