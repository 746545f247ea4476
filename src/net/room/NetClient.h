#pragma once

#include "engine/base/Event.h"
#include "engine/time/DateTime.h"
#include "net/transport/Message.h"

#include <memory>

class Player;
class Room;
class SocketConnection;

/// Where a client goes.
struct ConnectData {
    std::string host;
    int tcpPort = 0;
    /// Without a name no room is joined.
    std::string roomName;
    /// What the room begins with, if this client is the one that opens it.
    Json roomData = Json::Object();
};

/// Speaks the room protocol with one server: joins a room, keeps a picture of it, sends the own member's data and, as
/// the master, the room's, and pings. Its events are shared by all clients, and name the one that they are about.
class NetClient : public Linked {
public:
    static constexpr float PingInterval = 2;

    NetClient();
    ~NetClient() override;

    /// Starts over with a new room; a connection that is still open is closed without an event.
    void Connect(ConnectData data);
    /// Only the connection is new.
    void ConnectTcp(const std::string& host, int port);
    /// The room stays readable until the next `Connect`.
    void Disconnect(DisconnectReason reason);
    void Update();

    void Send(const Message& message);
    void SendPing();
    /// These send what has changed since they last did.
    void UpdateClientData(std::string_view key, Json data);
    void UpdateClientData();
    void UpdateRoomData(std::string_view key, Json data);
    void UpdateRoomData();

    /// How long the connect took, in milliseconds.
    double ConnectTime() const { return (ConnectedAt - ConnectStartedAt).TotalMilliseconds(); }
    /// The server's clock; the game's until a ping has been answered.
    double ServerTime() const;
    double ServerFixedTime() const;

    // For developers, to see how the game takes it.
    void DebugDropConnection();
    void DebugFailConnection() { OnConnectionFailed.Raise(*this); }

    static inline Event<NetClient&> OnBeginConnect;
    static inline Event<NetClient&> OnConnected;
    /// No `OnDisconnected` follows: what never stood is not lost.
    static inline Event<NetClient&> OnConnectionFailed;
    static inline Event<NetClient&, DisconnectReason> OnDisconnected;
    /// Everything but the commands that change the room.
    static inline Event<NetClient&, const Message&> OnDataReceived;
    static inline Event<NetClient&, const Message&> OnDataSent;
    static inline Event<NetClient&, std::shared_ptr<Player>> OnPlayerJoined;
    static inline Event<NetClient&, std::shared_ptr<Player>> OnPlayerLeft;
    static inline Event<NetClient&, std::shared_ptr<Player>> OnPlayerDataChanged;
    /// Empty when the new master is no member.
    static inline Event<NetClient&, std::shared_ptr<Player>> OnMasterChanged;
    static inline Event<NetClient&> OnRoomDataChanged;
    static inline Event<NetClient&> OnBeginJoinRoom;
    static inline Event<NetClient&> OnJoinedRoom;

    /// Empty while there is no connection.
    std::shared_ptr<SocketConnection> Tcp;
    // Never empty.
    std::shared_ptr<::Room> Room;
    std::shared_ptr<Player> Me;
    DateTime ConnectedAt;
    DateTime ConnectStartedAt;

private:
    void OpenRoom(std::string name, Json data);
    void DropConnection();
    void Join();
    bool MayWriteRoomData() const;
    bool ChangeRoom(const Json& command);

    void OnSocketConnected(SocketConnection& connection);
    void OnSocketFailed(SocketConnection& connection);
    void OnSocketDisconnected(SocketConnection& connection, DisconnectReason reason);
    void OnSocketReceived(SocketConnection& connection, const Message& message);
    void OnSocketSent(SocketConnection& connection, const Message& message);

    /// `OnConnected` has been raised, and `OnDisconnected` not yet.
    bool isOpen = false;
    float pingTimer = PingInterval;
    /// The room's data as it was last shared with the server.
    Json previousRoomData = Json::Object();
};
