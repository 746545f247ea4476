/*
 * Plain records for clans, requests for parts, and parties, whose defaults leave the switches off
 * and the amounts at zero. The larger records own the smaller ones by value: PartySettings holds
 * its parties, each with its matchmaking rules and challenges, so a copy is independent of its
 * source. PartRequestSettings also answers questions, by searching the tiers that it holds. Each
 * type lists its fields in a static Describe, which has to be kept in step with the members.
 */
#pragma once

#include "backend/data/Rarity.h"
#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>
#include <vector>

// The rules of clans, of their part requests, and of party events.

struct SharedClanQuest {
    std::string Id;
    int TargetProgress = 0;

    static void Describe(Description<SharedClanQuest>& d);
};

struct SharedClans {
    bool ClansEnabled = false;
    bool CreatingClansEnabled = false;
    bool ChatEnabled = false;
    bool CustomRaceInvitesEnabled = false;
    bool FullSearchEnabled = false;
    bool ScrollSearchEnabled = false;
    int CreatePrice = 0;
    int DefaultLevel = 0;
    int LeaderLevel = 0;
    int MaxMembers = 0;
    int ScoreInterval = 0;
    int SeniorLevel = 0;
    int requiredTrophies = 0;
    int SearchResultCount = 0;
    int SearchesPerSession = 0;
    float SearchCooldown = 0;
    std::string DailyReward;
    std::string WeeklyReward;
    std::vector<SharedClanQuest> DailyQuests;
    std::vector<SharedClanQuest> WeeklyQuests;
    std::vector<float> ScoreScalars;

    static void Describe(Description<SharedClans>& d);
};

/// The limits that hold up to a number of trophies.
struct PartRequestDonateLimit {
    // Exclusive: a MaxRank of 100 serves ranks up to 99.
    int MaxRank = 0;
    // A rarity without an entry has a limit of 0; it is not unlimited.
    OrderedMap<Rarity, int> DonateLimits;
    OrderedMap<Rarity, int> RequestLimits;

    static void Describe(Description<PartRequestDonateLimit>& d);
};

struct PartRequestSettings {
    bool PartRequestsEnabled = false;
    int RequestCooldownMinutes = 0;
    // Searched from the front, so the entries must be sorted by rising MaxRank. A rank at or above
    // the last MaxRank gets limits of 0.
    std::vector<PartRequestDonateLimit> Constraints;

    /// How many copies one member may give to a request, and how many it collects, for a player with so many trophies.
    int GetDonateLimit(Rarity rarity, int rank) const;
    int GetRequestLimit(Rarity rarity, int rank) const;
    static void Describe(Description<PartRequestSettings>& d);
};

struct PartyMatchmakingSettings {
    std::vector<std::string> Tracks;
    int LapCount = 0;
    int PlayerCount = 0;
    // Empty means that no value was given, which a plain int couldn't tell from 0. The same goes
    // for the other optional numbers below.
    std::optional<int> ItemMode;
    std::string PartyKart;
    // Empty, false and true are three different states. A bare `if` on the optional asks only
    // whether it is set, not whether the flag is true.
    std::optional<bool> ForcedMirrorMode;
    bool ExtraItemBoxes = false;
    std::optional<int> MaxLives;
    std::optional<int> LowestWinPlacement;
    bool GainLivesOnWin = false;
    std::optional<int> LivesResetGems;
    std::optional<int> LivesResetCoins;

    static void Describe(Description<PartyMatchmakingSettings>& d);
};

struct PartyChallenge {
    std::string Quest;
    std::string Reward;

    static void Describe(Description<PartyChallenge>& d);
};

struct Party {
    std::string Id;
    std::string LocalizedName;
    std::string LocalizedDescription;
    DateTime StartDate;
    DateTime EndDate;
    PartyMatchmakingSettings MatchmakingSettings;
    int MaxTries = 0;
    std::vector<PartyChallenge> Challenges;

    static void Describe(Description<Party>& d);
};

struct PartySettings {
    bool PartyMainMenuButtonEnabled = false;
    std::vector<Party> Parties;

    static void Describe(Description<PartySettings>& d);
};
