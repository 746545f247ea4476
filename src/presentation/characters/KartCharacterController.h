#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>

class Animator;
class CharacterDef;
class KartBoostController;
class KartPhysicsController;
class KartVisualController;
class LapCheck;

/// The driver of a race kart: waits on the grid, steers, is thrown about by what the kart does, and cheers or sulks
/// at the finish. KartUpdateController steps it.
class KartCharacterController : public Component {
public:
    void OnStart() override;
    void OnDestroy() override;

    /// `startAnimation` chooses what the driver does on the grid; below 0, chance does.
    void SpawnCharacter(const Ref<CharacterDef>& characterDef, bool isMe, bool hideShoes, int startAnimation);
    void DestroyCharacter();

    void ManualFixedUpdate();
    void ManualLateUpdate();

    /// Plays a state of the figure's Animator once, and then goes back to steering.
    void PlayCustomAnimation(std::string_view state);
    void StopCustomAnimation();

    Ref<Transform> characterRoot;

private:
    /// A bone that is turned on top of its animated pose, between its turns of the last two steps.
    struct Sway {
        void Step(Vec3 targetEuler, float weight);
        void Apply() const;

        Ref<Transform> bone;
        Quat from, to;
    };

    void Animate();
    void OnPlayerFinished(Ref<LapCheck> finisher);

    Ref<KartPhysicsController> kartPhysics;
    Ref<KartBoostController> boostController;
    Ref<KartVisualController> kartVisual;
    Ref<SceneObject> character;
    Ref<Animator> characterAnimation;

    Sway spine, head, crest;
    Vec3 oldVelocity;
    float steerAnimationLerp = 0.5f;
    float flutterPhase = 0;
    /// Empty while the driver steers.
    std::string customState;
    bool customLoops = false;
};
