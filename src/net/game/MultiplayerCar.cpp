/*
 * Runs a race kart in one of two ways, depending on who drives it. For a kart driven here, GetData
 * gathers pose, motion and effects from the kart's components into bytes. For one driven
 * elsewhere, OnDataReceived stores each state that comes in, ManualFixedUpdate settles whether to
 * predict and starts a prediction when something new has come, and ManualLateUpdate shows the
 * state for the frame's moment. Init has to come before these, and a bot's kart passes from the
 * second way to the first when this device becomes master.
 */
#include "net/game/MultiplayerCar.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/render/SpriteRenderer.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/physics/KartResetController.h"
#include "net/game/ExtrapolateController.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/sound/KartSoundController.h"
#include "race/ai/KartAIController.h"
#include "race/core/KartSpawner.h"
#include "race/core/RaceController.h"
#include "weapons/core/WeaponController.h"

namespace {

// In seconds. ChooseAccuracy sets the countdown back to this.
constexpr float distanceCheckInterval = 1;
/// Seconds by which a device's clock may be ahead. A state from later would hide all that follow it until then.
constexpr double furthestAhead = 3;
// In degrees a second. Show reduces steering to its sign, so without this threshold the slightest
// remainder would look like a full turn.
constexpr float leastShownSteering = 0.1f;

bool IsPredictionWanted() {
    return Shared::sharedData().Settings.MultiplayerExtrapolation;
}

/// The server's clock at this frame, advancing as evenly as the game's.
double RenderTime() {
    // The fixed time stands still between steps, so the time since the last step is added: 10 ms
    // after it, the result is 0.01 s later.
    return GameHelper::Instance()->ServerTimeTcpFixedTime() + (Time::Now() - Time::LastStep());
}

} // namespace

void MultiplayerCar::Describe(Description<MultiplayerCar>& d) {
    d.Field("extrapolateSmoothing", &MultiplayerCar::extrapolateSmoothing);
    d.Field("stateSprite", &MultiplayerCar::stateSprite);
}

void MultiplayerCar::OnDestroy() {
    for (const Ref<SceneObject>& item : LinkedItems) {
        // An item may have been destroyed on its own before the kart.
        if (!item)
            continue;
        Log::Info("Destroy linked item " + item->name);
        item->Destroy();
    }
    // There is a twin only once the kart has been predicted.
    if (ExtrapolationKart)
        ExtrapolationKart->object->Destroy();
}

void MultiplayerCar::Init(std::shared_ptr<Player> member) {
    player = std::move(member);
    // This has to come before the return below, which the kart of this device's own player takes.
    if (player->IsMe)
        localPlayer = this;
    if (!player->IsOtherOnlinePlayer())
        return;
    SetSimulated(false);
    // A first choice, which holds until ChooseAccuracy can measure the distance to the local
    // player.
    useExtrapolate = IsPredictionWanted();
    GameHelper::OnMasterChanged.Add(this, &MultiplayerCar::OnMasterChanged);
}

void MultiplayerCar::SetSimulated(bool isSimulated) {
    Get<KartPhysicsController>()->SetEnabled(isSimulated);
    Get<KartInputController>()->SetEnabled(isSimulated);
    Get<KartAIController>()->SetEnabled(isSimulated);
    // A bot keeps its reset controller even while another device drives it.
    Get<KartResetController>()->SetEnabled(isSimulated || player->IsBot);
    Get<Body>()->kind = isSimulated ? Body::Kind::Guided : Body::Kind::Placed;
    // The object may have been switched off by an earlier call, so the search must include
    // inactive ones to switch it on again.
    InChildren<KartSoundController>(Inactive::Include)->object->SetActive(isSimulated);
    // Show places a remote kart in every frame, so the gliding between local fixed steps must not
    // move its model as well.
    InChildren<MyInterpolateController>(Inactive::Include)->SetEnabled(isSimulated);
}

