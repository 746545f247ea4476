#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class EmoteDisplay;
class Image;
class Material;
class VanityAction;

/// One emote among those to choose from, on the selection screen or in a chat.
class EmoteGridItem : public Component {
public:
    static void Describe(Description<EmoteGridItem>& d);

    void SetEmote(const Ref<VanityAction>& shown);
    /// Whether it is owned, and whether it is in a slot.
    void RefreshStatus();
    void SetClanEmote(const Ref<VanityAction>& shown, bool ignoreLocked, bool freeze);
    void RefreshClanEmoteStatus(bool ignoreLocked);
    void OnButton();

    Event<> OnButtonPressed;

    Ref<Image> bubbleImage;
    Ref<EmoteDisplay> emoteDisplay;
    Ref<Material> lockMaterial;
    /// It lies over the button and keeps presses from it.
    Ref<SceneObject> lockedRoot;

private:
    void ShowLock();

    Ref<VanityAction> emote;
};
