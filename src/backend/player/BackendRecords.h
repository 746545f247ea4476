#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>

// The small entries of the player record. The backend tells times as seconds from its reply; they become dates when
// they are first asked for.

/// A currency or a kind of token, some of which refill over time.
struct BackendBalance {
    int Amount = 0;
    std::string Name;
    int HoursPerUnit = 0;
    /// Takes the place of the hours on local and test backends when it is above 0.
    int DebugSecondsPerUnit = 0;
    int AmountPerUnit = 0;
    int MaxAmount = 0;
    int SecondsSince = 0;

    /// When the next unit comes.
    DateTime GetNextTime() const;
    static void Describe(Description<BackendBalance>& d);

private:
    mutable std::optional<DateTime> nextTime;
};

enum class ChestState { CLOSED, OPENING, QUEUED };

struct BackendChest {
    int Id = 0;
    bool CanOpen = false;
    int SecondsLeft = 0;
    std::string Name;
    std::string Source;
    /// Its slot.
    int Placement = 0;
    ChestState State = ChestState::CLOSED;

    /// What the backend charges for opening a chest with this done time now. Clocks that differ by a fraction of a
    /// second can make it charge less, never more.
    static int EarlyOpeningPrice(DateTime doneTime);

    DateTime GetDoneTime() const;
    static void Describe(Description<BackendChest>& d);

private:
    mutable std::optional<DateTime> doneTime;
};

/// One of the player's own times: `Leaderboard` is the track, `Filter` the kart.
struct BackendHighscore {
    int Id = 0;
    std::string Leaderboard;
    float Score = 0;
    std::string Filter;
    int GlobalPosition = 0;
    int FriendsPosition = 0;

    static void Describe(Description<BackendHighscore>& d);
};

enum class RewardType { BLUEPRINT, CURRENCY, SKIN, CAR_SKIN, CHEST, PART, EMOTE, CAR, LOGIN };

struct BackendReward {
    RewardType Type = RewardType::BLUEPRINT;
    std::string TypeInfo;
    std::string Source;
    int Amount = 0;

    static void Describe(Description<BackendReward>& d);
};

/// The medals of one career level.
struct CareerReward {
    int CupId = 0;
    int TrackId = 0;
    int RewardBits = 0;

    static void Describe(Description<CareerReward>& d);
};

struct PartyProgress {
    std::string PartyId;
    int CurrentChallenge = 0;
    int LivesLeft = 0;

    static void Describe(Description<PartyProgress>& d);
};
