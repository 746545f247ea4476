/*
 * Drives the eyes and mouth of a driver together and makes them blink. SetExpression translates a
 * type into a state for both parts and draws the time until the next blink; OnFrame counts towards
 * it. Blink closes the eyes and queues the default expression through the same delay slot that
 * outside callers use. An expression that is not the default thus lasts until the next blink,
 * after which the default returns.
 */
#include "presentation/characters/ExpressionController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "presentation/characters/ExpressionAccessory.h"

namespace {

// Several types share one look, as Victory5 to Victory7 do. The switch has no default branch, so a
// value outside the enum ends in nullopt, which SetExpression reports instead of showing.
std::optional<ExpressionState> StateOf(ExpressionType type) {
    using enum ExpressionType;
    using Eyes = EyeExpressionType;
    using Mouth = MouthExpressionType;
    switch (type) {
    case Default:
    case Bypass:
        return ExpressionState{};
    case Blink:
        return ExpressionState{Eyes::Closed, Mouth::Default};
    case TakingDamage:
        return ExpressionState{Eyes::Alert, Mouth::Yell};
    case Drifting:
        return ExpressionState{Eyes::Thinking, Mouth::Neutral};
    case Targeted:
        return ExpressionState{Eyes::Alert, Mouth::OpenMouth};
    case Customisation:
    case Customisation2:
    case Customisation3:
    case Customisation4:
        return ExpressionState{Eyes::Default, Mouth::OpenMouth, 1};
    case MakingDamage:
    case Victory:
    case Victory5:
    case Victory6:
    case Victory7:
        return ExpressionState{Eyes::Default, Mouth::OpenMouth};
    case VictoryVariation:
        return ExpressionState{Eyes::Bored, Mouth::Smile};
    case Victory2:
    case Victory3:
        return ExpressionState{Eyes::Default, Mouth::WideGrin};
    case Victory4:
        return ExpressionState{Eyes::Thinking, Mouth::OpenMouth};
    case Lose:
        return ExpressionState{Eyes::SideEye, Mouth::Pout};
    case Lose2:
        return ExpressionState{Eyes::Default, Mouth::Smile};
    }
    return std::nullopt;
}

} // namespace

void ExpressionController::OnStart() {
    Initialize();
}

void ExpressionController::OnFrame() {
    if (!eyes || !mouth)
        return;
    // Runs before the blink test, because an expression that falls due sets blinkTimer back to 0
    // and so puts off a blink that would have come in this same frame.
    CountDownDelayed();
    if (blinkTimer >= nextBlinkTime)
        Blink();
    else
        blinkTimer += Time::Delta();
}

void ExpressionController::SetExpression(ExpressionType type, bool setAsDefault) {
    if (!Initialize()) {
        Log::Error("ExpressionController: SetExpression failed because not initialized!");
        return;
    }
    const std::optional<ExpressionState> state = StateOf(type);
    if (!state) {
        Log::Error("ExpressionController: ExpressionType not found!");
        return;
    }
    currentExpressionType = type;
    eyes->SetExpression(*state);
    mouth->SetExpression(*state);
    if (setAsDefault)
        defaultExpressionType = type;
    // A blink leaves the timers to Blink, which sets them itself after this call.
    if (type == ExpressionType::Blink)
        return;
    nextBlinkTime =
        state->DisplayTime * Random::looks.Float(expressionDisplayTimeVarianceMin, expressionDisplayTimeVarianceMax);
    blinkTimer = 0;
}

// There is one slot for a waiting expression, so a new call replaces an earlier one that is not
// yet due.
void ExpressionController::SetExpressionWithDelay(ExpressionType type, float delay, bool setOnlyIfBlinking) {
    delayed = {type, delay, setOnlyIfBlinking};
}

bool ExpressionController::Initialize() {
    // The search is repeated until both parts are found, so a controller may start before its face
    // exists. Afterwards the call costs just the test.
    if (!eyes || !mouth) {
        eyes = InChildren<EyeExpressionAccessory>(Inactive::Include);
        mouth = InChildren<MouthExpressionAccessory>(Inactive::Include);
    }
    return eyes && mouth;
}

void ExpressionController::CountDownDelayed() {
    if (!delayed || (delayed->secondsLeft -= Time::Delta()) > 0)
        return;
    const Delayed due = *std::exchange(delayed, std::nullopt);
    // The slot is cleared even if nothing is shown. If TakingDamage replaces a blink before its
    // end, the queued return to the default is dropped and the pain stays visible.
    if (!due.onlyIfBlinking || currentExpressionType == ExpressionType::Blink)
        SetExpression(due.type);
}

void ExpressionController::Blink() {
    SetExpression(ExpressionType::Blink);
    SetExpressionWithDelay(defaultExpressionType, blinkDuration, true);
    nextBlinkTime = Random::looks.Float(defaultBlinkTimeMin, defaultBlinkTimeMax);
    // Without this reset the timer would still be past its limit, and the next frame would blink
    // again.
    blinkTimer = 0;
}
