#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Button;
class Image;
class VanityAction;

/// One button of an EmoteSelector or of the MenuEmoteButtons.
class EmoteOption : public Component {
public:
    static void Describe(Description<EmoteOption>& d);

    Ref<Button> button;
    Ref<Image> image, background;
    /// Shows while a key is choosing it.
    Ref<SceneObject> frame;
};

/// A button for each of the slots that the player has filled with emotes, in a race and on the podium.
class EmoteSelector : public Component {
public:
    static void Describe(Description<EmoteSelector>& d);
    static void SelectEmote(const Ref<VanityAction>& action);

    void OnCreate() override { SetupButtons(); }
    void SetupButtons();

    static inline Event<Ref<VanityAction>> OnEmoteSelected;

    Ref<EmoteOption> emoteOptionPrefab;
};
