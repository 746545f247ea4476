#pragma once

#include "core/InvokeHelper.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "net/room/ChatMessage.h"
#include "net/room/NetHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "net/transport/FixedSizedQueue.h"

/// Makes a chat of a room: it keeps the latest lines, adds notices of who comes and goes, and holds back what is
/// written while there is no connection.
template<class T>
class ChatHelper : public NetHelper<T> {
public:
    static constexpr int historyLength = 100;
    static constexpr float reconnectDelay = 5;

    static void Describe(Description<T>& d) { d.Field("KeepConnected", &ChatHelper::KeepConnected); }
    static Message CreateChatMessage(std::string content, ChatMessageType type) {
        return ChatMessage::Create(std::move(content), type).ToMessage();
    }

    void Connect(ConnectData data) override {
        ++decisions;
        NetHelper<T>::Connect(std::move(data));
    }
    void Disconnect(DisconnectReason reason) override {
        ++decisions;
        NetHelper<T>::Disconnect(reason);
    }

    /// It enters the history when it leaves.
    void SendMessage(std::string text, ChatMessageType type = ChatMessageType::MESSAGE) {
        SendOrKeep(CreateChatMessage(std::move(text), type));
    }
    void SendInfoMessage(std::string text) { SendMessage(std::move(text), ChatMessageType::INFO); }
    void NewMessage(const Message& message) {
        messages.Enqueue(message);
        OnNewMessage.Raise(&message);
    }

    /// Null: the history has been emptied.
    static inline Event<const Message*> OnNewMessage;

    FixedSizedQueue<Message> messages{historyLength};
    /// Connects again, once, after each loss that wasn't asked for.
    bool KeepConnected = false;

protected:
    /// What is written now, and can't be sent yet, is for this room only. Empty: for whichever comes next.
    virtual std::string RoomToWriteTo() const { return {}; }
    void SendOrKeep(Message message) {
        std::string room = RoomToWriteTo();
        if (this->IsConnected() && IsRoom(room))
            this->Send(message);
        else
            sendQueue.push_back({std::move(room), std::move(message)});
    }

    void ThisConnected() override {
        messages.Clear();
        OnNewMessage.Raise(nullptr);
    }
    void ThisJoinedRoom() override {
        AddNotice(Texts::Of("ERRORPOPUP_CONTENT_CONNECTED"));
        for (const auto& [room, message] : std::exchange(sendQueue, {}))
            if (IsRoom(room))
                this->Send(message);
    }
    void ThisDisconnected(DisconnectReason reason) override {
        AddNotice(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"));
        if (reason != DisconnectReason::GRACEFUL && KeepConnected)
            ReconnectLater();
    }
    void ThisDataReceived(const Message& message) override { AddIfRelay(message); }
    void ThisDataSent(const Message& message) override { AddIfRelay(message); }
    void ThisPlayerJoined(std::shared_ptr<Player> member) override {
        AddNotice(member->Username() + " " + Texts::Of("CHAT_PLAYER_JOINED"));
    }
    void ThisPlayerLeft(std::shared_ptr<Player> member) override {
        AddNotice(member->Username() + " " + Texts::Of("CHAT_PLAYER_LEFT"));
    }

private:
    struct Unsent {
        std::string room;
        Message message;
    };

    bool IsRoom(const std::string& room) const { return room.empty() || room == this->netClient.Room->Name; }
    void AddNotice(std::string text) { NewMessage(CreateChatMessage(std::move(text), ChatMessageType::INFO)); }
    void AddIfRelay(const Message& message) {
        if (message.IsRelay())
            NewMessage(message);
    }

    // Whoever has left or gone elsewhere meanwhile must not be put back.
    void ReconnectLater() {
        const auto reconnect = [self = Ref(this), decisionsThen = decisions] {
            if (self && self->decisions == decisionsThen)
                self->Reconnect();
        };
        InvokeHelper::Invoke(reconnect, reconnectDelay);
    }

    std::vector<Unsent> sendQueue;
    /// How often it was told to connect or to disconnect.
    int decisions = 0;
};
