#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/documents/Json.h"
#include "net/servers/GameServer.h"
#include "net/transport/Message.h"

#include <vector>

/// Holds a race that a player has set up for friends: its room and chat, where in the menus each member is, and who is
/// ready. It loads the track when the server begins the race.
class CustomRaceHelper : public SingletonBehaviour<CustomRaceHelper> {
public:
    static inline bool IsCustomRace = false;

    static void Describe(Description<CustomRaceHelper>& d);

    void OnAwake() override;
    void OnFrame() override;

    /// Enters the room. `roomData` is what a new room begins with, or the password of one that is there.
    void Init(const GameServer& host, const std::string& roomName, Json roomData = Json::Object());
    void Stop();
    /// Looks the room up and opens its lobby, without asking for a password. `onFailure`: the server didn't answer.
    static void Join(const std::string& roomName, Function<void()> onFailure = {});
    /// Ends the custom race if the backend can't be reached, and the room hasn't let the player in meanwhile.
    void CheckBackendConnection();

    /// Whether a player can go there without leaving the room.
    static bool IsMenuStateAllowed(std::string_view id);

    /// The master speaks for the bots, too.
    static void SetReady(bool ready);
    static bool IsLocalPlayerReady();
    /// Nobody races alone, and who comes back from a race isn't ready for the next. The server begins it.
    static bool IsAllReady();
    /// Prepares the room for the next race.
    static void Reset();
    /// The master draws the track and the mirroring, where the room leaves them to chance.
    static void DrawWhatIsRandom();

private:
    void OnJoinedRoom();
    void OnRoomDataChanged();
    void OnDisconnected(DisconnectReason reason);
    void OnConnectionFailed();
    void OnMenuStateChanged(std::string id);
    void OnSceneChanged(Scene scene);

    std::vector<std::string> AllowedMenusStates;
    GameServer server;
    bool hasSpawnOrder = false;
    /// The server has begun a race to which this player hasn't gone yet.
    bool isRaceDue = false;
};
