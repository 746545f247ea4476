#pragma once

#include "net/servers/GameServer.h"

#include <optional>
#include <string>
#include <vector>

class HttpRequest;

/// A custom race as its game server lists it.
struct RoomListEntry {
    static void Describe(Description<RoomListEntry>& d);

    /// The rooms of all servers in a reply to "/servers"; nothing if it is no such list.
    static std::optional<std::vector<RoomListEntry>> ReadAll(const HttpRequest& reply);
    /// Tells the player why a room can't be joined.
    static void Refuse(std::string_view reasonKey);

    bool IsFull() const { return RealPlayerCount >= MaxPlayers; }
    /// False, with a popup that says why, while nobody can join.
    bool RequireSeat() const;
    void OpenLobby(std::string typedPassword = {}) const;

    std::string Name;
    std::optional<std::string> FriendlyName;
    std::string HostPlayer;
    std::string SelectedLevel;
    bool IsRandomLevel = false;
    bool InProgress = false;
    /// With the bots, and without them.
    int PlayerCount = 0, RealPlayerCount = 0;
    int MaxPlayers = 0;
    /// Empty for an open room.
    std::string Password;

    GameServer server;
};
