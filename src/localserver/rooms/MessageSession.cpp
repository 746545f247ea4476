#include "localserver/rooms/MessageSession.h"

#include "localserver/store/ServerWorld.h"
#include "localserver/store/TextRules.h"
#include "net/room/RemoteCall.h"
#include "net/transport/MultiplayerHelper.h"

void SendMessage(Connection& connection, const Message& message) {
    connection.Send(AsText(message.Frame()));
}

void TurnAway(Connection& connection, std::string_view reason) {
    Json notice = Json::Object({{"Kicked", true}});
    if (!reason.empty())
        notice.Set("Reason", reason);
    SendMessage(connection, Message::Command(notice));
    connection.Close();
}

void MessageSession::Receive(std::string_view bytes) {
    if (const double now = world.clock.Seconds(); now >= endOfSecond) {
        endOfSecond = now + 1;
        bytesThisSecond = messagesThisSecond = commandsThisSecond = callsThisSecond = 0;
    }
    Charge(bytes.size());
    for (const Message& message : Message::GetMultiplayerPackets(unfinished, ToBytes(bytes))) {
        Count(message);
        try {
            if (!message.IsCompressed)
                Handle(message);
        } catch (const JsonError&) {
            // Not logged: the text may hold a GUID or a password, and a peer could fill the log.
        }
    }
    if (unfinished.size() > largestFrame)
        throw std::runtime_error("its frame has no end");
}

void MessageSession::Charge(size_t bytes) {
    bytesThisSecond += bytes;
    if (bytesThisSecond > mostBytesASecond)
        throw std::runtime_error("it floods");
}

void MessageSession::Count(const Message& message) {
    commandsThisSecond += message.IsCommand();
    callsThisSecond += message.IsRelay() && RemoteCall::IsIn(message);
    if (++messagesThisSecond > mostMessagesASecond || commandsThisSecond > mostCommandsASecond ||
        callsThisSecond > mostCallsASecond)
        throw std::runtime_error("it floods");
}

void MessageSession::Handle(const Message& message) {
    if (message.IsRelay()) {
        OnRelay(message);
    } else if (message.IsCommand()) {
        OnCommand(ParsePeersJson(message.StringValue()));
    } else if (message.IsPing() && message.Data.size() == sizeof(double)) {
        Message reply = message;
        MultiplayerHelper::BufferAddDouble(reply.Data, world.clock.Seconds());
        SendMessage(connection, reply);
    }
}
