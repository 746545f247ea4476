/*
 * Turns the countdown into lights by shifting the texture offset of a shared material. While
 * enabled it listens for the start of the countdown, which launches a routine that steps through
 * the states, holds green for a while and goes dark again.
 */
#include "race/ui/StartLightsController.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "race/ui/RaceIntroController.h"

namespace {

constexpr int dark = 0;
constexpr int green = 4;
constexpr float stateHeight = 0.2f;
constexpr float greenSeconds = 5;

} // namespace

void StartLightsController::OnCreate() {
    lightsMaterial = Get<Renderer>()->shared.at(0);
    Show(dark);
}

void StartLightsController::OnEnable() {
    RaceIntroController::OnCountDownStarted.Add(this, &StartLightsController::CountDownStarted);
}

void StartLightsController::OnDisable() {
    RaceIntroController::OnCountDownStarted.Remove(this, &StartLightsController::CountDownStarted);
    Show(dark);
}

void StartLightsController::CountDownStarted(float secondsLeft) {
    if (secondsLeft > 0)
        Start(CountDown(secondsLeft));
}

Routine StartLightsController::CountDown(float secondsLeft) {
    // A countdown of 5 changes nothing at 5 and 4, then shows states 1, 2 and 3, and green once
    // five seconds have passed.
    for (int lightsToGo = CeilToInt(secondsLeft); lightsToGo > 0; --lightsToGo) {
        if (lightsToGo < green)
            Show(green - lightsToGo);
        co_await Seconds(1);
    }
    Show(green);
    co_await Seconds(greenSeconds);
    Show(dark);
}

void StartLightsController::Show(int state) {
    // State 2, for instance, gives an offset of -0.4.
    lightsMaterial->SetOffset("_MainTex", {0, -stateHeight * static_cast<float>(state)});
}
