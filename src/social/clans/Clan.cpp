#include "social/clans/Clan.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"

namespace {

int NumberFor(const ClanQuestData& quests, std::string_view questId, const OrderedMap<ClanQuestType, int>& numbers) {
    for (const auto& [type, id] : quests.CurrentQuestIDs)
        if (const int* number = numbers.Find(type); number && id == questId)
            return *number;
    return 0;
}

} // namespace

int ClanQuestData::ProgressOf(std::string_view questId) const {
    return NumberFor(*this, questId, QuestProgresses);
}

int ClanQuestData::TargetOf(std::string_view questId) const {
    return NumberFor(*this, questId, QuestTargetProgresses);
}

bool ClanQuestData::IsReached(std::string_view questId) const {
    return TargetOf(questId) > 0 && ProgressOf(questId) >= TargetOf(questId);
}

void ClanQuestData::Describe(Description<ClanQuestData>& d) {
    d.Field("CurrentQuestIDs", &ClanQuestData::CurrentQuestIDs);
    d.Field("QuestProgresses", &ClanQuestData::QuestProgresses);
    d.Field("QuestTargetProgresses", &ClanQuestData::QuestTargetProgresses);
    d.Field("QuestEndTimes", &ClanQuestData::QuestEndTimes);
}

void ClanMemberUser::Describe(Description<ClanMemberUser>& d) {
    d.Field("Id", &ClanMemberUser::Id);
    d.Field("Username", &ClanMemberUser::Username);
    d.Field("SkillRating", &ClanMemberUser::SkillRating);
    d.Field("LastLogin", &ClanMemberUser::LastLogin);
    d.Field("ZestPassActive", &ClanMemberUser::ZestPassActive);
}

User ClanMemberUser::ToUser() const {
    User user;
    user.Id = Id;
    user.Username = Username;
    user.SkillRating = SkillRating;
    user.LastLogin = LastLogin;
    user.ZestPassActive = ZestPassActive;
    return user;
}

void ClanMember::Describe(Description<ClanMember>& d) {
    d.Field("Id", &ClanMember::Id);
    d.Field("UserId", &ClanMember::UserId);
    d.Field("ClanId", &ClanMember::ClanId);
    d.Field("Level", &ClanMember::Level);
    d.Field("Joined", &ClanMember::Joined);
    d.Field("PublicUser", &ClanMember::PublicUser);
}

void Clan::Describe(::Description<Clan>& d) {
    d.Field("Id", &Clan::Id);
    d.Field("Name", &Clan::Name);
    d.Field("ClanType", &Clan::ClanType);
    d.Field("QuestData", &Clan::QuestData);
    d.Field("MinRank", &Clan::MinRank);
    d.Field("Location", &Clan::Location);
    d.Field("Badge", &Clan::Badge);
    d.Field("Emblem", &Clan::Emblem);
    d.Field("Description", &Clan::Description);
    d.Field("Score", &Clan::Score);
    d.Field("AvgRank", &Clan::AvgRank);
    d.Field("Created", &Clan::Created);
    d.Field("Members", &Clan::Members);
}

const ClanMember* Clan::FindMember(int userId) const {
    const auto found = std::ranges::find(Members, userId, &ClanMember::UserId);
    return found == Members.end() ? nullptr : &*found;
}

void ClanUserInvite::Describe(Description<ClanUserInvite>& d) {
    d.Field("Clan", &ClanUserInvite::Clan);
    d.Field("Message", &ClanUserInvite::Message);
}
