#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Animator;
class Image;
class VanityAction;

/// A speech bubble that pops up with an emote and goes again. Its animator knows the triggers "Show" and "Hide".
class EmoteDisplay : public Component {
public:
    static void Describe(Description<EmoteDisplay>& d);

    /// Takes the place of one that is showing. Does nothing where the display can't be seen.
    void ShowEmote(const VanityAction& emote, float seconds);
    void HideEmote();

    Event<> hidden;

    /// Inactive between emotes.
    Ref<Animator> emoteAnimator;
    Ref<Image> image;

private:
    Routine HideAfter(float seconds);

    RoutineHandle hiding;
};
