// What the profile offers to who is in a clan.

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanRequests.h"
#include "social/profile/ProfileMenuController.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

// The roles that can be given.
constexpr int memberLevel = 1, coLeaderLevel = 5, leaderLevel = 10;

} // namespace

// Hides all five buttons before it decides, so each early return leaves a consistent state. It can
// run again whenever the popup's state changes, as `OnInviteButton` does after it has changed
// `sentClanInvites`.
void ProfileMenuController::HandleClanButtons() const {
    for (const Ref<SceneObject>& button : {kickButton, promoteButton, demoteButton, inviteButton, alreadyInvitedButton})
        button->SetActive(false);
    const ClanMember* viewer = ClanHelper::GetMeClanMember();
    // Without an own membership there is no role to judge by, and both calls below dereference
    // `viewer`.
    if (IsMe() || !viewer)
        return;
    // Whoever is found as a clan member gets the role buttons and never an invitation.
    if (const ClanMember* shown = ClanHelper::GetClanMember(otherUser->Id))
        return ShowRoleButtons(*viewer, *shown);

    // A plain member may invite unless the clan is closed, while the higher roles may do so in any
    // clan.
    const bool mayInvite = !ClanHelper::IsClanMember(*viewer) || User::Me()->Clan->ClanType != ClanType::CLOSED;
    const bool isInvited = sentClanInvites.contains(otherUser->Id);
    // At most one of the two shows. Neither does for a player who takes no invitations and hasn't
    // been invited from this popup.
    inviteButton->SetActive(mayInvite && !isInvited && PlayerDataHelper::InvitesAllowed(otherUser->UserData));
    alreadyInvitedButton->SetActive(mayInvite && isInvited);
}

// Only a leader promotes and demotes. A co-leader can do no more than kick plain members.
void ProfileMenuController::ShowRoleButtons(const ClanMember& viewer, const ClanMember& shown) const {
    const bool isLeader = ClanHelper::IsClanLeader(viewer);
    const bool isPlainMember = ClanHelper::IsClanMember(shown), isCoLeader = ClanHelper::IsClanCoLeader(shown);
    promoteButton->SetActive(isLeader && (isPlainMember || isCoLeader));
    // The text names the next role up: a co-leader would become leader, anybody else co-leader.
    promoteText->SetText(Texts::Of(isCoLeader ? "TEAM_PROMOTE_LEADER" : "TEAM_PROMOTE_COLEADER"));
    demoteButton->SetActive(isLeader && isCoLeader);
    kickButton->SetActive(isLeader || (isPlainMember && ClanHelper::IsClanCoLeader(viewer)));
}

// Looks the member up again at the click and does nothing if there is none.
void ProfileMenuController::OnPromoteButton() {
    const ClanMember* member = ClanHelper::GetClanMember(otherUser->Id);
    if (!member)
        return;
    const auto coLeaders = std::ranges::count_if(User::Me()->Clan->Members, &ClanHelper::IsClanCoLeader);
    // The limit counts only for plain members, since a co-leader who rises to leader adds no
    // co-leader. With the default of 2, a third one gets the tooltip. Otherwise level 1 becomes 5,
    // and level 5 becomes 10.
    if (ClanHelper::IsClanMember(*member) && coLeaders >= maximumCoLeaders)
        ToolTipManager::Instance()->OpenToolTip(Texts::Format(Texts::Of("TEAM_MAXIMUM_CO-LEADERS"), maximumCoLeaders));
    else
        ChangeLevel(member->Level < coLeaderLevel ? coLeaderLevel : leaderLevel, ClanInfoMessage::PromotedType);
}

void ProfileMenuController::OnDemoteButton() {
    // Level 5 falls to 1, and a level above 5 falls to 5.
    if (const ClanMember* member = ClanHelper::GetClanMember(otherUser->Id))
        ChangeLevel(member->Level <= coLeaderLevel ? memberLevel : coLeaderLevel, ClanInfoMessage::DemotedType);
}

void ProfileMenuController::ChangeLevel(int newLevel, const char* infoType) {
    // Holds the user and not the popup, so the clan still hears of the change if the popup shows
    // somebody else by the time the reply comes.
    const auto onReply = [changed = otherUser, infoType](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        ClanChatHelper& chat = *ClanChatHelper::Instance();
        chat.SendInfoMessage(
            ClanInfoMessage::GetJson(changed->Username, changed->Id, User::Me()->Username, infoType, changed->Id));
        chat.RemoteClanUpdate();
    };
    Backend::Instance()->ChangeClanMemberLevel({otherUser->Id, newLevel},
                                               Backend::WithPopup(onReply, Texts::Of("ERRORPOPUP_CONNECTION_FAILED")));
}

void ProfileMenuController::OnKickButton() {
    // Needs nothing of the popup either: the event is static and the user is kept by the capture.
    const auto onReply = [kicked = otherUser](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        ClanInfoMessage::Send(ClanInfoMessage::KickedType, kicked->Username);
        ClanChatHelper::Instance()->RemoteClanUpdate();
        OnKickedFromClan.Raise();
    };
    Backend::Instance()->KickClanMember({User::Me()->Clan->Id, otherUser->Id},
                                        Backend::WithPopup(onReply, Texts::Of("ERRORPOPUP_CONNECTION_FAILED")));
}

// Counts the invitation as sent before the backend has answered, so that the button changes at
// once and can't be pressed twice. A refusal takes that back.
void ProfileMenuController::OnInviteButton() {
    const auto onReply = [self = Ref(this), invited = otherUser](const HttpRequest& reply) {
        // This reply isn't the last one. Going on would undo the invitation while it is still
        // being sent.
        if (reply.IsResendPending)
            return;
        // Comes before the check of `self`, because the clan is told even when the popup is gone.
        if (reply.IsSuccess())
            ClanInfoMessage::Send(ClanInfoMessage::InvitedType, invited->Username);
        // The popup may have been destroyed or may show another player, whose buttons this reply
        // doesn't concern.
        if (!self || self->otherUser != invited)
            return;
        if (!reply.IsSuccess()) {
            self->sentClanInvites.erase(invited->Id);
            ToolTipManager::Instance()->OpenToolTip(Texts::Of("TEAM_INVITE_REFUSED"));
        }
        self->HandleClanButtons();
    };
    // Must come before `HandleClanButtons`, which reads the set to choose between the two invite
    // buttons.
    sentClanInvites.insert(otherUser->Id);
    HandleClanButtons();
    Backend::Instance()->ClanInvite({.UserId = otherUser->Id, .Message = User::Me()->Username}, onReply);
}
