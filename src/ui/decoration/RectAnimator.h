#pragma once

#include "engine/animation/Tween.h"
#include "engine/scene/Component.h"

#include <optional>
#include <string>

/// The way between the rest pose and a pose far from it.
struct RectFlight {
    static void Describe(Description<RectFlight>& d);

    /// In sizes of the screen.
    Vec2 direction;
    Vec2 scale = Vec2::one;
    Ease moveEasing = Ease::Linear, scaleEasing = Ease::Linear;
    float duration = 0, delay = 0;
};

/// The way to a pose near the rest pose, and back.
struct RectSway {
    static void Describe(Description<RectSway>& d);

    Vec3 positionOffset;
    Vec3 targetScale = Vec3::one;
    Ease moveEasing = Ease::Linear, scaleEasing = Ease::Linear;
    float duration = 1, delayAfterEntry = 0;
    /// For ever, instead of once there and back.
    bool loop = false;
};

/// Lets a piece of a screen fly in when it appears, sway while it stays, and fly out when its screen closes. Its rest
/// pose is the one that it is made with, so no layout group may place it.
class RectAnimator : public Component {
public:
    static void Describe(Description<RectAnimator>& d);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void PlayEntryAnimation();
    void PlayExitAnimation();
    void StartIdle();
    void StopIdle();
    void ResetTransform();

    /// The screen whose closing plays the exit: the one that it stands in, if there is one.
    std::string menuState;
    std::optional<RectFlight> entry, exit;
    std::optional<RectSway> idle;

private:
    void OnBeforeMenuStateChanged(const std::string& opening, const std::string& closing);
    void Fly(const RectFlight& flight, Vec3 position, Vec3 scale);
    /// Goes to the pose on the idle animation's ways.
    Tween::Id SwayTo(Vec3 position, Vec3 scale, Tween::Repeat repeat);
    Routine Idle();
    /// From the place that the anchors give it now, which changes with the window.
    Vec3 RestPosition() const;

    Vec2 originalPosition;
    Vec3 originalScale;
    RoutineHandle idling;
    Tween::Id idleSequence;
};
