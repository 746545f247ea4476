#pragma once

#include "backend/data/DailyDeals.h"
#include "backend/data/SharedCars.h"

/// What stands between a player and a one-time chest off the trophy road.
struct OnetimeClaim {
    std::string Chest;
    std::string Source;
    /// In the career: levels of this cup that must be passed, and medals that must be won in it.
    int Cup = 0;
    std::vector<int> Levels;
    int Medals = 0;
    /// In a time trial: the time to beat on this track.
    std::string Track;
    float Seconds = 0;

    static void Describe(Description<OnetimeClaim>& d);
};

/// The deals of a day.
struct DealRules {
    /// Of each kind.
    int Count = 0;
    int SundayCount = 0;
    /// How many of a part are sold together. Rarities that are missing aren't sold.
    OrderedMap<Rarity, int> Copies;

    static void Describe(Description<DealRules>& d);
};

/// The part of the balance that only the server needs: what clients know from their own content, and it can't load.
struct ServerBalance {
    /// What a drop that names no item chooses from.
    std::vector<SharedCarPart> DriverItems;
    std::vector<std::string> Emotes;
    /// Coins in place of each piece that a player has already, by the drop's type.
    OrderedMap<std::string, int> CoinsForSpare;
    /// How many levels each cup of the career has.
    std::vector<int> CupSizes;
    std::vector<OnetimeClaim> Claims;
    /// Of the login calendar, one a day.
    std::vector<std::string> LoginChests;
    DealRules Deals;
    /// Those of a purchaser segment take turns.
    std::vector<LiveOpsOffer> LiveOffers;
    /// What each member who joins in after the first adds to the goal of a team's quest.
    int TeamQuestGrowth = 0;

    static void Describe(Description<ServerBalance>& d);
};
