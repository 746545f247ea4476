#pragma once

#include "engine/base/Ref.h"
#include "engine/time/Routine.h"

class Particles;
class RectTransform;
class SceneObject;
class Transform;

/// Shows a reward flying from where it was earned to where it is counted: icons burst out onto a ring, pause, and fly
/// into the target one after another. The ring is measured in the world units of a menu's camera.
class TransferSequence {
public:
    static constexpr int minAmountToSpawn = 1;
    static constexpr int maxAmountToSpawn = 10;

    struct SequenceConfiguration {
        /// The icons are made as its children.
        Ref<RectTransform> Start;
        Ref<RectTransform> Target;
        Ref<SceneObject> Prefab;
        /// For the caller; the sequence leaves it alone.
        Ref<Transform> TransformToScale;
        int AmountToSpawn = 10;
        // Seconds of the burst.
        float SpawnMoveDuration = 0.4f;
        float SpawnScaleDuration = 0.3f;
        float SpawnRotateDuration = 0.3f;
        // Seconds of the flight.
        float StartMoveDuration = 0.8f;
        float StartScaleDuration = 0.8f;
        float StartRotateDuration = 0.3f;
        /// Puffs for each icon, if there is one.
        Ref<Particles> ParticleSystem;
    };

    /// Begins in the next frame and ends `waitTime` seconds later. The icons fly on whether it has ended or not.
    static Routine Play(SequenceConfiguration configuration, float waitTime);
};
