/*
 * Tells roles by comparing a member's level with the numbers in the shared game data, and finds
 * members only in the player's own clan.
 */
#include "social/clans/ClanHelper.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"

namespace {

const SharedClans& Rules() {
    return Shared::sharedData().Clans;
}

} // namespace

bool ClanHelper::IsClanLeader(const ClanMember& clanMember) {
    return clanMember.Level == Rules().LeaderLevel;
}

bool ClanHelper::IsClanCoLeader(const ClanMember& clanMember) {
    return clanMember.Level == Rules().SeniorLevel;
}

// Plain members only: with a SeniorLevel of 5, level 4 passes and a co-leader's 5 doesn't.
bool ClanHelper::IsClanMember(const ClanMember& clanMember) {
    return clanMember.Level < Rules().SeniorLevel;
}

const ClanMember* ClanHelper::GetMeClanMember() {
    return GetClanMember(User::Me()->Id);
}

const ClanMember* ClanHelper::GetClanMember(int userId) {
    const std::shared_ptr<User> me = User::Me();
    return me->Clan ? me->Clan->FindMember(userId) : nullptr;
}

std::string ClanHelper::GetClanMemberStatusTranslation(int userId) {
    const ClanMember* member = GetClanMember(userId);
    return GetStatusTranslation(member ? member->Level : Rules().DefaultLevel);
}

std::string ClanHelper::GetStatusTranslation(int level) {
    if (level == Rules().LeaderLevel)
        return Texts::Of("TEAM_LEADER");
    // Any level that is neither the leader's nor the senior one reads as a plain member.
    return Texts::Of(level == Rules().SeniorLevel ? "TEAM_COLEADER" : "TEAM_MEMBER");
}
