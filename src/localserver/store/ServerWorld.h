#pragma once

#include "backend/data/SharedData.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "localserver/store/Database.h"
#include "localserver/store/GameCalendar.h"
#include "localserver/store/HourlyLimit.h"
#include "localserver/store/PlayerStore.h"
#include "localserver/store/ScoreStore.h"
#include "localserver/store/ServerBalance.h"
#include "localserver/store/ServerClock.h"

#include <functional>

class Transaction;

/// All that the server's rules rest on, apart from any socket: clock, game data, chance and the database.
class ServerWorld {
public:
    /// Takes the game's built-in documents. Throws when they or the database can't be had.
    ServerWorld(const std::filesystem::path& dataFolder, uint64_t seed);

    /// All of `work` takes effect, or nothing of it when it throws.
    void Transact(const std::function<void(Transaction&)>& work);

    /// A transaction that begins on a new day brings the lists of the calendar to it, so keep no reference into those.
    const SharedData& Data() const { return data; }
    /// The same, as clients get it.
    const Json& DataDocument() const { return dataDocument; }
    /// Changes hold on the days that follow, too.
    void SetData(Json document);
    /// The running season, on the day of the data.
    const ServerSeason& CurrentSeason() const { return season; }
    SharedZestPassSeason PassOf(int season) const;
    /// What a party promises, over or not.
    const Party* PartyKind(std::string_view partyId) const { return calendar.PartyKind(partyId); }
    /// Brings the data to this moment's day.
    void BeginDay(DateTime now);

    ServerClock clock;
    Random random;
    /// What players are asked to do. Drawn apart, so that a login changes no chest and no race.
    Random questDice;
    Database database;
    /// Drawn with the database. Clients keep their accounts apart by it.
    const std::string id = database.Run("SELECT id FROM server").at(0);
    PlayerStore players{database};
    ScoreStore scores{database};
    /// What a new player starts with.
    Account newPlayer;
    ServerBalance balance;
    HourlyLimit newAccounts{100}, newGhosts{100};
    /// Of the game that this server belongs to.
    std::string version = Device::AppVersion();
    bool isForDevelopers = false;

private:
    GameCalendar calendar;
    std::optional<DateTime> day;
    ServerSeason season;
    Json dataDocument;
    SharedData data;
};
