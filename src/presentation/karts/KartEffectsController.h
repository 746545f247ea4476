/*
 * Declares the component through which the rest of the kart reaches its particle effects. Stepping
 * arrives through the two manual updates, while boosts, sparks, gliding and damage arrive as
 * separate calls. The public references are filled in from outside. The private half keeps what
 * must last between calls, such as the spark index, the last boost effect and the handle of the
 * damage trail routine.
 */
#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "kart/physics/BoostType.h"

// Names are enough for the Ref members, so a source file that calls into these types has to
// include their headers itself.
class DriftController;
class DriftParticleHelper;
class KartBoostController;
class KartPhysicsController;
class KartVisualController;
class Particles;
class TireVisualController;

/// A kart's smoke, dust, sparks and flames. KartUpdateController steps it, and the kart's boosts and drifts tell it
/// what happens.
class KartEffectsController : public Component {
public:
    static void Describe(Description<KartEffectsController>& d);

    void OnDestroy() override;

    void Init();
    void ManualFixedUpdate();
    void ManualLateUpdate();

    void OnBoostStart(BoostType type);
    void OnBoostEnd(BoostType type);
    /// In place of those two, for a kart that another device drives.
    void SetBoosting(BoostEffect effect);
    /// -1 for no sparks.
    void OnSparkStateChanged(int sparkStage);
    void OnGlideStateChanged(bool isGliding);

    void PlayDamageTrail(float duration);
    void SetConstantDamageParticles(bool constant);
    void SetDamageTrailActive(bool active);
    void ToggleEmpParticles(bool active);

    // Only the flag changes in these two calls; particles that are already playing are not touched
    // here.
    void DisableGhost() { disabled = true; }
    void EnableGhost() { disabled = false; }
    // Scales the colour's own alpha instead of replacing it: particleColor at 0.5 with alpha at
    // 0.5 gives 0.25.
    Color ColorAlpha(Color color) const { return color.WithAlpha(color.a * alpha); }

    Ref<Particles> empDamageParticles;
    Ref<Particles> landingParticles;
    /// Of the drift smoke.
    Color particleColor{0.85f, 0.85f, 0.85f, 0.5f};
    float alpha = 1;

    // The kart's model brings these.
    Ref<TireVisualController> rearLeft, rearRight;
    Ref<DriftParticleHelper> DriftParticles;
    Ref<SceneObject> blueBoost, yellowBoost, violetBoost;
    Ref<Particles> damageTrailParticles;
    Ref<Particles> GlideParticles;
    float DriftParticleDistance = 0.25f;

private:
    void EmitSmoke(const TireVisualController& tire);
    void EmitDust(const TireVisualController& tire);
    void OnGroundStateChanged(bool grounded);
    void SetBoost(BoostEffect effect, bool enable);
    Routine RunDamageTrail();

    Ref<KartPhysicsController> kartPhysics;
    Ref<DriftController> driftController;
    Ref<KartBoostController> boostController;
    Ref<KartVisualController> kartVisual;
    bool init = false;
    bool disabled = false;
    int frameCount = 0;
    // Starts at the value that OnSparkStateChanged takes for no sparks.
    int sparkIndex = -1;
    double takeOffTime = 0;

    BoostEffect lastActiveBoost = BoostEffect::NO_EFFECT;
    int smallCount = 0, mediumCount = 0, largeCount = 0;

    bool constantDamageParticles = false;
    float damageTrailTimer = 0;
    RoutineHandle damageTrailRoutine;
};
