/*
 * Connects to a server, joins a room there and keeps the local picture of it current. `Connect`
 * makes a new `Room`, resets `Me` and opens `Tcp`; when the socket reports success, `Join` sends
 * the member's and the room's data. Commands that come in pass through `ChangeRoom` into `Room`,
 * whose events are raised again as this client's. Own changes go out as deltas against what was
 * last shared, which `Me` remembers for the client data and `previousRoomData` for the room's. All
 * connections share the socket events, so each handler first compares the sender with `Tcp`.
 */
#include "net/room/NetClient.h"

#include "backend/player/User.h"
#include "engine/documents/Delta.h"
#include "engine/time/Time.h"
#include "net/room/ConnectionQueries.h"
#include "net/room/Room.h"
#include "net/transport/MultiplayerHelper.h"
#include "net/transport/NetUtils.h"
#include "net/transport/SocketConnection.h"
#include "net/transport/SocketHelper.h"

#include <fmt/format.h>

namespace {

void LogUnreadableCommand(const Message& message) {
    Log::Error("Message is set as command but json is null");
    Log::Error(fmt::format("Bytes ({}): {}", message.Data.size(), fmt::join(message.Data, ",")));
    Log::Error(fmt::format("UTF8: {}", message.StringValue()));
}

} // namespace

// The own member gets its user with the first connect: clients are made while the managers are still waking.
NetClient::NetClient() : Room(std::make_shared<::Room>("tempRoom")), Me(std::make_shared<Player>(0)) {
    Me->IsMe = true;
    SocketConnection::OnConnected.Add(this, &NetClient::OnSocketConnected);
    SocketConnection::OnConnectionFailed.Add(this, &NetClient::OnSocketFailed);
    SocketConnection::OnDisconnected.Add(this, &NetClient::OnSocketDisconnected);
    SocketConnection::OnDataReceived.Add(this, &NetClient::OnSocketReceived);
    SocketConnection::OnDataSent.Add(this, &NetClient::OnSocketSent);
}

NetClient::~NetClient() {
    DropConnection();
}

void NetClient::Connect(ConnectData data) {
    try {
        // While `Tcp` holds the old connection, its commands would be applied to whatever `Room`
        // is current, so it has to go before the room is replaced.
        DropConnection();
        OpenRoom(std::move(data.roomName), std::move(data.roomData));
        Me->Room = Room;
        Me->Init();
        // Zero until the server assigns an id: `ChangeRoom` takes a `ClientID` of 0 as none.
        Me->ID = 0;
        ConnectTcp(data.host, data.tcpPort);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Connection exception: {}", error.what()));
        OnConnectionFailed.Raise(*this);
    }
}

// Only this client feeds a room, so the one that is left behind raises nothing any more.
void NetClient::OpenRoom(std::string name, Json data) {
    using Member = std::shared_ptr<Player>;
    Room = std::make_shared<::Room>(std::move(name));
    Room->RoomData = std::move(data);
    Room->OnPlayerJoined.Add(this, [this](Member member) {
        Log::Info("Player joined: " + member->ToString());
        OnPlayerJoined.Raise(*this, member);
    });
    Room->OnPlayerLeft.Add(this, [this](Member member) { OnPlayerLeft.Raise(*this, member); });
    Room->OnPlayerDataChanged.Add(this, [this](Member member) { OnPlayerDataChanged.Raise(*this, member); });
    Room->OnMasterChanged.Add(this, [this](Member member) { OnMasterChanged.Raise(*this, member); });
    Room->OnJoinedRoom.Add(this, [this] { OnJoinedRoom.Raise(*this); });
    Room->OnRoomDataChanged.Add(this, [this] {
        // Before anybody hears of it: what a listener changes in turn must count as unsent.
        previousRoomData = Room->RoomData;
        OnRoomDataChanged.Raise(*this);
    });
}

