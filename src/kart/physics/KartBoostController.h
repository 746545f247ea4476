#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/BoostType.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class KartPhysicsController;
class KartPhysicsSettings;

/// A kart's boosts: earns them from drifts, pads and landings, takes them from items and parts, and turns all that
/// run into smooth factors on top speed, acceleration and the feel of the ground.
class KartBoostController : public Component {
public:
    /// One boost. The factors of several add up, each by what it has above 1.
    struct BoostDef {
        BoostType boostType = BoostType::PAD;
        /// For boosts that are ended by name.
        std::string id{};
        float boostTime = 0;
        float speedFactor = 1;
        float accelerationFactor = 1;
        /// How far it cancels the penalties of the ground.
        float offroadFactor = 0;
        float effectIntensity = 0;
        float boostTimer = 0;
        /// Its start has been announced.
        bool boosting = false;
    };

    /// The reward for a drift that has gathered amountRequired.
    struct BoostStageDef {
        static void Describe(Description<BoostStageDef>& d);

        float amountRequired = 0;
        float boostLength = 0;
        /// Letting go within extraTime of reaching the stage gives the strongest boost.
        bool hasExtraBoost = false;
        float extraTime = 0;
        float boostAccelerationFactor = 1;
        float boostSpeedFactor = 1;
        BoostType boostType = BoostType::DRIFT_BLUE;
    };

    /// The sparks that tell the driver how far the drift has come.
    struct DriftStageDef {
        static void Describe(Description<DriftStageDef>& d);

        std::string ID;
        float startAmount = 0;
        /// The stage holds for `time` seconds before a later one may begin.
        bool useTimer = false;
        float time = 0;
    };

    static void Describe(Description<KartBoostController>& d);
    static BoostEffect GetBoostEffect(BoostType type);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    void ManualFixedUpdate();

    void StartItemBoost(BoostType type, float length, bool gradual = false, std::string id = {});
    void StartBoost(BoostDef boost);
    /// Valid until the next boost starts or ends; null when none has this id.
    BoostDef* GetBoost(std::string_view id);
    void EndBoost(std::string_view id);
    void ClearBoosts();
    /// Both only raise the event, for a recorded kart.
    void StartGhostBoost(BoostType type) { OnBoostStart.Raise(type); }
    void EndGhostBoost(BoostType type) { OnBoostEnd.Raise(type); }

    bool IsBoosting() const { return isBoosting; }
    BoostEffect GetHighestBoost() const;
    float GetBoostIntensity() const;
    /// Sets the flags of the kinds that run and leaves the others as they are.
    void GetBoostStatuses(bool& drift, bool& pad, bool& item, bool& landing) const;
    bool HasBoostEscape() const;
    /// Ending the drift now would give the strongest boost.
    bool HasBestDriftBoost() const;
    int GetBoostStage() const { return currentBoostStageIndex; }
    int CurrentBoostStageIndex() const { return currentBoostStageIndex; }
    int CurrentSparkStage() const { return currentSparkStage; }
    /// Every drift boost of this race.
    const std::vector<BoostDef>& GetDriftBoosts() const { return driftBoosts; }
    /// START_1 to START_3 once the kart has had a start boost, else PAD.
    BoostType GetStartBoostType() const { return startBoostType; }
    int GetLandingBoostsCount() const { return landingBoostsCount; }

    static Event<> OnPlayerPadBoost;
    Event<BoostType> OnBoostStart;
    /// With the intensity, 0 to 1.
    Event<float> OnBoostUpdate;
    Event<BoostType> OnBoostEnd;
    /// With the index into driftStages; -1 at the start of a drift.
    Event<int> OnSparkStateChanged;

    /// Both in rising order.
    std::vector<BoostStageDef> boostStages;
    std::vector<DriftStageDef> driftStages;
    float landingBoostThresholdTime = 0.5f;
    float padBoostInterval = 0.15f;
    /// Air time adds up over short hops until it has earned a boost.
    float landingBoostTimer = 0;

private:
    void AdvanceBoosts(float dt);
    void UpdateFactors(float dt);
    void RemoveBoost(std::size_t index);

    void OnDriftStart();
    void OnDriftStay(float side);
    void OnDriftEnd(bool normalEnd);
    const BoostStageDef* CurrentBoostStage() const;
    float Required(float authoredAmount) const;
    void CheckBoostStage(float dt);
    void CheckSparkStage();
    void HoldSparkStage(float dt);
    void StartDriftBoost(const BoostStageDef& stage);

    void StartPadBoost();
    void OnGroundStateChanged(bool isGrounded);
    void OnChargeChanged(float speedMultiplier) { coinFactor = speedMultiplier; }
    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, std::string weaponID);
    bool IsPlayer() const;
    void PlayForPlayer(std::string_view sound) const;

    Ref<KartPhysicsSettings> physicsSettings;
    Ref<KartPhysicsController> kartPhysics;
    Layer boostLayer{};

    std::vector<BoostDef> boosts;
    bool isBoosting = false;
    float maxSpeedFactor = 1;
    float accelerationFactor = 1;
    float offroadFactor = 0;
    float coinFactor = 1;

    float driftBoostAmount = 0;
    bool hasBoostStage = false;
    int currentBoostStageIndex = 0;
    float extraTimer = 0;
    int currentSparkStage = -1;
    bool useTimer = false;
    float sparkTimer = 0;

    float padBoostTimer = 0;
    bool grounded = true;

    std::vector<BoostDef> driftBoosts;
    BoostType startBoostType = BoostType::PAD;
    int landingBoostsCount = 0;
};
