#pragma once

#include "net/room/NetHelper.h"
#include "net/room/Room.h"

class LapCheck;
struct MatchmakingResult;

/// Owns the race's room, and notices when its results are complete. Race code asks it for the room and for the player
/// and never cares whether a server stands behind them.
class GameHelper : public NetHelper<GameHelper> {
public:
    GameHelper();

    void OnAwake() override;
    void OnFrame() override;

    bool IsMultiplayerRoom() const;
    /// Never empty.
    std::shared_ptr<Room> GetRoom();
    /// The person at this device; never empty.
    std::shared_ptr<Player> GetPlayer();
    const std::vector<std::shared_ptr<Player>>& GetCurrentRoomPlayers() { return GetRoom()->Clients; }
    /// Fills the offline room for the current game type.
    void InitOfflineRoom();

    /// The karts of the room's members. It stays the same list while their number does, and may be reordered.
    std::vector<Ref<LapCheck>>& Karts();
    void ClearKartCache() { hasKarts = false; }

    bool IsSpawnOrderSet();
    void SetSpawnOrder(std::vector<std::uint32_t> ids, bool random);
    void UpdateClientData(std::string_view key, Json data);
    /// Only the master may.
    void UpdateRoomData(std::string_view key, Json data);
    /// Send what has changed; without a connection there is nobody to tell.
    void UpdateClientData();
    void UpdateRoomData();
    /// Tells of each bot whose client data has changed. Only the master does.
    void UpdateBotData();
    /// Sends the changes of the player or of a bot, whichever `member` is.
    void SendDataOf(const Player& member);

    /// Only the master may.
    void KickPlayer(std::uint32_t id);

    /// There is a connection, and the server's clock is known.
    bool IsRoomReady() const;
    bool IsPartyRace();
    void FinishGame();
    /// In the player's language.
    static std::string DcReasonToString(DisconnectReason reason);

    /// The setting that is 1 while the menu has yet to tell of a race that was cut off.
    static constexpr std::string_view showDisconnectPopupKey = "ShowDisconnectPopup";

    /// Once a race, when the results have been set.
    static inline Event<> OnGameFinished;
    /// What the last race has left behind is to be forgotten.
    static inline Event<> OnReset;

    bool FinishedLastRace = false;
    bool FinishedLastMatchmakingRace = false;
    /// The custom race's settings go back to their defaults when it is next opened.
    bool useDefaultSettings = false;

private:
    void ThisRoomDataChanged() override;
    void ThisDataReceived(const Message& message) override;
    void ThisDisconnected(DisconnectReason reason) override;
    void LeaveRace(DisconnectReason reason) const;
    void LeaveLeagueRace();
    void OnMatchFound(const MatchmakingResult& match);
    void OnAllPlayersJoined(const MatchmakingResult& match);

    void Reset();
    void UpdateOffline();
    void AddOfflineMembers();
    void SetOfflineSpawnOrder();
    bool MayWriteRoomData();
    void SetRaceFinished(bool finished);

    void OnSceneLoaded(Scene scene);
    void OnLevelLoaded();
    void OnRestartButton();
    void OnPlayerFinished(Ref<LapCheck> lapCheck);

    std::shared_ptr<Player> offlinePlayer;
    std::shared_ptr<Room> offlineRoom;
    bool initingOfflineRoom = false;
    /// The connection was lost while the track was loading, when the race could not be left yet.
    std::optional<DisconnectReason> lossWhileLoading;
    std::vector<Ref<LapCheck>> karts;
    bool hasKarts = false;
};