void NetClient::ConnectTcp(const std::string& host, int port) {
    DropConnection();
    // The new server has been sent nothing yet, so the next delta counts from an empty object.
    previousRoomData = Json::Object();
    ConnectStartedAt = Time::UtcNow();
    // `Tcp` is still empty while listeners hear of this, so a message sent from one is only
    // logged.
    OnBeginConnect.Raise(*this);
    Tcp = SocketHelper::Instance()->CreateConnection(host, port);
}

void NetClient::Disconnect(DisconnectReason reason) {
    // It counts as open until its loss has been told: a server that kicks hangs up right behind its notice.
    const bool wasOpen =
        std::exchange(isOpen, false) || Extensions::IsConnected(this) || Extensions::IsConnecting(this);
    // Keeps the connection alive while listeners run, and shows afterwards whether one of them has
    // put a new connection into `Tcp`, which must then stay.
    const std::shared_ptr<SocketConnection> ended = Tcp;
    // `isOpen` is already false, so if the socket reports its end during this call,
    // `OnSocketDisconnected` ignores it and the loss is told once.
    if (ended)
        ended->Disconnect();
    // Listeners may still read what the connection has measured, and may open the next one.
    if (wasOpen)
        OnDisconnected.Raise(*this, reason);
    if (Tcp == ended)
        Tcp = nullptr;
}

// Closes without an event: both fields are cleared before the socket is, so whatever it still
// reports fails the handlers' comparison with `Tcp`.
void NetClient::DropConnection() {
    isOpen = false;
    if (const std::shared_ptr<SocketConnection> connection = std::exchange(Tcp, nullptr))
        connection->Disconnect();
}

void NetClient::DebugDropConnection() {
    if (Extensions::IsConnected(this))
        Disconnect(DisconnectReason::ERROR);
}

void NetClient::Update() {
    if (!Tcp)
        return;
    // The timer starts at `PingInterval`, so the first frame with a connection is already due. If
    // that is still connecting, `SendPing` does nothing and the next try comes 2 seconds later;
    // `OnSocketConnected` therefore pings by itself.
    pingTimer += Time::Delta();
    if (pingTimer >= PingInterval) {
        pingTimer = 0;
        SendPing();
    }
}

double NetClient::ServerTime() const {
    const PingData* ping = Extensions::GetPing(this);
    return ping ? ping->RealServerTime() : Time::Now();
}

double NetClient::ServerFixedTime() const {
    const PingData* ping = Extensions::GetPing(this);
    return ping ? ping->RealServerTimeFixedTime() : Time::LastStep();
}

// Sending

void NetClient::Send(const Message& message) {
    if (Tcp)
        Tcp->Send(message);
    else
        Log::Info("Cannot send because no Tcp connection");
}

void NetClient::SendPing() {
    if (!Extensions::IsConnected(this))
        return;
    Bytes now;
    MultiplayerHelper::BufferAddDouble(now, NetUtils::TimestampSeconds());
    Send({std::move(now), Message::Type::PingPacket});
}

void NetClient::Join() {
    // Starts from an empty baseline, so after a reconnect the server gets all of the client data
    // and not just the latest changes.
    const Json clientData = Me->ShareAllClientData();
    Send(Message::Command(Json::Object({{"Room", Room->Name},
                                        {"ClientData", clientData},
                                        {"UniqueId", User::Me()->UserGuid},
                                        {"RoomData", Room->RoomData}})));
    Log::Info("ClientData @ join: " + clientData.Text());
    OnBeginJoinRoom.Raise(*this);
}

void NetClient::UpdateClientData(std::string_view key, Json data) {
    // Publishes the user anew first, so that changes to it travel in the same delta as the key.
    Me->SetUser(User::Me());
    Me->ClientData.Set(key, std::move(data));
    UpdateClientData();
}

void NetClient::UpdateClientData() {
    // From here on the delta counts as shared, even if `Send` finds no connection; the next `Join`
    // sends everything again.
    Me->UpdateDeltaClientData();
    if (Me->ClientDataDiff.IsNull())
        return;
    Send(Message::Command(Me->ClientDataMessage()));
    OnPlayerDataChanged.Raise(*this, Me);
}

