/*
 * Runs the driver figure of a race kart: builds it, picks its animation and lays bone turns over
 * the animated pose. SpawnCharacter must come first, since both update methods return while there
 * is no character. ManualFixedUpdate works out the turns of spine, head and crest from the kart's
 * velocity, and ManualLateUpdate lets Animate choose the state and then applies those turns,
 * blended between two steps. Race events steer this through shared state: customState overrides
 * driving, while swaysFrom, looksAgainFrom and looksUntil hold back or end the movements of the
 * head and body.
 */
#include "presentation/characters/KartCharacterController.h"

#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/LevelsOfDetail.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/karts/KartVisualController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "weapons/core/DamageController.h"

#include <array>

namespace {

constexpr std::array<std::string_view, 5> startStates{"character_start_1", "character_start_2", "character_start_3",
                                                      "character_start_4", "character_start_5"};
constexpr float fadeSeconds = 0.2f;
// A look that begins at 10 s ends at 13 s, and the next may begin at 18 s.
constexpr float stillSecondsAfterStart = 1.5f, lookSeconds = 3, secondsBetweenLooks = 5;
/// A share of the picture's height.
constexpr float leastHeightOfMovingDriver = 0.05f;

/// Degrees for a change of speed within one step.
float Thrown(float speedChange) {
    // A change of 1 gives 15 degrees; from about 1.67 on, the limit of 25 holds.
    return Clamp(15 * speedChange, -25.0f, 25.0f);
}

/// `angle` runs from 0 to 360.
float TurnWithin(float angle, float limit) {
    // 350 counts as -10 and passes a limit of 30, while 200 counts as -160 and is cut to -30.
    // Without the shift, a slight turn to the negative side would end up at the positive limit.
    return Clamp(angle >= 180 ? angle - 360 : angle, -limit, limit);
}

} // namespace

// The last result is kept in `from`, so Apply can blend between two finished steps when frames and
// steps don't coincide.
void KartCharacterController::Sway::Step(Vec3 targetEuler, float weight) {
    from = to;
    to = Lerp(to, Quat::FromEuler(targetEuler), weight);
}

// Multiplying from the left turns the bone about its parent's axes, on top of the rotation it has
// now. So the pose has to be in place before this runs.
void KartCharacterController::Sway::Apply() const {
    bone->SetLocalRotation(Lerp(from, to, Time::StepFraction()) * bone->LocalRotation());
}

void KartCharacterController::Describe(Description<KartCharacterController>& d) {
    d.Field("maxHeadRotation", &KartCharacterController::maxHeadRotation);
}

void KartCharacterController::OnStart() {
    RaceController::OnRaceStart.Add(this, &KartCharacterController::OnRaceStart);
    LapCheck::OnPlayerFinished.Add(this, &KartCharacterController::OnPlayerFinished);
    DamageController::OnTakeDamage.Add(this, &KartCharacterController::OnTakeDamage);
    if (const Ref<LapCheck> lapCheck = InChildren<LapCheck>())
        lapCheck->OnPositionChanged.Add(this, &KartCharacterController::OnPositionChanged);
}

// These events belong to the classes and not to this kart, so they would go on calling a destroyed
// controller.
void KartCharacterController::OnDestroy() {
    RaceController::OnRaceStart.Remove(this, &KartCharacterController::OnRaceStart);
    LapCheck::OnPlayerFinished.Remove(this, &KartCharacterController::OnPlayerFinished);
    DamageController::OnTakeDamage.Remove(this, &KartCharacterController::OnTakeDamage);
}

// Swaps the figure but hands the old armature to the builder, so Animator and customState carry
// over to the new driver. That is why a negative index leaves the animation alone from the second
// driver on.
void KartCharacterController::SpawnCharacter(const Ref<CharacterDef>& characterDef, bool isMe, bool hideShoes,
                                             int forceAnimationIndex) {
    DestroyCharacter();
    kartPhysics = Get<KartPhysicsController>();
    boostController = Get<KartBoostController>();
    kartVisual = Get<KartVisualController>();

    // Has to be read before `armature` is set below, or no driver would count as the first.
    const bool isFirstDriver = !armature;
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    character =
        builder.GetHardInstance(builder.GetSoftInstance(characterDef, armature, hideShoes), {.lowerQuality = !isMe});
    Seat(character);
    armature = character->Get<CharacterRef>()->armature;
    characterAnimation = armature->Get<Animator>();
    expressionController = character->Get<ExpressionController>();
    spine.bone = armature->Find("Torso")->transform;
    head.bone = armature->Find("Head")->transform;
    crest.bone = armature->Find("Crest")->transform;
    AddDistantCopy(characterDef);

    if (forceAnimationIndex >= 0)
        BeginOnGrid(forceAnimationIndex);
    else if (isFirstDriver)
        BeginOnGrid(Random::looks.Int(0, startStates.size()));
}

