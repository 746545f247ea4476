#pragma once

#include "core/InvokeHelper.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "net/room/ChatMessage.h"
#include "net/room/NetHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "net/transport/FixedSizedQueue.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/NetUtils.h"

#include <algorithm>

/// Makes a chat of a room: it keeps the latest lines, adds notices of who comes and goes, and says again what a lost
/// connection may have swallowed.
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
    /// Connects again after each loss that wasn't asked for, however many attempts that takes.
    bool KeepConnected = false;

protected:
    /// What is written now, and can't be sent yet, is for this room only. Empty: for whichever comes next.
    virtual std::string RoomToWriteTo() const { return {}; }
    void SendOrKeep(Message message) {
        Unanswered& line = sendQueue.emplace_back(RoomToWriteTo(), std::move(message));
        if (this->IsConnected() && this->netClient.Room->HasJoinedRoom && IsRoom(line.room))
            Say(line);
    }

    void ThisConnected() override {
        for (Unanswered& line : sendQueue)
            line.saidAt.reset();
        messages.Clear();
        OnNewMessage.Raise(nullptr);
    }
    void ThisJoinedRoom() override {
        AddNotice(Texts::Of("ERRORPOPUP_CONTENT_CONNECTED"));
        std::erase_if(sendQueue, [this](const Unanswered& line) { return !IsRoom(line.room); });
        for (Unanswered& line : sendQueue)
            Say(line);
    }
    void ThisDisconnected(DisconnectReason reason) override {
        AddNotice(Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED"));
        if (reason != DisconnectReason::GRACEFUL && KeepConnected)
            ReconnectLater();
    }
    void ThisConnectionFailed() override {
        if (KeepConnected)
            ReconnectLater();
    }
    void ThisDataReceived(const Message& message) override {
        if (message.IsPing())
            ForgetWhatHasArrived(message);
        AddIfRelay(message);
    }
    void ThisDataSent(const Message& message) override { AddIfRelay(message); }
    void ThisPlayerJoined(std::shared_ptr<Player> member) override {
        AddNotice(member->Username() + " " + Texts::Of("CHAT_PLAYER_JOINED"));
    }
    void ThisPlayerLeft(std::shared_ptr<Player> member) override {
        AddNotice(member->Username() + " " + Texts::Of("CHAT_PLAYER_LEFT"));
    }

private:
    struct Unanswered {
        std::string room;
        Message message;
        /// By this connection.
        std::optional<double> saidAt;
    };

    void Say(Unanswered& line) {
        this->Send(line.message);
        line.saidAt = NetUtils::TimestampSeconds();
    }

    /// The server answers a ping in turn, and so has dealt with all that was sent before.
    void ForgetWhatHasArrived(const Message& pingReply) {
        int position = 0;
        const double pingedAt = MultiplayerHelper::BufferReadDouble(pingReply.Data, position);
        std::erase_if(sendQueue, [=](const Unanswered& line) { return line.saidAt && *line.saidAt < pingedAt; });
    }

    bool IsRoom(const std::string& room) const { return room.empty() || room == this->netClient.Room->Name; }
    void AddNotice(std::string text) { NewMessage(CreateChatMessage(std::move(text), ChatMessageType::INFO)); }
    /// A line that is said again is the same to the letter, and has its time in it.
    void AddIfRelay(const Message& message) {
        if (message.IsRelay() && std::ranges::find(messages, message.Data, &Message::Data) == messages.end())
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

    std::vector<Unanswered> sendQueue;
    /// How often it was told to connect or to disconnect.
    int decisions = 0;
};
