/*
 * Describes the bodies of the clan calls field by field. Each quoted name is written apart from
 * its member, so renaming a member leaves the described name as it was. A new field needs a line
 * here as well, or the description doesn't know it.
 */
#include "social/clans/ClanRequests.h"

#include "engine/describe/Description.h"

// The leading :: is needed because the struct has a member called Description, which hides the
// template of that name here.
void ClanCreateRequest::Describe(::Description<ClanCreateRequest>& d) {
    d.Field("Name", &ClanCreateRequest::Name);
    d.Field("Location", &ClanCreateRequest::Location);
    d.Field("Badge", &ClanCreateRequest::Badge);
    d.Field("Emblem", &ClanCreateRequest::Emblem);
    d.Field("Description", &ClanCreateRequest::Description);
    d.Field("MinRank", &ClanCreateRequest::MinRank);
    d.Field("Type", &ClanCreateRequest::Type);
}

void ClanJoinRequest::Describe(Description<ClanJoinRequest>& d) {
    d.Field("ClanId", &ClanJoinRequest::ClanId);
    d.Field("Password", &ClanJoinRequest::Password);
}

void ClanKickRequest::Describe(Description<ClanKickRequest>& d) {
    d.Field("ClanId", &ClanKickRequest::ClanId);
    d.Field("UserId", &ClanKickRequest::UserId);
}

void ClanChangeLevelRequest::Describe(Description<ClanChangeLevelRequest>& d) {
    d.Field("UserId", &ClanChangeLevelRequest::UserId);
    d.Field("NewLevel", &ClanChangeLevelRequest::NewLevel);
}

void ClanInviteRequest::Describe(Description<ClanInviteRequest>& d) {
    d.Field("UserId", &ClanInviteRequest::UserId);
    d.Field("Password", &ClanInviteRequest::Password);
    d.Field("Message", &ClanInviteRequest::Message);
}

void ClanRejectRequest::Describe(Description<ClanRejectRequest>& d) {
    d.Field("ClanId", &ClanRejectRequest::ClanId);
}

void ClanSearchRequest::Describe(Description<ClanSearchRequest>& d) {
    // A default search asks for 20 from the start, with the upper limits at the largest int, so
    // they exclude nothing.
    d.Field("Start", &ClanSearchRequest::Start);
    d.Field("Count", &ClanSearchRequest::Count);
    d.Field("MinScore", &ClanSearchRequest::MinScore);
    d.Field("MaxScore", &ClanSearchRequest::MaxScore);
    d.Field("MinAvgRank", &ClanSearchRequest::MinAvgRank);
    d.Field("MaxAvgRank", &ClanSearchRequest::MaxAvgRank);
    d.Field("MinMembers", &ClanSearchRequest::MinMembers);
    d.Field("MaxMembers", &ClanSearchRequest::MaxMembers);
    d.Field("Name", &ClanSearchRequest::Name);
    d.Field("Locations", &ClanSearchRequest::Locations);
    d.Field("ClanTypes", &ClanSearchRequest::ClanTypes);
    d.Field("Sort", &ClanSearchRequest::Sort);
    // An int rather than the enum; the default, descending, is 1.
    d.Field("SortDirection", &ClanSearchRequest::SortDirection);
    d.Field("Id", &ClanSearchRequest::Id);
    d.Field("HideUnavailable", &ClanSearchRequest::HideUnavailable);
}
