#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"
#include "net/transport/Message.h"

enum class ChatMessageType { MESSAGE, INFO, EMOTE };

/// One line of a chat, which travels as JSON in a relay.
struct ChatMessage {
    static void Describe(Description<ChatMessage>& d);
    /// By the player, now.
    static ChatMessage Create(std::string content, ChatMessageType type);

    Message ToMessage() const;

    ChatMessageType MessageType = ChatMessageType::MESSAGE;
    DateTime Timestamp;
    std::string Username;
    int UserId = 0;
    std::string Content;
};