void MultiplayerCar::OnMasterChanged(std::shared_ptr<Player> master) {
    // Each remote kart hears of a new master, but only bots change hands, and only when the new
    // master is this device.
    if (!master || !master->IsMe || !player->IsBot)
        return;
    // One bot that can't be taken over must not cost the others their driver.
    Guarded("OnMasterChanged", [this] {
        SetSimulated(true);
        // States from elsewhere have moved the kart until now, so the poses to glide between are
        // set up afresh before local steps go on.
        Get<KartPhysicsController>()->InitInterpolation();
        // Clears a boost that the last received state may have left showing.
        Get<KartEffectsController>()->SetBoosting(BoostEffect::NO_EFFECT);
        // Only the first master has given the bot its skills.
        KartSpawner::CreateMatchmakingBot(*object, player->User->UserData.Find("BOT"));
        Get<KartAIController>()->ActivateAI(true);
    });
}

void MultiplayerCar::DisableKart() {
    constexpr float outOfTheWay = 1000;
    object->SetActive(false);
    for (const Ref<SceneObject>& item : LinkedItems)
        if (item)
            item->SetActive(false);
    // Counts from where the kart stands, so a second call would lift it by another 1000.
    transform->SetPosition(transform->Position() + Vec3::up * outOfTheWay);
}

// A kart that is driven here

Bytes MultiplayerCar::GetData() {
    const InterpolateData& pose = *GetComponentCached<InterpolateData>();
    const KartPhysicsController& physics = *GetComponentCached<KartPhysicsController>();
    const KartPhysicsSettings& settings = *physics.physicsSettings;
    const KartBoostController& boosts = *GetComponentCached<KartBoostController>();
    // Half the input plus the offset can pass the limit: input 1 with offset 0.7 makes 1.2, which
    // is cut to 1. Multiplied by the turn speed below, it becomes the rate that is sent.
    const float steering = Clamp(settings.SteerInput * 0.5f + settings.SteerOffset, -1.0f, 1.0f);
    // The pose is the end of the latest step, not the drawn one, to match the fixed time in the
    // stamp. The spark stage goes out one higher so that 0 can mean no drift: stage 0 travels as
    // 1, and Show takes the one off again.
    return MultiplayerData{.position = pose.interpolatePositionTo,
                           .orientation = pose.interpolateRotationTo,
                           .velocity = physics.GetVelocity(),
                           .steering = steering * settings.GetTurnSpeed(),
                           .friction = settings.GetFrictionMultiplier() * settings.GetRawFriction(),
                           .drifting = physics.driftController->IsDrifting() ? boosts.CurrentSparkStage() + 1 : 0,
                           .boosting = boosts.IsBoosting() ? std::to_underlying(boosts.GetHighestBoost()) : 0,
                           .itemUsage = GetComponentCached<WeaponController>()->UsedWeaponFlag(),
                           .timestamp = GameHelper::Instance()->ServerTimeTcpFixedTime()}
        .GetBytes();
}

// A kart that is driven elsewhere

void MultiplayerCar::OnDataReceived(std::span<const std::uint8_t> bytes, int offset) {
    const std::optional<MultiplayerData> state = MultiplayerData::Parse(bytes, offset);
    // At server time 100 a state stamped 102 is kept and one stamped 103.5 is refused.
    if (!state || state->timestamp > GameHelper::Instance()->ServerTimeTcp() + furthestAhead) {
        Log::Error(fmt::format("The kart of player {} sends a state that can't be", player->ID));
        return;
    }
    // The first state puts the kart in place at once; otherwise Show would let it glide there from
    // wherever it was spawned.
    if (states.IsEmpty())
        transform->SetPosition(state->position);
    states.Add(*state);
    // Only leaves a mark, so that several states arriving within one step lead to a single
    // prediction.
    receivedData = true;
}

int MultiplayerCar::GetReceiveLatency() const {
    if (states.IsEmpty())
        return 0;
    constexpr double most = std::numeric_limits<int>::max();
    const double seconds = GameHelper::Instance()->ServerTimeTcpFixedTime() - states.Newest().timestamp;
    // Negative when the newest state is ahead of the fixed clock. The limits matter because
    // converting a double that doesn't fit into an int is undefined. A state stamped 100.00 gives
    // 80 at 100.08.
    return static_cast<int>(std::clamp(seconds * 1000, -most, most));
}

