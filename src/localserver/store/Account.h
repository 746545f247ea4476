#pragma once

#include "backend/player/User.h"

/// What the server keeps about a player and tells nobody. A field added here and to `Describe` needs no migration.
struct HiddenRecord {
    bool isBanned = false;
    /// As the client last reported them.
    std::string economySegment;
    int purchaserSegment = 0;

    static void Describe(Description<HiddenRecord>& d);
};

/// A player as the server has them: the record that the client gets, and the rest. Those functions of `User` that
/// read `Shared` or the managers belong to the game's thread; the server's rules read `Transaction::data`.
struct Account : User {
    HiddenRecord hidden;
    /// The transaction then removes the account in place of saving it.
    bool isDeleted = false;

    /// The whole record, for its owner only.
    Json Record() const;
    /// The amount of a currency or token, to change it. Refuses one that the record lacks.
    int& Balance(std::string_view name);
};
