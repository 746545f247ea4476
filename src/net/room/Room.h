#pragma once

#include "engine/base/Event.h"
#include "engine/time/DateTime.h"
#include "net/room/Player.h"

class AIDef;
class CareerLevelDef;
class CharacterDef;
class KartDef;
struct SharedLeagueBot;

/// This device's picture of one room: its members, its master and its shared data. Races without a server use the same
/// model, filled with computer drivers and ghosts.
class Room : public std::enable_shared_from_this<Room> {
public:
    explicit Room(std::string name) : Name(std::move(name)) {}

    /// Without members and data, and not joined.
    void Reset();
    void AddClient(std::shared_ptr<Player> player);

    std::shared_ptr<Player> GetPlayer(std::uint32_t id, bool includeDisconnected = true) const;
    std::shared_ptr<Player> GetUser(int userId, bool includeDisconnected = true) const;
    std::shared_ptr<Player> Master() const { return GetPlayer(MasterClientID, false); }
    int BotCount() const;
    /// Seconds since it was joined.
    double TimeInRoom() const;
    /// Whether every member but the ghosts has this flag set in its client data.
    bool CheckBooleanOnPlayers(std::string_view key) const;
    PlayerItem* GetItem(std::int64_t itemId) const;
    bool HasForcedKart(std::string& kartId) const;
    /// Others write the room data, so a value that is missing or no number gives `otherwise`.
    double DataNumber(std::string_view key, double otherwise) const;
    int DataInt(std::string_view key, int otherwise) const;
    /// Member ids from the pole position back; nothing until it is set.
    std::optional<std::vector<std::uint32_t>> SpawnOrder() const;

    bool HasPlayerFinished(const Player& player) const;
    /// The person at this device.
    bool HasPlayerFinished() const;
    bool HasAllPlayersFinished() const;
    bool HasAnyoneFinished() const;
    /// The published results: a list of {"ClientID", "TotalTime"}.
    Json Results() const;
    bool IsFinished() const;
    /// From 0; whoever has not finished is last.
    int GetPlacement(const Player& player) const;
    /// The results as they stand now.
    Json GetResults() const;
    void SetResultsOffline();
    /// Gives the bots that are still racing the times that they would reach at the player's pace.
    void FakeBotResults();

    void AddBots(int count);
    void AddGhosts(int count);
    void AddCareerBots(const CareerLevelDef& level);
    std::shared_ptr<Player> CreateBot(std::string username, bool randomSharedName, std::string_view kartId);
    std::shared_ptr<Player> CreateCareerBot(const AIDef& definition);
    std::shared_ptr<Player> CreateGhost(std::string username);
    std::uint32_t GetBotId() const;
    static void SetRandomBotKartLevel(Player& bot);

    /// One of the league's bots for the player's trophies; null if it lists none.
    static const SharedLeagueBot* GetMatchmakingBot();
    /// The mean trophies of the people in the latest match.
    static int GetRoomAverageRank();

    // What the server tells. Each throws a `JsonError` for what it can't read or apply.
    void Parse(const Json& room, const std::shared_ptr<Player>& me);
    std::shared_ptr<Player> ParseClient(const Json& client, const std::shared_ptr<Player>& me, bool isRoomInit);
    void ParseClientLeft(const Json& command);
    void SetRoomData(const Json& delta);
    void SetClientData(const std::shared_ptr<Player>& player, const Json& delta);

    /// All but the kart, so that the master's device keeps them going.
    void MoveItemsToMaster(Player& player) const;
    void MoveItemToMaster(PlayerItem& item) const;
    static void MoveItem(PlayerItem& item, Player& newOwner);

    /// Room data or a delta of it, without the room's password.
    static std::string ForLog(Json data);

    Event<> OnRoomDataChanged;
    Event<std::shared_ptr<Player>> OnPlayerLeft;
    Event<std::shared_ptr<Player>> OnPlayerJoined;
    Event<std::shared_ptr<Player>> OnPlayerDataChanged;
    Event<std::shared_ptr<Player>> OnMasterChanged;
    Event<> OnJoinedRoom;

    std::string Name;
    /// In the order of arrival.
    std::vector<std::shared_ptr<Player>> Clients;
    /// Those who left still count in the results.
    std::vector<std::shared_ptr<Player>> DisconnectedClients;
    std::uint32_t MasterClientID = 0;
    Json RoomData = Json::Object();
    bool HasJoinedRoom = false;
    DateTime JoinedRoomTimestamp;
    bool GameFinishCalled = false;

private:
    std::vector<std::shared_ptr<Player>> Everybody() const;
    void DressBot(Player& bot, const KartDef& kart, Ref<CharacterDef> character) const;
    void DressServerBot(Player& bot) const;
    std::shared_ptr<Player> CreateMember(std::string_view guidPrefix, std::string username) const;

    /// The shared bot names that this process has handed out.
    static inline std::vector<int> usedBotIndexes;
};
