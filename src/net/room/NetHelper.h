#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/Time.h"
#include "net/room/ConnectionQueries.h"
#include "net/room/KickNotice.h"
#include "net/room/NetClient.h"
#include "net/room/RPCHelper.h"

/// The base of every manager that owns a connection to a room. Of the events of all clients it picks those of its own,
/// and tells of each first by an event of `T` and then by a hook. A class that overrides a callback calls this one's.
template<class T>
class NetHelper : public SingletonBehaviour<T> {
public:
    void OnAwake() override {
        Forward(NetClient::OnBeginConnect, OnBeginConnect, &NetHelper::ThisBeginConnect);
        Forward(NetClient::OnConnected, OnConnected, &NetHelper::ThisConnected);
        Forward(NetClient::OnConnectionFailed, OnConnectionFailed, &NetHelper::ThisConnectionFailed);
        Forward(NetClient::OnDisconnected, OnDisconnected, &NetHelper::ThisDisconnected);
        Forward(NetClient::OnDataReceived, OnDataReceived, &NetHelper::Receive);
        Forward(NetClient::OnDataSent, OnDataSent, &NetHelper::ThisDataSent);
        Forward(NetClient::OnPlayerJoined, OnPlayerJoined, &NetHelper::ThisPlayerJoined);
        Forward(NetClient::OnPlayerLeft, OnPlayerLeft, &NetHelper::ThisPlayerLeft);
        Forward(NetClient::OnPlayerDataChanged, OnPlayerDataChanged, &NetHelper::ThisPlayerDataChanged);
        Forward(NetClient::OnMasterChanged, OnMasterChanged, &NetHelper::ThisMasterChanged);
        Forward(NetClient::OnRoomDataChanged, OnRoomDataChanged, &NetHelper::ThisRoomDataChanged);
        Forward(NetClient::OnBeginJoinRoom, OnBeginJoinRoom, &NetHelper::ThisJoinRoom);
        Forward(NetClient::OnJoinedRoom, OnJoinedRoom, &NetHelper::ThisJoinedRoom);
    }
    void OnFrame() override { netClient.Update(); }
    /// At the program's end nobody is left to be told.
    void OnQuit() override { hasQuit = true; }

    virtual void Connect(ConnectData data) {
        connectInfo = std::move(data);
        netClient.Connect(connectInfo);
    }
    void Reconnect() { Connect(connectInfo); }
    virtual void Disconnect(DisconnectReason reason) { netClient.Disconnect(reason); }
    bool IsConnected() const { return Extensions::IsConnected(&netClient); }
    /// Without a connection the message is dropped.
    void Send(const Message& message) {
        if (IsConnected())
            netClient.Send(message);
    }

    /// The server's clock in seconds; the game's while there is no server to ask.
    double ServerTimeTcp() const { return netClient.ServerTime(); }
    /// The same at the latest fixed step.
    double ServerTimeTcpFixedTime() const { return netClient.ServerFixedTime(); }

    static inline Event<> OnBeginConnect;
    static inline Event<> OnConnected;
    static inline Event<> OnConnectionFailed;
    static inline Event<DisconnectReason> OnDisconnected;
    /// Remote calls, too.
    static inline Event<const Message&> OnDataReceived;
    static inline Event<const Message&> OnDataSent;
    static inline Event<std::shared_ptr<Player>> OnPlayerJoined;
    static inline Event<std::shared_ptr<Player>> OnPlayerLeft;
    static inline Event<std::shared_ptr<Player>> OnPlayerDataChanged;
    /// Empty when the new master is no member.
    static inline Event<std::shared_ptr<Player>> OnMasterChanged;
    static inline Event<> OnRoomDataChanged;
    static inline Event<> OnBeginJoinRoom;
    static inline Event<> OnJoinedRoom;

    NetClient netClient;
    RPCHelper rpcHelper;

protected:
    virtual void ThisBeginConnect() {}
    virtual void ThisConnected() {}
    virtual void ThisConnectionFailed() {}
    virtual void ThisDisconnected(DisconnectReason) {}
    /// Without the remote calls for this scene.
    virtual void ThisDataReceived(const Message&) {}
    virtual void ThisDataSent(const Message&) {}
    virtual void ThisPlayerJoined(std::shared_ptr<Player>) {}
    virtual void ThisPlayerLeft(std::shared_ptr<Player>) {}
    virtual void ThisPlayerDataChanged(std::shared_ptr<Player>) {}
    virtual void ThisMasterChanged(std::shared_ptr<Player>) {}
    virtual void ThisRoomDataChanged() {}
    /// The join has been sent.
    virtual void ThisJoinRoom() {}
    virtual void ThisJoinedRoom() {}

private:
    template<class... A>
    void Forward(Event<NetClient&, A...>& ofAllClients, Event<A...>& own, void (NetHelper::*hook)(A...)) {
        ofAllClients.Add(this, [this, &own, hook](NetClient& client, A... arguments) {
            if (&client != &netClient || hasQuit)
                return;
            own.Raise(arguments...);
            (this->*hook)(arguments...);
        });
    }

    void Receive(const Message& message) {
        if (rpcHelper.Parse(message))
            return;
        if (const std::optional<DisconnectReason> reason = KickNotice::Read(message)) {
            Log::Error("KICKED");
            Disconnect(*reason);
            KickNotice::Show(*reason);
        }
        ThisDataReceived(message);
    }

    ConnectData connectInfo;
    bool hasQuit = false;
};