// Leaves `armature` and characterAnimation set for the next SpawnCharacter. `character` is emptied
// first, which stops the update methods and makes a second call do nothing.
void KartCharacterController::DestroyCharacter() {
    if (!character)
        return;
    std::exchange(character, {})->Get<CharacterRef>()->DestroyAllButRig(characterRoot->object);
    staticCharacter->Destroy();
}

void KartCharacterController::Seat(const Ref<SceneObject>& figure) {
    figure->SetParent(characterRoot->object, Keep::Local);
    figure->SetLayer(Layer::Named("player"), true);
}

// Builds a second, static figure without the shared armature, to stand in for the moving one when
// that is small in the picture.
void KartCharacterController::AddDistantCopy(const Ref<CharacterDef>& characterDef) {
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    staticCharacter = builder.GetHardInstance(builder.GetSoftInstance(characterDef, {}, true), {.createStatic = true});
    const Ref<SceneObject> skeleton = staticCharacter->Get<CharacterRef>()->armature->Child(0);
    // Gone before the renderers are gathered below, so the list can't hold one from under it.
    skeleton->DestroyNow();
    Seat(staticCharacter);

    // characterRoot outlasts its drivers, so a later one finds the component there and only
    // replaces the levels.
    Ref<LevelsOfDetail> detail = characterRoot->Get<LevelsOfDetail>();
    if (!detail)
        detail = characterRoot->object->Add<LevelsOfDetail>();
    detail->levels = {{leastHeightOfMovingDriver, character->AllInChildren<Renderer>(Inactive::Include)},
                      {0, staticCharacter->AllInChildren<Renderer>(Inactive::Include)}};
}

// The index wraps around: 7 gives the third of the five states. Play starts the state directly,
// where Animate would fade into it, and the update by 0 lets no time pass.
void KartCharacterController::BeginOnGrid(int animationIndex) {
    PlayLoopingCustomAnimation(startStates[animationIndex % startStates.size()]);
    // Each begins at another moment, or those with the same clip would move as one.
    characterAnimation->Play(customState, 0, Random::looks.Float());
    characterAnimation->SetFloat("steering", steerAnimationLerp);
    characterAnimation->Update(0);
}

void KartCharacterController::SetMoving(bool moving) {
    if (characterAnimation)
        characterAnimation->SetEnabled(moving);
}

// Steps the sways towards this step's targets. During a custom animation the change of velocity
// counts as zero, so spine and head swing back to the plain pose unless there is a LookTarget.
void KartCharacterController::ManualFixedUpdate() {
    if (!character)
        return;
    const float step = Time::FixedStep();
    const bool isSteering = customState.empty();
    const Vec3 change = isSteering ? kartPhysics->velocity - oldVelocity : Vec3::zero;
    // Also kept up during a custom animation; otherwise the first step of steering would see all
    // the change since then as one jolt.
    oldVelocity = kartPhysics->velocity;
    if (Time::Now() >= looksUntil) {
        // Infinity means that no timed look is running, so a LookTarget set by another class isn't
        // cleared here in the next step.
        looksUntil = std::numeric_limits<double>::infinity();
        ResetLookTarget();
    }

    const float roll = Thrown(Dot(change, kartPhysics->transformRight));
    // Braking by 1 in a step gives a pitch of 15, and speeding up by 1 gives -15. The 30 for a
    // boost come off after the limit, so the pitch can reach -55.
    const float pitch = Thrown(-Dot(change, kartPhysics->transformForward)) - (boostController->IsBoosting() ? 30 : 0);
    const Vec3 thrownHead = isSteering ? Vec3{pitch + 8, 0, 0.6f * roll} : Vec3::zero;
    spine.Step({0, 0, roll}, 5 * step);
    head.Step(LookTarget ? TurnToLookTarget() : thrownHead, 5 * step);

    // Wind is full from a speed of 40, where the crest's target swings between -24 and -8 degrees.
    // At 20 it swings between -12 and -4, and at a standstill it is 0.
    const float wind = Clamp01(kartPhysics->velocityMagnitude / 40);
    flutterPhase = Repeat(flutterPhase + 22 * step, 2 * pi);
    crest.Step({wind * (8 * std::sin(flutterPhase) - 16), 0, 0.5f * roll}, 18 * step);
}

// Takes the direction into the space of the head's parent, because the sway is applied to a local
// rotation. Each axis is then limited by itself.
Vec3 KartCharacterController::TurnToLookTarget() const {
    const Quat look = LookRotation(LookTarget->Position() - head.bone->Position(), transform->Up());
    const Vec3 angles = (Inverse(head.bone->Parent()->Rotation()) * look).Euler();
    return {TurnWithin(angles.x, maxHeadRotation.x), TurnWithin(angles.y, maxHeadRotation.y),
            TurnWithin(angles.z, maxHeadRotation.z)};
}

