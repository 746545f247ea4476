#pragma once

#include "engine/scene/Component.h"

class Animator;
class Material;
class VanityAction;

/// Shows the moving picture of one emote at a time, in its own rectangle.
class EmoteDisplay : public Component {
public:
    enum class Playing { Once, Loop, Frozen };

    void OnCreate() override;

    /// It stands still for `delay` real seconds first. Frozen, it is at its end at once.
    void AnimateEmote(const VanityAction& emote, float delay = 0, bool forceVisible = false,
                      Playing playing = Playing::Once);
    /// For this emote and those that follow; empty for the plain look.
    void SetMaterial(const Ref<Material>& look);

    /// While it is false, only forced emotes are shown.
    bool visible = true;

private:
    Routine Play(std::string trigger, float delay, bool loops);

    Ref<SceneObject> emoteObject;
    Ref<Animator> emoteAnimator;
    Ref<Material> material;
    RoutineHandle playback;
};
