#include "engine/describe/Description.h"
#include "localserver/clans/ClanInvites.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/clans/ClanRewards.h"
#include "localserver/clans/ClanSearch.h"
#include "localserver/clans/ClanSettings.h"
#include "localserver/clans/Membership.h"
#include "localserver/clans/PartRequests.h"
#include "localserver/routes/Routes.h"
#include "social/clans/ClanRequests.h"

namespace {

void CreateClan(Call& call) {
    ClanSettings::Found(call, call.Me(), call.Body());
}

void ChangeClanSettings(Call& call) {
    ClanSettings::Change(call, call.Me().Id, call.Body());
}

void JoinClan(Call& call) {
    const Json wanted = call.Body();
    Membership::Join(call, call.Me().Id, wanted["ClanId"].As<int>(), wanted.Get<std::string>("Password"));
}

void KickClanMember(Call& call) {
    const Json wanted = call.Body();
    Membership::Kick(call, call.Me().Id, wanted["ClanId"].As<int>(), wanted["UserId"].As<int>());
}

void ChangeClanMemberLevel(Call& call) {
    const Json wanted = call.Body();
    Membership::ChangeLevel(call, call.Me().Id, wanted["UserId"].As<int>(), wanted["NewLevel"].As<int>());
}

Json SearchClans(Call& call) {
    return ClanSearch::Find(call, call.Me(), Read<ClanSearchRequest>(call.Body()));
}

Json ClanProfile(Call& call, int clan) {
    return ClanRecords::Of(call, clan);
}

Json InviteIntoClan(Call& call) {
    const Json wanted = call.Body();
    ClanInvites::Send(call, call.Me(), wanted.Get<int>("UserId"), wanted.Get<std::string>("Password"));
    return Json::Object();
}

void RejectClan(Call& call) {
    ClanInvites::Reject(call, call.Me().Id, call.Body()["ClanId"].As<int>());
}

void ClaimQuestReward(Call& call, const std::string& type) {
    Require(type == ClanRewards::daily || type == ClanRewards::weekly, "There is no such quest");
    ClanRewards::Claim(call, call.Me(), type);
}

void ClaimTeamSeasonChest(Call& call) {
    ClanRewards::Claim(call, call.Me(), ClanRewards::season);
}

Json AskForPart(Call& call, const std::string& part) {
    return PartRequests::Open(call, call.Me(), part);
}

/// Every part fits every kart, so the selected one doesn't matter.
Json DonatePart(Call& call, const std::string& /*kart*/, int asker, int copies) {
    const Json request = PartRequests::Donate(call, call.Me(), asker, copies);
    return call.UserReply({{"PartRequest", request}});
}

} // namespace

void AddClanRoutes(RouteTable& routes) {
    routes.Post("/clan/create", CreateClan);
    routes.Post("/clan/settings", ChangeClanSettings);
    routes.Post("/clan/join", JoinClan);
    routes.Post("/clan/kick", KickClanMember);
    routes.Post("/clan/changelevel", ChangeClanMemberLevel);
    routes.Post("/clan/search", SearchClans);
    routes.Get("/clan/profile/{clan}", ClanProfile);
    routes.Post("/clan/invite", InviteIntoClan);
    routes.Post("/clan/reject", RejectClan);
    routes.Get("/clan/quest/claim/{type}", ClaimQuestReward);
    routes.Get("/economy/chest/teamSeason", ClaimTeamSeasonChest);
    routes.Get("/user/partrequest/{part}", AskForPart);
    routes.Get("/economy/donate/{kart}/{player}/{copies}", DonatePart);
}