// Animate goes first, as it may change the state. The crest moves on the grid too, but spine and
// head wait for swaysFrom, which is infinite until OnRaceStart.
void KartCharacterController::ManualLateUpdate() {
    if (!character)
        return;
    Animate();
    crest.Apply();
    if (Time::Now() < swaysFrom)
        return;
    spine.Apply();
    head.Apply();
}

void KartCharacterController::Animate() {
    if (customState.empty()) {
        // Steering from -1 to 1 becomes 0 to 1, with 0.5 for straight ahead.
        const float wanted = Clamp01(kartVisual->ShownSteering() * 0.5f + 0.5f);
        steerAnimationLerp = Lerp(steerAnimationLerp, wanted, Time::Delta() * 7);
        characterAnimation->SetFloat("steering", steerAnimationLerp);
    }

    const Animator::State current = characterAnimation->Current();
    // Clearing customState here makes the choice below fall back to driving in the same frame.
    if (current.name == customState && !customLoops && current.time >= 1)
        StopCustomAnimation();

    // Asked in every frame, since a figure that was hidden comes back standing.
    const std::string_view driving = boostController->IsBoosting() ? "character_boost" : "character_steer";
    if (const std::string_view wanted = customState.empty() ? driving : customState; current.name != wanted)
        characterAnimation->CrossFade(wanted, fadeSeconds);
}

// Only notes the wish; the next Animate fades into it. A state that the Animator doesn't have
// leaves the running one and its looping as they were.
void KartCharacterController::PlayCustomAnimation(std::string_view state) {
    if (!characterAnimation || !characterAnimation->HasState(state))
        return;
    customState = state;
    customLoops = false;
}

void KartCharacterController::PlayLoopingCustomAnimation(std::string_view state) {
    PlayCustomAnimation(state);
    // If the state was refused, customState differs and the flag of the running animation stays.
    customLoops |= customState == state;
}

void KartCharacterController::StopCustomAnimation() {
    customState.clear();
    // Steering starts again from the middle, not from where it was before the animation.
    steerAnimationLerp = 0.5f;
}

void KartCharacterController::SetExpression(ExpressionType type) {
    if (character && expressionController)
        expressionController->SetExpression(type);
}

void KartCharacterController::OnRaceStart() {
    StopCustomAnimation();
    swaysFrom = looksAgainFrom = Time::Now() + stillSecondsAfterStart;
}

// The wait between looks holds back the face as well as the turn of the head. A place gained shows
// the face even if no kart is found to look at.
void KartCharacterController::OnPositionChanged(int position, int gain) {
    if (Time::Now() < looksAgainFrom || !object->ActiveInHierarchy())
        return;
    if (gain > 0)
        SetExpression(ExpressionType::Bypass);

    // The kart that was passed, or has passed, now has the place that this one had.
    const int formerPlace = position + gain - 1;
    // Position 2 with a gain of 1 gives index 2. An index outside the list or an empty entry
    // starts neither a look nor the wait after it.
    if (formerPlace < 0 || formerPlace >= std::ssize(GameManager::sortedKarts) ||
        !GameManager::sortedKarts[formerPlace])
        return;
    LookTarget = GameManager::sortedKarts[formerPlace]->transform;
    looksUntil = Time::Now() + lookSeconds;
    looksAgainFrom = looksUntil + secondsBetweenLooks;
}

// Hears of hits on other karts too, so the IDs decide. Who hits himself only shows the pain, since
// the target is checked first, and the fist bump is kept for the kart that IsMe.
void KartCharacterController::OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID,
                                           const std::string& weaponID) {
    const Ref<MultiplayerCar> car = Get<MultiplayerCar>();
    if (weaponID == "NONE" || !car || !car->GetPlayer())
        return;
    if (const std::uint32_t ownID = car->GetPlayer()->ID; targetID == ownID) {
        SetExpression(ExpressionType::TakingDamage);
    } else if (shooterID == ownID && car->IsMe()) {
        PlayCustomAnimation("character_fistbump");
        SetExpression(ExpressionType::MakingDamage);
    }
}

void KartCharacterController::OnPlayerFinished(Ref<LapCheck> finisher) {
    // Each driver hears of each finisher and reacts only to the one within its own kart. Position
    // 0 is the winner's.
    if (finisher->object->IsWithin(*object))
        PlayCustomAnimation(finisher->GetCurrentPosition() == 0 ? "RaceWin" : "RaceLose");
}
