#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class EmoteDisplay;
class VanityAction;

/// One of the places for an emote on the selection screen, with a button that empties it.
class EmoteSlot : public Component {
public:
    static void Describe(Description<EmoteSlot>& d);

    void ShowEmoteInSlot(const Ref<VanityAction>& emote);
    void ShowEmpty();
    /// Plays its emote once more.
    void Animate();
    void ClearSlot();

    Event<> OnClearPressed;

    Ref<SceneObject> clearButton;
    Ref<EmoteDisplay> emoteVisual;

private:
    Ref<VanityAction> currentEmote;
};
