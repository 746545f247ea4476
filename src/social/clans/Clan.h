#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/documents/Json.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

enum class ClanType { OPEN, CLOSED, INVITE_ONLY };

struct ClanMember {
    int Id = 0;
    int UserId = 0;
    int ClanId = 0;
    /// The member's role, as the game data's clan rules number them.
    int Level = 0;
    DateTime Joined;
    Json PublicUser;

    static void Describe(Description<ClanMember>& d);
};

/// A clan as the player record carries it.
struct Clan {
    int Id = 0;
    std::string Name;
    ::ClanType ClanType = ::ClanType::OPEN;
    Json QuestData;
    int MinRank = 0;
    std::string Location;
    std::string Badge;
    std::vector<int> Emblem;
    std::string Description;
    int Score = 0;
    int AvgRank = 0;
    DateTime Created;
    std::vector<ClanMember> Members;

    static void Describe(::Description<Clan>& d);
};

struct ClanUserInvite {
    ::Clan Clan;
    std::string Message;

    static void Describe(Description<ClanUserInvite>& d);
};
