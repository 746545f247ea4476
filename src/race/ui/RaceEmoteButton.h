#pragma once

#include "engine/scene/Component.h"

class Button;
class EmoteBubble;
class Image;
class VanityAction;

/// The emote button of the race display. It gives way to the choice, then to the chosen emote, and comes back to fill
/// up before it works again.
class RaceEmoteButton : public Component {
public:
    static void Describe(Description<RaceEmoteButton>& d);

    void OnEnable() override;
    void OnDisable() override;

    void OpenEmoteSelector();
    void HideEmote();

    Ref<Button> emoteSelectorButton;
    Ref<SceneObject> emoteSelector;
    Ref<EmoteBubble> emoteBubble;
    Ref<Image> emoteCooldownImage;
    float emoteCooldownLength = 10;

private:
    void OnEmoteSelected(const Ref<VanityAction>& action);
    Routine CoolDown();
};
