/*
 * Stamps a line of chat with the player's name, id and the synced time, and packs it as JSON text
 * into a relay message.
 */
#include "net/room/ChatMessage.h"

#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "net/game/SyncedTimeHelper.h"

void ChatMessage::Describe(Description<ChatMessage>& d) {
    d.Field("MessageType", &ChatMessage::MessageType);
    d.Field("Timestamp", &ChatMessage::Timestamp);
    d.Field("Username", &ChatMessage::Username);
    d.Field("UserId", &ChatMessage::UserId);
    d.Field("Content", &ChatMessage::Content);
}

ChatMessage ChatMessage::Create(std::string content, ChatMessageType type) {
    // Aggregate initialisation: the values must keep the order in which the fields are declared.
    return {type, SyncedTimeHelper::GetSyncedUtcTime(), User::Me()->Username, User::Me()->Id, std::move(content)};
}

Message ChatMessage::ToMessage() const {
    return Message::Relay(ToBytes(JsonExtensions::GetJsonString(*this)));
}
