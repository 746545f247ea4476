#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Animator;
class EmoteDisplay;
class VanityAction;

/// Pops up with an emote and goes again. Its animator knows the triggers "Show" and "Hide".
class EmoteBubble : public Component {
public:
    static void Describe(Description<EmoteBubble>& d);

    /// Takes the place of one that is showing. False where the bubble can't be seen.
    bool ShowEmote(const VanityAction& emote, float seconds);
    void HideEmote();

    Event<> hidden;

    /// Inactive between emotes.
    Ref<Animator> emoteAnimator;
    Ref<EmoteDisplay> emoteDisplay;
    /// Seconds that the emote waits for the bubble to open.
    float delay = 0.1f;
    bool forceVisible = false;

private:
    Routine HideAfter(float seconds);

    RoutineHandle hiding;
};
