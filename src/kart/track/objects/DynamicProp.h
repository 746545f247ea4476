#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class AudioSource;
class Body;

enum class DynamicPropType { None, Pumpkin, Snowman, Egg, Beachball };

/// A thing on the track that karts knock away when they enter its trigger. Quests count those that the player hits.
class DynamicProp : public Component {
public:
    static void Describe(Description<DynamicProp>& d);

    void OnCreate() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    void PlaySound(bool randomizePitch);
    void DestroyProp();

    /// Once for each prop.
    static inline Event<DynamicPropType> OnHit;

private:
    void HideShadow();

    float bumpForce = 5;
    float flipForce = 10;
    DynamicPropType dynamicPropType = DynamicPropType::None;
    bool destroyOnRaceFinish = false;
    float randomPitchMin = 0.8f, randomPitchMax = 1.2f;
    // Those on the prop's own object, unless they are given.
    Ref<AudioSource> audioSource;
    Ref<Body> rb;
    /// It lies on the ground, so it is gone once the prop flies. May be empty.
    Ref<SceneObject> shadow;

    float originalPitch = 1;
    bool isHit = false;
};