bool NetClient::MayWriteRoomData() const {
    if (!Me->IsMaster())
        Log::Error("Cannot update room data because not master!");
    return Me->IsMaster();
}

void NetClient::UpdateRoomData(std::string_view key, Json data) {
    // Checked before `Set`, so that a member who is not the master leaves its own picture of the
    // room untouched. The overload checks again because it can be called by itself.
    if (!MayWriteRoomData())
        return;
    Room->RoomData.Set(key, std::move(data));
    UpdateRoomData();
}

void NetClient::UpdateRoomData() {
    if (!MayWriteRoomData())
        return;
    // If `Laps` was shared as 5 and is now 7, while the other values are the same, the delta is
    // about `Laps` alone.
    const Json delta = Diff(previousRoomData, Room->RoomData);
    if (delta.IsNull()) {
        Log::Error("Don't update room data because no changes");
        return;
    }
    Log::Info("Update room data: " + Room::ForLog(delta));
    Send(Message::Command(Json::Object({{"RoomData", delta}})));
    // Moved on before the listeners run, so that what one of them changes makes a delta of its
    // own.
    previousRoomData = Room->RoomData;
    // The delta has already been handed to `Send`, so a listener's exception is logged and does
    // not reach the caller.
    try {
        OnRoomDataChanged.Raise(*this);
    } catch (...) {
        Log::CaughtException("a listener to the room's data");
    }
}

// What the connections report

void NetClient::OnSocketConnected(SocketConnection& connection) {
    if (&connection != Tcp.get())
        return;
    Log::Info("Connected: Tcp");
    isOpen = true;
    SendPing();
    // Set before `Join` and `OnConnected` raise their events, since `ConnectTime` is computed from
    // it.
    ConnectedAt = Time::UtcNow();
    if (!Room->Name.empty())
        Join();
    OnConnected.Raise(*this);
}

void NetClient::OnSocketFailed(SocketConnection& connection) {
    if (&connection == Tcp.get())
        OnConnectionFailed.Raise(*this);
}

void NetClient::OnSocketDisconnected(SocketConnection& connection, DisconnectReason reason) {
    // `Disconnect` clears `isOpen` and empties `Tcp`, so a second report of the same loss raises
    // nothing.
    if (&connection == Tcp.get() && isOpen)
        Disconnect(reason);
}

void NetClient::OnSocketSent(SocketConnection& connection, const Message& message) {
    if (&connection == Tcp.get())
        OnDataSent.Raise(*this, message);
}

void NetClient::OnSocketReceived(SocketConnection& connection, const Message& message) {
    if (&connection != Tcp.get())
        return;
    // An unreadable command ends in the log, and one that changes the room ends in `ChangeRoom`.
    // The rest is passed on, including commands with none of the room's keys, such as a kick
    // notice.
    if (message.IsCommand() && !message.Json())
        LogUnreadableCommand(message);
    else if (!message.IsCommand() || !ChangeRoom(*message.Json()))
        OnDataReceived.Raise(*this, message);
}

bool NetClient::ChangeRoom(const Json& command) {
    // A listener may connect anew.
    const std::shared_ptr<::Room> room = Room;
    // Taken first, so that the parsing below gets `Me` with its new id. A command that holds
    // nothing but the id still returns false and is passed on.
    if (const auto id = command.Get<std::uint32_t>("ClientID"); id != 0)
        Me->ID = id;
    // One command makes one change: if it has several of these keys, the first in this order wins,
    // the whole room before a delta.
    if (const Json* whole = command.Find("Room"))
        room->Parse(*whole, Me);
    else if (const Json* delta = command.Find("RoomData"))
        room->SetRoomData(*delta);
    else if (const Json* client = command.Find("Client"))
        room->ParseClient(*client, Me, false);
    else if (command.Has("ClientLeft"))
        room->ParseClientLeft(command);
    else
        return false;
    return true;
}
