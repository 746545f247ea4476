/*
 * Shakes a transform along a sine around the local position it had at the start. In menus each
 * frame drives it; for a race the calls come from outside, and the start boost makes the shake
 * both faster and wider. The start of the race ends it and puts the transform back.
 */
#include "presentation/karts/KartShaker.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/karts/KartExhaustController.h"
#include "race/core/RaceController.h"
#include "race/ui/StartBoostController.h"

void KartShaker::Describe(Description<KartShaker>& d) {
    d.Field("shakeSpeed", &KartShaker::shakeSpeed);
    d.Field("shakeAmountY", &KartShaker::shakeAmountY);
    d.Field("shakeAmountX", &KartShaker::shakeAmountX);
    d.Field("shakeInMenu", &KartShaker::shakeInMenu);
    d.Field("isShaking", &KartShaker::isShaking);
}

void KartShaker::OnStart() {
    originalPosition = transform->LocalPosition();
    // InitializeRaceShakeSettings clears shakeInMenu, so it has to run before this for the race
    // start to be heard.
    if (!shakeInMenu)
        RaceController::OnRaceStart.Add(this, &KartShaker::OnRaceStart);
}

void KartShaker::OnFrame() {
    if (shakeInMenu)
        ShakeKart();
}

void KartShaker::OnDestroy() {
    // Both events are static and outlive the kart, so they must not keep a handler to it.
    RaceController::OnRaceStart.Remove(this, &KartShaker::OnRaceStart);
    StartBoostController::OnStartBoostUpdate.Remove(this, &KartShaker::OnStartBoostUpdate);
}

void KartShaker::InitializeRaceShakeSettings(float speed, float shakeX, float shakeY, bool /*shakeDuringDriving*/) {
    shakeSpeed = speed;
    shakeAmountX = shakeX;
    shakeAmountY = shakeY;
    shakeInMenu = false;
    timer = 0;
}

void KartShaker::IsLocalPlayerCheck(bool isMe) {
    // Only the local player's charge counts, and shakeInMenu must have been cleared before this
    // call.
    if (isMe && !shakeInMenu)
        StartBoostController::OnStartBoostUpdate.Add(this, &KartShaker::OnStartBoostUpdate);
}

void KartShaker::SetExhaustController(const Ref<KartExhaustController>& controller) {
    // A null is stored as well; the users of this field test it, so the kart shakes without
    // exhausts too.
    exhaustController = controller;
    if (!controller)
        Log::Error("ExhaustController was null in object: " + InParents<MultiplayerCar>()->object->name);
}

void KartShaker::ShakeKart() {
    if (!isShaking)
        return;
    // The phase is summed up step by step, so a change of boostMultiplier alters the pace without
    // a jump in the sine.
    timer += Time::Delta() * shakeSpeed * boostMultiplier;
    // At a boost of 1 the multiplier is 2, and the default height of 0.005 becomes 0.01.
    const Vec3 offset = Vec3{shakeAmountX, shakeAmountY, 0} * (std::sin(timer) * boostMultiplier);
    // Depth is taken from the present position, so a move along z by other code survives the
    // shake.
    transform->SetLocalPosition((originalPosition + offset).WithZ(transform->LocalPosition().z));
}

void KartShaker::OnStartBoostUpdate(float boost, bool /*input*/) {
    boostMultiplier = boost + 1;
    if (exhaustController)
        exhaustController->UpdateStartBoostValue(boost);
}

void KartShaker::OnRaceStart() {
    StartBoostController::OnStartBoostUpdate.Remove(this, &KartShaker::OnStartBoostUpdate);
    boostMultiplier = 1;
    // KartVisualController goes on calling ShakeKart during the race, and this makes it return at
    // once.
    isShaking = false;
    transform->SetLocalPosition(originalPosition);
    if (exhaustController)
        exhaustController->StopEmit();
}
