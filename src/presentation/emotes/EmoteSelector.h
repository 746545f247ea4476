#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class VanityAction;

/// A button for each emote that the player can show, in a race and on the podium.
class EmoteSelector : public Component {
public:
    static void Describe(Description<EmoteSelector>& d);
    static void SelectEmote(const Ref<VanityAction>& action);

    void OnStart() override;

    static inline Event<Ref<VanityAction>> OnEmoteSelected;

    /// A button with an image named "Face".
    Ref<SceneObject> emoteOptionPrefab;
};
