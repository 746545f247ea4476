#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "kart/physics/BoostType.h"

#include <string_view>

class Animator;
class StartBoostFeedback;

/// The game before the start: the player holds the throttle to raise a needle, and where it stands at "go" decides
/// between a boost, nothing, and a stalled kart.
class StartBoostController : public Component {
public:
    struct Verdict {
        BoostType boost = BoostType::NONE;
        float seconds = 0;
        bool failed = false;
        /// Empty when there is nothing to say.
        std::string_view textKey{};
    };

    static void Describe(Description<StartBoostController>& d);

    void OnEnable() override;
    void OnStart() override;
    void OnLateFrame() override;
    void OnDisable() override;

    Verdict Judge(float throttle) const;
    /// Gives way to the driving controls.
    void Hide();

    /// In every frame of the game: the needle from 0 to 1, and whether the throttle is held.
    static inline Event<float, bool> OnStartBoostUpdate;
    /// How high the engine of the player's kart is revving, from 0 to 1.
    static inline float rpmMultiplier = 0;

    Ref<Transform> needle;
    Ref<Animator> gasPedal;
    Ref<SceneObject> normalControls;
    Ref<SceneObject> container;
    Ref<StartBoostFeedback> startBoostFeedback;
    float gasValue = 0;
    float throttleSpeed = 1;
    float brakeSpeed = 1;
    float minAngle = 0;
    float maxAngle = 100;
    /// The needle must be above these.
    float smallBoostStart = 0.4f;
    float mediumBoostStart = 0.6f;
    float largeBoostStart = 0.7f;
    float dangerPoint = 0.85f;
    float smallBoostLength = 1;
    float mediumBoostLength = 1.5f;
    float largeBoostLength = 2;

private:
    void OnRaceStart();
    Routine HandOver();
};
