#include "social/clans/Clan.h"

#include "engine/describe/Description.h"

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

void ClanUserInvite::Describe(Description<ClanUserInvite>& d) {
    d.Field("Clan", &ClanUserInvite::Clan);
    d.Field("Message", &ClanUserInvite::Message);
}
