/*
 * Turns the kart's charge into a fill, a percentage and sparks. SetBattery has to come first: it
 * works out the speed gain at full charge and subscribes to the charge. From then on the charge
 * event stores the share and moves the bar, while OnFrame scales sparks and text by that same
 * share during the race. Pickups take their own path: a bolt flies to the icon and sets off the
 * gain effect when it arrives.
 */
#include "race/ui/BatteryDisplay.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Particles.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/PartHelper.h"
#include "race/core/RaceController.h"

void BatteryDisplay::Describe(Description<BatteryDisplay>& d) {
    d.Field("batteryIndicator", &BatteryDisplay::batteryIndicator, Mark::Required);
    d.Field("batteryCap", &BatteryDisplay::batteryCap, Mark::Required);
    d.Field("batteryIcon", &BatteryDisplay::batteryIcon, Mark::Required);
    d.Field("batteryEffectText", &BatteryDisplay::batteryEffectText, Mark::Required);
    d.Field("batteryAnimator", &BatteryDisplay::batteryAnimator, Mark::Required);
    d.Field("batterySparkle", &BatteryDisplay::batterySparkle, Mark::Required);
    d.Field("chargeEffectHUD", &BatteryDisplay::chargeEffectHUD);
    d.Field("chargeEffectHUDSpin", &BatteryDisplay::chargeEffectHUDSpin);
    d.Field("batterySparkMaxEmitCount", &BatteryDisplay::batterySparkMaxEmitCount);
    d.Field("batterySparkMaxLimit", &BatteryDisplay::batterySparkMaxLimit);
    d.Field("lightningBoltPrefab", &BatteryDisplay::lightningBoltPrefab);
    d.Field("lightningBoltEffectsParent", &BatteryDisplay::lightningBoltEffectsParent);
    d.Field("lightningFlyTime", &BatteryDisplay::lightningFlyTime);
}

void BatteryDisplay::OnFrame() {
    if (RaceController::Instance()->raceState != RaceState::RACE)
        return;
    batterySparkle->limit = ShareOf(batterySparkMaxLimit);
    batterySparkle->Emit(ShareOf(batterySparkMaxEmitCount));
    // The text is set only when the rounded number changes, not each frame. As shownEffect starts
    // at 0, nothing is written until the first other value.
    if (const int effect = ShareOf(batteryEffectMaxValue); effect != shownEffect) {
        shownEffect = effect;
        batteryEffectText->SetText(std::to_string(effect) + "%");
    }
}

void BatteryDisplay::SetBattery(KartBatteryController& kartBattery) {
    // A multiplier of 1.2 with a BatterySpeed of 1.5 gives 0.2 * 1.5 * 100 = 30, so the text reads
    // 15% at half charge.
    batteryEffectMaxValue =
        RoundToInt((kartBattery.speedIncreaseMultiplier - 1) * PartHelper::Effects().BatterySpeed * 100);
    kartBattery.OnChargePercentChanged.Add(this, &BatteryDisplay::OnChargeChanged);
}

void BatteryDisplay::PlayLightningPickupAnimation() {
    if (object->ActiveInHierarchy())
        Start(FlyBolt());
}

void BatteryDisplay::OnChargeReceived() {
    Flash(*chargeEffectHUD);
}

void BatteryDisplay::OnDriftPartChargeReceived() {
    Flash(*chargeEffectHUDSpin);
}

void BatteryDisplay::OnChargeLost() {
    batteryAnimator->Play("BatteryLose", 0, 0);
}

void BatteryDisplay::OnChargeChanged(float percent) {
    batteryPercentage = percent;
    const float shown = batteryIndicator->Fill();
    // Each event closes a twentieth of the gap: from 0.2 towards 0.8 the bar goes to 0.23. Within
    // 0.005 it snaps to the exact value. The bar moves only when the event is raised, whereas
    // batteryPercentage takes the new charge at once.
    const float fill = std::abs(percent - shown) > 0.005f ? Lerp(shown, percent, 0.05f) : percent;
    batteryIndicator->SetFill(fill);
    batteryCap->SetAnchoredPosition({fill * batteryIndicator->GetRect().Size().x, 0});
}

int BatteryDisplay::ShareOf(int whole) const {
    return RoundToInt(batteryPercentage * static_cast<float>(whole));
}

void BatteryDisplay::Flash(Particles& effect) {
    batteryAnimator->Play("BatteryGain", 0, 0);
    effect.Emit(effect.limit);
}

Routine BatteryDisplay::FlyBolt() {
    const Ref<SceneObject> bolt = SceneObject::Create(lightningBoltPrefab, lightningBoltEffectsParent);
    // Taken once in the parent's space, where the bolt starts at zero, so scaling this vector
    // gives the whole path.
    const Vec3 target = lightningBoltEffectsParent->transform->ToLocal(batteryIcon->Position());
    bolt->SetActive(true);
    for (float t = 0; t < 1; t += Time::Delta() / lightningFlyTime) {
        // Fast at first and slowing towards the icon: at half the time the bolt has covered 1 -
        // 0.25 = 0.75 of the way.
        bolt->transform->SetLocalPosition(target * (1 - Square(1 - t)));
        co_await NextFrame();
    }
    bolt->Destroy();
    OnChargeReceived();
}