void MultiplayerCar::ManualFixedUpdate() {
    if (states.IsEmpty() || IsLocal())
        return;
    distanceCheckTimer -= Time::FixedStep();
    const bool hasStarted = RaceController::Instance()->HasStarted();
    // The countdown also runs before the start and may be far below zero by then, so the first
    // check comes as soon as the race is on.
    if (distanceCheckTimer <= 0 && hasStarted && localPlayer)
        ChooseAccuracy();
    if (std::exchange(receivedData, false)) {
        KartPhysicsController& physics = *GetComponentCached<KartPhysicsController>();
        // The kart's own physics is switched off, so its values are brought up to date by hand,
        // before the prediction starts.
        physics.UpdateValues();
        physics.UpdateMultipliers(Time::FixedStep());
        if (hasStarted && useExtrapolate)
            DoExtrapolation();
    }
    // Runs in each step, even without new data, and so wears down a surplus that a burst of states
    // has left.
    states.ForgetOldest();
}

void MultiplayerCar::ChooseAccuracy() {
    const ExtrapolateController& predictor = *ExtrapolateController::Instance();
    distanceCheckTimer = distanceCheckInterval;
    DistanceToLocalPlayer = Distance(transform->Position(), localPlayer->transform->Position());
    ExtrapolationAccuracy = predictor.AccuracyAt(DistanceToLocalPlayer);
    // Distant karts are shown from received states only. The setting is read again here, so a
    // change during the race takes effect at the next check.
    useExtrapolate = IsPredictionWanted() && DistanceToLocalPlayer < static_cast<float>(predictor.MaxDistance);
}

void MultiplayerCar::DoExtrapolation() {
    // There is no list to fill when the newest state has been predicted from already, for instance
    // when only an older, delayed one has come in.
    if (std::vector<MultiplayerData>* predicted = states.BeginPrediction())
        ExtrapolateController::Instance()->Extrapolate(*this, states.Newest(), GetReceiveLatency(), *predicted);
}

void MultiplayerCar::ManualLateUpdate() {
    if (states.IsEmpty() || IsLocal())
        return;
    // The indicator and the shown state must use the same moment, or the colour would describe
    // another picture.
    const double time = RenderTime();
    if (stateSprite)
        stateSprite->color = delayIndicator.Update(states.Newest().timestamp, time, useExtrapolate);
    // Nothing comes back while prediction is on but none has been made, as before the start; the
    // kart then stays where it is.
    if (const std::optional<MultiplayerData> state = states.GetDataWithTime(time, useExtrapolate))
        Show(*state);
}

void MultiplayerCar::Show(const MultiplayerData& state) {
    KartPhysicsController& physics = *GetComponentCached<KartPhysicsController>();
    // At 60 frames a second this is 20 / 60, so the kart covers a third of the remaining way in a
    // frame and a sixth of the remaining turn. From frames of 0.05 s on, the position reaches the
    // state at once.
    const float share = extrapolateSmoothing * Time::Delta();
    physics.rb->SetPose(Lerp(transform->Position(), state.position, Clamp01(share)),
                        Lerp(transform->Rotation(), state.orientation, share / 2));
    physics.SetVelocity(state.velocity);
    physics.UpdateVelocity();
    // Only the direction is kept, as -1, 0 or 1, not the rate.
    physics.physicsSettings->SteerInput = std::abs(state.steering) < leastShownSteering ? 0 : Sign(state.steering);
    physics.driftController->SetDrift(state.drifting > 0);

    KartEffectsController& effects = *GetComponentCached<KartEffectsController>();
    // The value comes from four bits and can be as high as 15, so anything above the largest
    // effect is shown as that one.
    effects.SetBoosting(std::min(static_cast<BoostEffect>(state.boosting), BoostEffect::LARGE));
    // Undoes the one added in GetData; without sparks this passes -1.
    effects.OnSparkStateChanged(state.drifting - 1);
}
