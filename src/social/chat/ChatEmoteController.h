#pragma once

#include "core/SingletonBehaviour.h"

class ClanChatMenu;
class EmoteGridItem;
class VanityAction;

/// Sends the emote that was picked in the popup to the clan's chat, whose screen it belongs to.
class ChatEmoteController : public SingletonBehaviour<ChatEmoteController> {
public:
    /// Emotes that were there before stand still.
    static inline bool LogInitDone = false;

    static void Describe(Description<ChatEmoteController>& d);

    bool DontDestroy() const override { return false; }
    void OpenEmoteSelector();
    void SendEmoteMessage(const VanityAction& emote);

private:
    Ref<ClanChatMenu> clanChatMenu;
};

/// The popup with all emotes to pick from, locked ones too.
class ChatEmoteSelectorController : public Component {
public:
    static void Describe(Description<ChatEmoteSelectorController>& d);

    void OnEnable() override;

private:
    Ref<SceneObject> emoteGrid;
    Ref<EmoteGridItem> selectorTemplate;
};
