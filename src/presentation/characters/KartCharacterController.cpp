#include "presentation/characters/KartCharacterController.h"

#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/karts/KartVisualController.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"

#include <array>

namespace {

constexpr std::array<std::string_view, 2> startStates{"character_start_1", "character_start_2"};
constexpr float fadeSeconds = 0.2f;

/// Degrees for a change of speed within one step.
float Thrown(float speedChange) {
    return Clamp(15 * speedChange, -14.0f, 14.0f);
}

} // namespace

void KartCharacterController::Sway::Step(Vec3 targetEuler, float weight) {
    from = to;
    to = Lerp(to, Quat::FromEuler(targetEuler), weight);
}

void KartCharacterController::Sway::Apply() const {
    bone->SetLocalRotation(Lerp(from, to, Time::StepFraction()) * bone->LocalRotation());
}

void KartCharacterController::OnStart() {
    RaceController::OnRaceStart.Add(this, &KartCharacterController::StopCustomAnimation);
    LapCheck::OnPlayerFinished.Add(this, &KartCharacterController::OnPlayerFinished);
}

void KartCharacterController::OnDestroy() {
    RaceController::OnRaceStart.Remove(this, &KartCharacterController::StopCustomAnimation);
    LapCheck::OnPlayerFinished.Remove(this, &KartCharacterController::OnPlayerFinished);
}

void KartCharacterController::SpawnCharacter(const Ref<CharacterDef>& characterDef, bool /*isMe*/, bool /*hideShoes*/,
                                             int startAnimation) {
    DestroyCharacter();
    kartPhysics = Get<KartPhysicsController>();
    boostController = Get<KartBoostController>();
    kartVisual = Get<KartVisualController>();

    character = CharacterBuilder::Instance()->Build(characterDef, characterRoot->object);
    spine.bone = character->Find("Torso")->transform;
    head.bone = character->Find("Head")->transform;
    crest.bone = character->Find("Crest")->transform;

    const int choice = startAnimation >= 0 ? startAnimation : Random::looks.Int(0, startStates.size());
    characterAnimation = character->Get<Animator>();
    customState = startStates[choice % startStates.size()];
    customLoops = true;
    characterAnimation->Play(customState, 0, Random::looks.Float());
    characterAnimation->SetFloat("steering", steerAnimationLerp);
    characterAnimation->Update(0);
}

void KartCharacterController::DestroyCharacter() {
    if (character)
        character->DestroyNow();
}

void KartCharacterController::ManualFixedUpdate() {
    if (!character)
        return;
    const float step = Time::FixedStep();
    const Vec3 change = customState.empty() ? kartPhysics->velocity - oldVelocity : Vec3::zero;
    oldVelocity = kartPhysics->velocity;

    const float roll = Thrown(Dot(change, kartPhysics->transformRight));
    const float pitch = Thrown(-Dot(change, kartPhysics->transformForward));
    spine.Step({0, 0, 0.5f * roll}, 5 * step);
    head.Step({pitch, 0, 0.6f * roll}, 5 * step);

    const float wind = Clamp01(kartPhysics->velocityMagnitude / 40);
    flutterPhase = Repeat(flutterPhase + 22 * step, 2 * pi);
    crest.Step({wind * (14 * std::sin(flutterPhase) - 24), 0, roll}, 18 * step);
}

void KartCharacterController::ManualLateUpdate() {
    if (!character)
        return;
    Animate();
    for (const Sway* sway : {&spine, &head, &crest})
        sway->Apply();
}

void KartCharacterController::Animate() {
    steerAnimationLerp =
        Lerp(steerAnimationLerp, Clamp01(kartVisual->ShownSteering() * 0.5f + 0.5f), Time::Delta() * 7);
    characterAnimation->SetFloat("steering", steerAnimationLerp);

    const Animator::State current = characterAnimation->Current();
    if (current.name == customState && !customLoops && current.time >= 1)
        StopCustomAnimation();

    // Asked in every frame, since a figure that was hidden comes back standing.
    const std::string_view driving = boostController->IsBoosting() ? "character_boost" : "character_steer";
    if (const std::string_view wanted = customState.empty() ? driving : customState; current.name != wanted)
        characterAnimation->CrossFade(wanted, fadeSeconds);
}

void KartCharacterController::PlayCustomAnimation(std::string_view state) {
    if (!characterAnimation || !characterAnimation->HasState(state))
        return;
    customState = state;
    customLoops = false;
}

void KartCharacterController::StopCustomAnimation() {
    customState.clear();
}

void KartCharacterController::OnPlayerFinished(Ref<LapCheck> finisher) {
    if (finisher->object->IsWithin(*object))
        PlayCustomAnimation(finisher->GetCurrentPosition() == 0 ? "RaceWin" : "RaceLose");
}
