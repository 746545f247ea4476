/*
 * Reads the player's controls each frame and turns them into a steering side and a strength in the
 * kart's physics settings. The stick is asked first, then either the tilt or the keys and touches;
 * the first source that answers decides. The actual steering then glides towards that side. Timers
 * run at the end of the frame and feed back into the strength of keys and touches in the next one.
 * A computer-driven kart skips the reading and just runs the timers.
 */
#include "kart/physics/KartInputController.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/interface/Ui.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/KartAIController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/core/TrackMirroringController.h"
#include "ui/settings/SettingsManager.h"

#include <cmath>

namespace {

/// Touches steer in this lower share of the screen.
constexpr float steeringAreaHeight = 0.55f;
// Released steering halves per frame at 60 frames a second, so from 1 it drops below this after
// seven frames (1/128) and is then cut to 0.
constexpr float faintestSteering = 0.01f;

} // namespace

void KartInputController::Describe(Description<KartInputController>& d) {
    d.Field("inputStartIntensity", &KartInputController::inputStartIntensity);
    d.Field("inputDelay", &KartInputController::inputDelay);
    d.Field("keyStartIntensity", &KartInputController::keyStartIntensity);
    d.Field("keyDelay", &KartInputController::keyDelay);
    d.Field("gyroDeadzone", &KartInputController::gyroDeadzone);
    d.Field("steerIgnoreTime", &KartInputController::steerIgnoreTime);
}

void KartInputController::OnCreate() {
    physicsSettings = Get<KartPhysicsSettings>();
    kartPhysics = Get<KartPhysicsController>();
    aiController = InChildren<KartAIController>();
}

void KartInputController::OnStart() {
    ReadMirroring();
    // The timer starts at 0 and so is past -1 at once: there is no wait, and the damping in Steer
    // is at full strength from the first frame.
    if (GameManager::careerLevel && GameManager::careerLevel->disableStartBoost)
        steerIgnoreTime = -1;
    LapCheck::OnPlayerFinished.Add(this, &KartInputController::OnPlayerFinished);
    // Keeps a computer-driven kart from switching on the gyroscope and holding the screen awake.
    if (!IsComputerDriven())
        ReadControlType();
}

void KartInputController::OnDisable() {
    LapCheck::OnPlayerFinished.Remove(this, &KartInputController::OnPlayerFinished);
    if (useTiltControls)
        Screen::SetKeepAwake(false);
}

void KartInputController::ReadMirroring() {
    if (!TrackMirroringController::Instance()) {
        Log::Error("TrackMirroringController is missing in the scene (KartInputController)");
        return;
    }
    mirrorInput = TrackMirroringController::Instance()->mirrored;
    if (mirrorInput && CameraFollowController::Instance())
        CameraFollowController::Instance()->MirrorMulti = 1;
}

void KartInputController::ReadControlType() {
    const Setting* controlType = SettingsManager::GetSetting("CONTROL_TYPE");
    // A missing setting counts as buttons, and any choice other than buttons as tilt.
    if (!controlType || controlType->IsSelected("SETTINGS_OPTIONS_CONTROL_TYPE_BUTTONS"))
        return;
    if (const Setting* sensitivity = SettingsManager::GetSetting("CONTROL_TILT_SENSITIVITY"))
        gyroSensMultiplier = sensitivity->SliderValue();
    useTiltControls = true;
    Input::SetGyroscope(true);
    // Nobody touches the screen for minutes.
    Screen::SetKeepAwake(true);
}

void KartInputController::OnPlayerFinished(Ref<LapCheck> lapCheck) {
    if (lapCheck->Get<KartPhysicsSettings>()->IsOwnKart())
        physicsSettings->SteeringMultiplier = 0.5f;
}

void KartInputController::EnableAI(bool setSpectate) {
    aiController->ActivateAI(true, -1);
    if (setSpectate && CameraFollowController::Instance())
        CameraFollowController::Instance()->SetSpectate();
}

bool KartInputController::IsComputerDriven() const {
    return aiController && aiController->IsAIActive();
}

void KartInputController::OnFrame() {
    if (!kartPhysics->IsEngineRunning())
        return;
    // The drift rules run in fixed steps, and a fast display has frames without one: a change waits for them.
    if (std::exchange(lastStepSeen, Time::LastStep()) != Time::LastStep())
        oldSteerInputTo = steerInputTo;
    // Nothing is read here, so the kart counts as steering once its own SteerInput passes 0.2 to
    // either side; smaller corrections count as none.
    if (IsComputerDriven())
        RunTimers(std::abs(physicsSettings->SteerInput) > 0.2f, Time::Delta());
    else
        Steer(Time::Delta());
}

