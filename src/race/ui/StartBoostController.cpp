/*
 * Raises a needle while the throttle is held and lowers it when it is let go, until the race
 * starts. OnRaceStart then judges gasValue once, gives the boost or the damage, shows the text for
 * it, and hands over to the driving controls. Other code can follow along through
 * OnStartBoostUpdate and the static rpmMultiplier. In ghost races and on levels that disable the
 * start boost, OnStart hides all of this at once.
 */
#include "race/ui/StartBoostController.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/PartHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "race/ui/StartBoostFeedback.h"
#include "race/ui/UIController.h"
#include "weapons/core/DamageController.h"

void StartBoostController::Describe(Description<StartBoostController>& d) {
    d.Field("needle", &StartBoostController::needle, Mark::Required);
    d.Field("gasPedal", &StartBoostController::gasPedal, Mark::Required);
    d.Field("normalControls", &StartBoostController::normalControls, Mark::Required);
    d.Field("container", &StartBoostController::container, Mark::Required);
    d.Field("startBoostFeedback", &StartBoostController::startBoostFeedback, Mark::Required);
    d.Field("throttleSpeed", &StartBoostController::throttleSpeed);
    d.Field("brakeSpeed", &StartBoostController::brakeSpeed);
    d.Field("minAngle", &StartBoostController::minAngle);
    d.Field("maxAngle", &StartBoostController::maxAngle);
    d.Field("smallBoostStart", &StartBoostController::smallBoostStart);
    d.Field("mediumBoostStart", &StartBoostController::mediumBoostStart);
    d.Field("largeBoostStart", &StartBoostController::largeBoostStart);
    d.Field("dangerPoint", &StartBoostController::dangerPoint);
    d.Field("smallBoostLength", &StartBoostController::smallBoostLength);
    d.Field("mediumBoostLength", &StartBoostController::mediumBoostLength);
    d.Field("largeBoostLength", &StartBoostController::largeBoostLength);
}

void StartBoostController::OnEnable() {
    RaceController::OnRaceStart.Add(this, &StartBoostController::OnRaceStart);
}

void StartBoostController::OnStart() {
    container->SetActive(true);
    const Ref<CareerLevelDef>& level = GameManager::careerLevel;
    // A race may have no career level, so level is tested before it is read.
    if (GameManager::gameType == GameType::GHOST || (level && level->disableStartBoost))
        Hide();
    else
        UIController::Instance()->DisableArrows();
}

void StartBoostController::OnLateFrame() {
    // Pointer, space bar and the button "Fire2" count alike.
    const bool held = Input::Primary().held || Input::KeyHeld(Key::Space) || Input::ButtonHeld("Fire2");
    const float dt = Time::Delta();
    // Scaled by the frame time, so the needle climbs equally fast at any frame rate. With a speed
    // of 1 it takes a second from bottom to top.
    gasValue = Clamp01(gasValue + (held ? throttleSpeed : -brakeSpeed) * dt);
    // The engine follows faster than the needle: with throttleSpeed at 1 it is at full revs after
    // a third of a second and calm again after a quarter. Both ways use throttleSpeed; brakeSpeed
    // works on the needle alone.
    rpmMultiplier = Clamp01(rpmMultiplier + throttleSpeed * dt * (held ? 3.0f : -4.0f));

    gasPedal->Play(held ? "THROTTLE" : "RELEASE");
    // With the angles 0 and 100, a gasValue of 0.5 turns the needle to 50 degrees.
    needle->SetLocalEuler({0, 0, Lerp(minAngle, maxAngle, gasValue)});
    OnStartBoostUpdate.Raise(gasValue, held);
}

void StartBoostController::OnDisable() {
    RaceController::OnRaceStart.Remove(this, &StartBoostController::OnRaceStart);
    // The throttle may be held to the last, and nothing else would let the engine calm down again.
    rpmMultiplier = 0;
}

// Tests the limits from the top down, so the order matters: 0.75 isn't above 0.85 but is above
// 0.7, and earns START_3 for 2 seconds times the part factor. A value exactly on a limit falls to
// the step below, so 0.85 still gets the large boost and 0.4 gets none.
StartBoostController::Verdict StartBoostController::Judge(float throttle) const {
    // The kart's parts change how long a boost lasts, not where the needle has to stand.
    const float partFactor = PartHelper::Effects().StartBoostLength;
    if (throttle > dangerPoint)
        return {.failed = true, .textKey = "TUTORIAL_STARTBOOST_FAIL"};
    if (throttle > largeBoostStart)
        return {BoostType::START_3, largeBoostLength * partFactor, false, "TUTORIAL_STARTBOOST_PERFECT"};
    if (throttle > mediumBoostStart)
        return {BoostType::START_2, mediumBoostLength * partFactor, false, "TUTORIAL_STARTBOOST_GREAT"};
    if (throttle > smallBoostStart)
        return {BoostType::START_1, smallBoostLength * partFactor, false, "TUTORIAL_STARTBOOST_OK"};
    // No boost, no failure and an empty text: OnRaceStart then does nothing to the kart.
    return {};
}

void StartBoostController::Hide() {
    normalControls->SetActive(true);
    UIController::Instance()->EnableArrows();
    object->SetActive(false);
}

void StartBoostController::OnRaceStart() {
    Log::Info("startboost onracestart");
    const std::shared_ptr<Player> player = GameHelper::Instance()->GetPlayer();
    // The needle counts as the last OnLateFrame left it; the throttle isn't read again.
    const Verdict verdict = Judge(gasValue);
    // A failed start is dealt as damage under the player's own ID.
    if (verdict.failed)
        player->Kart()->Get<DamageController>()->ReceiveDamageThisClient(player->ID, "NONE");
    else if (verdict.boost != BoostType::NONE)
        player->Kart()->Get<KartBoostController>()->StartItemBoost(verdict.boost, verdict.seconds);

    if (!verdict.textKey.empty())
        startBoostFeedback->ShowFeedback(Texts::Of(verdict.textKey), 0);
    rpmMultiplier = 0;
    Start(HandOver());
}

Routine StartBoostController::HandOver() {
    // Only the container is hidden for now. The object stays active until the wait is over, as
    // Hide would switch it off together with this component.
    container->SetActive(false);
    const double latest = Time::Now() + 1;
    // Waits for the player to cross the start line, but no longer than a second, so that a kart
    // that stays put gets its controls too.
    co_await Until([latest] { return RaceController::Instance()->HasPlayerCrossedStartLine || Time::Now() >= latest; });
    // Hide switches off the whole object, so the container can be set back to active without being
    // left on the screen.
    container->SetActive(true);
    Hide();
}
