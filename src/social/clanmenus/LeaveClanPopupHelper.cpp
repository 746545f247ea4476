#include "social/clanmenus/LeaveClanPopupHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRequests.h"

namespace {

/// The clan as it will be. A leader leaves it to the member of the highest role, and among equals of the most trophies.
Clan WithoutPlayer(Clan clan, int player) {
    const int leaderLevel = Shared::sharedData().Clans.LeaderLevel;
    const ClanMember* leaving = clan.FindMember(player);
    const bool needsLeader = leaving && leaving->Level == leaderLevel;
    std::erase_if(clan.Members, [&](const ClanMember& each) { return each.UserId == player; });
    const auto heir = std::ranges::max_element(
        clan.Members, {}, [](const ClanMember& each) { return std::pair(each.Level, each.PublicUser.SkillRating); });
    if (needsLeader && heir != clan.Members.end())
        heir->Level = leaderLevel;
    return clan;
}

} // namespace

void LeaveClanPopupHelper::Describe(Description<LeaveClanPopupHelper>& d) {
    d.Method("LeaveClan", &LeaveClanPopupHelper::LeaveClan);
}

void LeaveClanPopupHelper::LeaveClan() {
    const std::shared_ptr<User> me = User::Me();
    if (!me->Clan)
        return;
    const Clan clan = WithoutPlayer(*me->Clan, me->Id);
    const auto complete = [clan](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        // First of all, or the home screen would take it for a removal.
        ClanManager::UpdateUserClanPrefs();
        ClanProfileMenuController::ShowOtherClan.reset();
        ClanManager::LeaveScreens();
        ClanInfoMessage::Send(ClanInfoMessage::LeftType);
        ClanChatHelper::Instance()->RemoteClanUpdate(clan);
        OnClanLeft.Raise();
    };
    ClanManager::isLeaving = true;
    Backend::Instance()->KickClanMember({.ClanId = clan.Id, .UserId = me->Id},
                                        Backend::WithPopup(complete, Texts::Of("TEAM_LEAVE_FAILED")));
}