void KartInputController::Steer(float frameTime) {
    // Without input the target is the middle. OnFrame has to copy the former target to
    // oldSteerInputTo before this line clears it.
    steerInputTo = 0;
    physicsSettings->AccelerationInput = 1;

    const Ref<RaceController> race = RaceController::Instance();
    if (!race || race->raceState == RaceState::RACE)
        steerIgnoreTimer += frameTime;
    // Returning here leaves the timers and the steering as they are, while the throttle above is
    // already set.
    if (steerIgnoreTimer < steerIgnoreTime && !(race && race->HasPlayerCrossedStartLine))
        return;

    // Rises from 0 to 1 in the half second after the wait: with a wait of 1 second, a timer of
    // 1.25 gives 0.5. Stick and tilt don't use it.
    const float startDampen = Clamp01((steerIgnoreTimer - steerIgnoreTime) * 2);
    const bool pressed =
        ReadStick() || (useTiltControls ? ReadTilt() : ReadKeys(startDampen) || ReadTouches(startDampen));
    // At 60 frames a second this covers a quarter of the remaining way while steering, and half of
    // it after letting go.
    physicsSettings->SteerInput = Lerp(physicsSettings->SteerInput, steerInputTo, (pressed ? 15 : 30) * frameTime);
    // A drift pushes outwards until the steering is exactly 0, which fading alone reaches only at low frame rates.
    if (!pressed && std::abs(physicsSettings->SteerInput) < faintestSteering)
        physicsSettings->SteerInput = 0;
    // Comes after the reading, so that the first frame of a press still finds a timer of 0 and
    // begins at the start intensity.
    RunTimers(pressed, frameTime);
    lastSteerInput = steerInputTo;
}

bool KartInputController::ReadTilt() {
    return SteerBy(Input::Gravity().x, gyroSensMultiplier);
}

bool KartInputController::ReadStick() {
    // Pushed into a corner, a stick reaches only 0.7 to the side, which must still be all that the kart can turn.
    constexpr float strength = 1.5f;
    return SteerBy(Input::Stick().x, strength);
}

// Returns false inside the deadzone, which lets the next source try. A stick at 0.7 with a
// deadzone of 0.1 gives 0.6 / 0.9 * 1.5 = 1, the full strength.
bool KartInputController::SteerBy(float lean, float strength) {
    if (std::abs(lean) <= gyroDeadzone)
        return false;
    Turn(lean < 0);
    physicsSettings->SteeringMultiplier = Clamp01(BeyondDeadzone(lean) * strength);
    return true;
}

bool KartInputController::ReadTouches(float startDampen) {
    const Vec2 screen = Screen::Size();
    // Stays empty if no touch qualifies, which differs from a touch on the right. Of several, the
    // last in the list decides.
    std::optional<bool> left;
    for (const Touch& touch : Input::Touches())
        if (touch.position.y < steeringAreaHeight * screen.y && !Ui::IsOver(touch))
            left = touch.position.x < screen.x / 2;
    if (!left)
        return false;
    // Turn has to come before Grown: on a change of side it resets the timer that Grown reads.
    Turn(*left);
    physicsSettings->SteeringMultiplier = Grown(inputStartIntensity, inputDelay) * startDampen;
    return true;
}

bool KartInputController::ReadKeys(float startDampen) {
    const bool left = Input::KeyHeld(Key::Left) || Input::KeyHeld(Key::A);
    const bool right = Input::KeyHeld(Key::Right) || Input::KeyHeld(Key::D);
    // Of two held keys the newer one counts, as of two fingers.
    if (left != right)
        leftKeyIsOlder = left;
    if (!left && !right)
        return false;
    // With Left held and Right added, leftKeyIsOlder is true and the kart turns right; letting go
    // of Right turns it left again.
    Turn(left && right ? !leftKeyIsOlder : left);
    physicsSettings->SteeringMultiplier = Grown(keyStartIntensity, keyDelay) * startDampen;
    return true;
}

// -1 is the kart's left. A direct swap of sides makes the product negative and restarts the
// growth; after a pause RunTimers has already done so.
void KartInputController::Turn(bool left) {
    steerInputTo = left != mirrorInput ? -1 : 1;
    if (lastSteerInput * steerInputTo < 0)
        sameInputTimer = 0;
}

float KartInputController::Grown(float startIntensity, float delay) const {
    // A touch that starts at 0.3 with a delay of 1 second reaches 0.65 after half a second. The
    // delay must not be 0, as it divides.
    return Lerp(startIntensity, 1.0f, sameInputTimer / delay);
}

// inputTimer runs on through a direct change of side, whereas Turn restarts sameInputTimer.
void KartInputController::RunTimers(bool steering, float frameTime) {
    noInputTimer = steering ? 0 : noInputTimer + frameTime;
    inputTimer = steering ? inputTimer + frameTime : 0;
    sameInputTimer = steering ? sameInputTimer + frameTime : 0;
}

float KartInputController::gyroSteeringWithDeadzone() const {
    return BeyondDeadzone(Input::Gravity().x);
}

// Rescales the lean so that strength starts from 0 at the deadzone's edge and reaches 1 at full
// lean. The side is lost, and a lean inside the deadzone gives a negative value, which SteerBy
// rules out beforehand.
float KartInputController::BeyondDeadzone(float lean) const {
    return (std::abs(lean) - gyroDeadzone) / (1 - gyroDeadzone);
}

// Compares with the target kept at the last fixed step, so a change stays visible through frames
// that have no step. Letting go is not a change.
bool KartInputController::InputHasChanged() const {
    return Sign(oldSteerInputTo) != Sign(steerInputTo) && steerInputTo != 0;
}
