#pragma once

#include "localserver/store/Refusal.h"
#include "localserver/store/ServerWorld.h"

#include <map>

/// One change to the world, made as a whole or not at all. Rules that both requests and races need take one of these.
/// Accounts are simply changed in place: each one that was asked for is saved at the end.
class Transaction {
public:
    /// There is one at a time.
    explicit Transaction(ServerWorld& world);
    Transaction(const Transaction&) = delete;

    /// Runs the work, saves the accounts and commits; when the work throws, nothing has changed.
    void Commit(const std::function<void()>& work);

    /// Writes the accounts as they are now, so that queries find them so.
    void SaveAccounts();

    /// With its timers brought to `now`. Refuses an unknown id.
    Account& Player(int id);
    /// Null for an unknown id.
    Account* FindPlayer(int id);
    /// What others see of a player now. It is not saved, so that being looked at doesn't count as a visit.
    Json PublicRecord(int id) const;

    ServerWorld& world;
    const DateTime now;
    const SharedData& data;
    Random& random;
    /// For the tables of a field's own, which `migrations` makes.
    Database& database;

private:
    std::map<int, Account> accounts;
};
