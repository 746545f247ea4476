#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"
#include "social/clans/ClanQuestData.h"

#include <optional>
#include <string>
#include <vector>

class User;

enum class ClanType { OPEN, CLOSED, INVITE_ONLY };

/// As much of a member as the others' lists show. A whole record for each would outgrow the clan's messages.
struct ClanMemberUser {
    int Id = 0;
    std::string Username;
    int SkillRating = 0;
    DateTime LastLogin;
    bool ZestPassActive = false;

    User ToUser() const;
    static void Describe(Description<ClanMemberUser>& d);
};

struct ClanMember {
    int Id = 0;
    int UserId = 0;
    int ClanId = 0;
    /// The member's role, as the game data's clan rules number them.
    int Level = 0;
    DateTime Joined;
    ClanMemberUser PublicUser;

    static void Describe(Description<ClanMember>& d);
};

/// A group of players, as the backend records it. The player's own is `User::Me()->Clan`.
struct Clan {
    int Id = 0;
    std::string Name;
    ::ClanType ClanType = ::ClanType::OPEN;
    std::optional<ClanQuestData> QuestData;
    /// The trophies that a player needs to join.
    int MinRank = 0;
    std::string Location;
    std::string Badge;
    /// The indexes of background colour, pattern and icon.
    std::vector<int> Emblem;
    std::string Description;
    int Score = 0;
    int AvgRank = 0;
    DateTime Created;
    std::vector<ClanMember> Members;

    /// Null for somebody else.
    const ClanMember* FindMember(int userId) const;
    static void Describe(::Description<Clan>& d);
};

struct ClanUserInvite {
    ::Clan Clan;
    /// Who invites.
    std::string Message;

    static void Describe(Description<ClanUserInvite>& d);
};
