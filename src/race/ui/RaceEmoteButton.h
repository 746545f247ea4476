#pragma once

#include "engine/scene/Component.h"

class Button;
class EmoteBubble;
class EmoteOption;
class Image;
class VanityAction;

/// The emote button of the race display. It gives way to the choice, then to the chosen emote, and comes back to fill
/// up before it works again. Keys and pads, which steer meanwhile, have one key for it: that opens the choice and steps
/// through it, and what it rests on is sent.
class RaceEmoteButton : public Component {
public:
    static void Describe(Description<RaceEmoteButton>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    void OpenEmoteSelector();
    /// Without an emote.
    void CloseEmoteSelector();
    void HideEmote();

    Ref<Button> emoteSelectorButton;
    Ref<SceneObject> emoteSelector;
    Ref<EmoteBubble> emoteBubble;
    Ref<Image> emoteCooldownImage;
    float emoteCooldownLength = 10;

private:
    void OnEmoteSelected(const Ref<VanityAction>& action);
    Ref<EmoteOption> NextOption() const;
    void Frame(const Ref<EmoteOption>& option);
    Routine CoolDown();

    /// By the key: what is sent next.
    Ref<EmoteOption> framed;
    float sentIn = 0;
};
