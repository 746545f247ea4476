#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"
#include "presentation/characters/Expressions.h"

#include <string>
#include <string_view>

class Animator;
class CharacterDef;
class ExpressionController;
class KartBoostController;
class KartPhysicsController;
class KartVisualController;
class LapCheck;

/// The driver of a race kart: waits on the grid, steers, is thrown about by what the kart does, looks at those who
/// pass, takes hits to heart, and cheers or sulks at the finish. KartUpdateController steps it.
class KartCharacterController : public Component {
public:
    static void Describe(Description<KartCharacterController>& d);

    void OnStart() override;
    void OnDestroy() override;

    /// `forceAnimationIndex` chooses what the driver does on the grid. Below 0 chance does, unless there was a driver
    /// before: the new one goes on with what that one did.
    void SpawnCharacter(const Ref<CharacterDef>& characterDef, bool isMe, bool hideShoes, int forceAnimationIndex);
    void DestroyCharacter();

    /// Out of sight the driver keeps the pose, and goes on from there in sight.
    void SetMoving(bool moving);
    void ManualFixedUpdate();
    void ManualLateUpdate();

    /// Plays a state of the rig's Animator once, and then goes back to steering.
    void PlayCustomAnimation(std::string_view state);
    void PlayLoopingCustomAnimation(std::string_view state);
    void StopCustomAnimation();
    void ResetLookTarget() { LookTarget = {}; }

    Ref<Transform> characterRoot;
    /// What the head turns to.
    Ref<Transform> LookTarget;
    /// How far it turns for that, in degrees about each axis.
    Vec3 maxHeadRotation{30, 65, 15};

private:
    /// A bone that is turned on top of its pose, between its turns of the last two steps.
    struct Sway {
        void Step(Vec3 targetEuler, float weight);
        void Apply() const;

        Ref<Transform> bone;
        Quat from, to;
    };

    void Seat(const Ref<SceneObject>& figure);
    void AddDistantCopy(const Ref<CharacterDef>& characterDef);
    void BeginOnGrid(int animationIndex);
    Vec3 TurnToLookTarget() const;
    void Animate();
    void SetExpression(ExpressionType type);

    void OnRaceStart();
    void OnPositionChanged(int position, int gain);
    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID);
    void OnPlayerFinished(Ref<LapCheck> finisher);

    Ref<KartPhysicsController> kartPhysics;
    Ref<KartBoostController> boostController;
    Ref<KartVisualController> kartVisual;
    Ref<SceneObject> character, staticCharacter;
    /// It outlives the drivers that wear it.
    Ref<SceneObject> armature;
    Ref<Animator> characterAnimation;
    Ref<ExpressionController> expressionController;

    Sway spine, head, crest;
    Vec3 oldVelocity;
    float steerAnimationLerp = 0.5f;
    float flutterPhase = 0;
    // Moments in game time, which is never reached before the race has started.
    double swaysFrom = std::numeric_limits<double>::infinity();
    double looksAgainFrom = swaysFrom;
    double looksUntil = swaysFrom;
    /// Empty while the driver steers.
    std::string customState;
    bool customLoops = false;
};
