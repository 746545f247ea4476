#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "net/room/ChatMessage.h"
#include "social/clans/ClanInfoMessage.h"

class EmoteGridItem;
class Image;
class NameColorer;
class Text;

/// What the rows of the clan's chat share: who has written it, and when. Each `Initialize` gives false for a message
/// that it can't show.
class ChatItem : public Component {
public:
    static void Describe(Description<ChatItem>& d);

protected:
    void ShowSender(const std::string& name, int userId, int roleOf, DateTime time);

    Ref<Text> nameText, timeText, clanStatusText;
    Ref<NameColorer> nameColorer;
};

/// A line or an emote in a bubble. The player's own hang at the right.
class ChatBubble : public ChatItem {
public:
    static void Describe(Description<ChatBubble>& d);

protected:
    void ShowBubble(const ChatMessage& message);

private:
    Ref<Image> bubble;
    Ref<SceneObject> leftGap, rightGap;
    Color ownColor, otherColor;
};

class ChatMessageItem : public ChatBubble {
public:
    static void Describe(Description<ChatMessageItem>& d);
    bool Initialize(const ChatMessage& message);

private:
    Ref<Text> messageText;
};

class ChatEmoteItem : public ChatBubble {
public:
    static void Describe(Description<ChatEmoteItem>& d);
    bool Initialize(const ChatMessage& message);

private:
    Ref<EmoteGridItem> emoteGridItem;
};

/// Tells what happened in the clan.
class InfoChatItem : public ChatItem {
public:
    struct InfoItemSetting {
        std::string Type;
        ::Color Color;
        std::string LocalizationKey;
        bool ShowRole = false;
        /// That of the player whom the message is about, not of its sender.
        bool ShowTargetPlayerRole = false;

        static void Describe(Description<InfoItemSetting>& d);
    };

    static void Describe(Description<InfoChatItem>& d);
    bool Initialize(const ChatMessage& message);

private:
    void Create(const InfoItemSetting& setting, const ClanInfoMessage& info, DateTime timeStamp, int userId);

    std::vector<InfoItemSetting> settings;
    Ref<Image> backgroundImage;
    Ref<Text> infoText, targetText;
};
