#pragma once

#include "social/clans/Clan.h"

#include <limits>

// The bodies of the backend's clan calls. An unset text travels as null.

struct ClanCreateRequest {
    static constexpr int minClanNamelength = 3, maxClanNamelength = 24;

    std::optional<std::string> Name;
    std::optional<std::string> Location;
    std::optional<std::string> Badge;
    std::vector<int> Emblem;
    std::optional<std::string> Description;
    int MinRank = 0;
    ClanType Type = ClanType::OPEN;

    static void Describe(::Description<ClanCreateRequest>& d);
};

struct ClanJoinRequest {
    int ClanId = 0;
    /// The code of an invitation link.
    std::optional<std::string> Password;

    static void Describe(Description<ClanJoinRequest>& d);
};

/// Why a player can't join, in the backend's words.
struct ClanJoinRefusal {
    /// Both numbers follow: ". Min: 1500, Rank: 900".
    static constexpr const char* lowRank = "Minimum rank requirement not met";
    static constexpr const char* full = "The team is full";
    static constexpr const char* notInvited = "The team takes only whom it has invited";
};

/// A player leaves a clan by kicking themselves.
struct ClanKickRequest {
    int ClanId = 0;
    int UserId = 0;

    static void Describe(Description<ClanKickRequest>& d);
};

struct ClanChangeLevelRequest {
    int UserId = 0;
    int NewLevel = 0;

    static void Describe(Description<ClanChangeLevelRequest>& d);
};

/// Invites one player, or makes `Password` the code of a link for anybody.
struct ClanInviteRequest {
    int UserId = 0;
    std::optional<std::string> Password;
    std::optional<std::string> Message;

    static void Describe(Description<ClanInviteRequest>& d);
};

struct ClanRejectRequest {
    int ClanId = 0;

    static void Describe(Description<ClanRejectRequest>& d);
};

enum class ClanSearchSortType { SCORE, AVG_RANK, NAME, ID };

struct ClanSearchRequest {
    static constexpr int noLimit = std::numeric_limits<int>::max();
    enum Direction { ascending, descending };

    int Start = 0;
    int Count = 20;
    int MinScore = 0;
    int MaxScore = noLimit;
    int MinAvgRank = 0;
    int MaxAvgRank = noLimit;
    int MinMembers = 1;
    int MaxMembers = noLimit;
    std::optional<std::string> Name;
    std::optional<std::vector<std::string>> Locations;
    std::optional<std::vector<ClanType>> ClanTypes;
    ClanSearchSortType Sort = ClanSearchSortType::SCORE;
    int SortDirection = descending;
    /// -1 for any.
    int Id = -1;
    bool HideUnavailable = true;

    static void Describe(Description<ClanSearchRequest>& d);
};
