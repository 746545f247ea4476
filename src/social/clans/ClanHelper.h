#pragma once

#include "social/clans/Clan.h"

/// Who is who in the player's clan. The game data numbers the roles.
class ClanHelper {
public:
    static bool IsClanLeader(const ClanMember& clanMember);
    static bool IsClanCoLeader(const ClanMember& clanMember);
    static bool IsClanMember(const ClanMember& clanMember);

    static bool IsUserInMyClan(int userId) { return GetClanMember(userId); }
    /// Null without a clan. These hold until the player's record is replaced.
    static const ClanMember* GetMeClanMember();
    static const ClanMember* GetClanMember(int userId);

    /// The role's name; whoever isn't in the clan counts as a plain member.
    static std::string GetClanMemberStatusTranslation(int userId);
    static std::string GetStatusTranslation(int level);
};
