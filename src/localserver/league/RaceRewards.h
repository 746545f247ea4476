#pragma once

#include <vector>

class Transaction;
struct Account;

struct RaceOutcome {
    /// From 0.
    int place = 0;
    int racerCount = 0;
    bool hasFinished = false;
    /// Of the other people in the race.
    std::vector<int> rivalTrophies;
};

struct RaceReward {
    /// Won, or lost.
    int trophies = 0;
    bool hasChest = false;
};

/// Everything that a league race changes in a player's record, once for each player and race.
RaceReward RewardLeagueRace(Transaction& transaction, Account& player, const RaceOutcome& outcome);
