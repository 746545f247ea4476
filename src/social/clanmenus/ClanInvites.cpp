#include "social/clanmenus/ClanInvites.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRequests.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

void ClanInviteItem::Describe(Description<ClanInviteItem>& d) {
    d.Field("userInfoText", &ClanInviteItem::userInfoText, Mark::Required);
    d.Field("clanNameText", &ClanInviteItem::clanNameText, Mark::Required);
    d.Field("clanMemberCountText", &ClanInviteItem::clanMemberCountText, Mark::Required);
    d.Field("clanScoreText", &ClanInviteItem::clanScoreText, Mark::Required);
    d.Field("clanEmblem", &ClanInviteItem::clanEmblem, Mark::Required);
    d.Method("OnAcceptButton", &ClanInviteItem::OnAcceptButton);
    d.Method("OnDeclineButton", &ClanInviteItem::OnDeclineButton);
    d.Method("OnOpenClanInfo", &ClanInviteItem::OnOpenClanInfo);
}

void ClanInviteItem::Initialize(const ClanUserInvite& invite) {
    currentInvite = invite;
    const Clan& clan = invite.Clan;
    userInfoText->SetText(Texts::Format(Texts::Of("TEAM_INVITATION_RECEIVED"), invite.Message));
    clanNameText->SetText(clan.Name);
    clanMemberCountText->SetText(fmt::format("{}/{}", clan.Members.size(), Shared::sharedData().Clans.MaxMembers));
    clanScoreText->SetText(std::to_string(clan.Score));
    clanEmblem->SetEmblem(clan.Emblem);
}

void ClanInviteItem::OnAcceptButton() {
    const auto complete = [place = MenuPlace()](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        ClanManager::AnnounceJoin();
        if (!place.IsLeft())
            MenuStateController::OpenMenu(Menus::clan);
        OnClanJoined.Raise(ClanManager::OwnName());
    };
    Backend::Instance()->JoinClan({.ClanId = currentInvite.Clan.Id},
                                  Backend::WithPopup(complete, Texts::Of("TEAM_FAILED_TO_ACCEPT_INVITE")));
}

/// The record that comes back has no such invitation any more.
void ClanInviteItem::OnDeclineButton() {
    Backend::Instance()->ClanRejectInvite({currentInvite.Clan.Id}, [self = Ref(this)](const HttpRequest& reply) {
        if (reply.IsError() && !reply.IsResendPending && self && self->object->ActiveInHierarchy())
            PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    });
}

void ClanInviteItem::OnOpenClanInfo() {
    ClanProfileMenuController::ShowClan(currentInvite.Clan.Id);
}

void ClanInvitesPopup::Describe(Description<ClanInvitesPopup>& d) {
    d.Field("invites", &ClanInvitesPopup::invites);
    d.Field("noInvitesText", &ClanInvitesPopup::noInvitesText, Mark::Required);
}

void ClanInvitesPopup::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &ClanInvitesPopup::Refresh);
    Refresh();
}

void ClanInvitesPopup::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &ClanInvitesPopup::Refresh);
    ClanInvitesPopupClosed.Raise();
}

void ClanInvitesPopup::Refresh() {
    const std::shared_ptr<User> me = User::Me();
    noInvitesText->SetActive(me->ClanInvites.empty());
    invites.Clear();
    for (const ClanUserInvite& invite : me->ClanInvites)
        invites.Add<ClanInviteItem>()->Initialize(invite);
}

void ClanInvitesUIIndicatorHelper::Describe(Description<ClanInvitesUIIndicatorHelper>& d) {
    d.Field("displayRoot", &ClanInvitesUIIndicatorHelper::displayRoot, Mark::Required);
}

void ClanInvitesUIIndicatorHelper::OnEnable() {
    ClanInvitesPopup::ClanInvitesPopupClosed.Add(this, &ClanInvitesUIIndicatorHelper::CheckEnabled);
    Backend::OnBackendUpdate.Add(this, &ClanInvitesUIIndicatorHelper::CheckEnabled);
    CheckEnabled();
}

void ClanInvitesUIIndicatorHelper::OnDisable() {
    ClanInvitesPopup::ClanInvitesPopupClosed.Remove(this, &ClanInvitesUIIndicatorHelper::CheckEnabled);
    Backend::OnBackendUpdate.Remove(this, &ClanInvitesUIIndicatorHelper::CheckEnabled);
}

void ClanInvitesUIIndicatorHelper::CheckEnabled() {
    displayRoot->SetActive(!User::Me()->ClanInvites.empty());
}
