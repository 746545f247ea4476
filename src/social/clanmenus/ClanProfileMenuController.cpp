#include "social/clanmenus/ClanProfileMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "core/Menus.h"
#include "core/RichTextExtensions.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "net/game/SyncedTimeHelper.h"
#include "progression/leagues/LeagueManager.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRequests.h"
#include "social/profile/NameColorer.h"
#include "social/profile/ProfileMenuController.h"
#include "social/textfilter/CheckBadWords.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

std::string_view Behind(std::string_view text, std::string_view mark) {
    const size_t place = text.rfind(mark);
    return place == text.npos ? text : text.substr(place + mark.size());
}

/// Of "Min: 1500, Rank: 900".
std::string ValueOf(std::string_view values, std::string_view key) {
    for (const std::string_view each : Split(values, ','))
        if (const std::string_view piece = Trim(each); piece.starts_with(key) && piece.contains(": "))
            return std::string(Behind(piece, ": "));
    return "";
}

void Hint(std::string_view key) {
    ToolTipManager::Instance()->OpenToolTip(Texts::Of(key));
}

/// In the player's language, if the backend gives one of the usual reasons.
std::string WordsFor(std::string_view refusal) {
    if (refusal.empty())
        return Texts::Of("ERRORPOPUP_CONNECTION_FAILED");
    if (refusal == ClanJoinRefusal::full)
        return Texts::Of("TEAM_JOIN_FAILED_FULL");
    if (refusal == ClanJoinRefusal::notInvited)
        return Texts::Of("TEAM_JOIN_FAILED_NOT_INVITED");
    return std::string(refusal);
}

} // namespace

void ClanMemberItemHelper::Describe(Description<ClanMemberItemHelper>& d) {
    using Self = ClanMemberItemHelper;
    d.Field("nameText", &Self::nameText, Mark::Required);
    d.Field("trophiesText", &Self::trophiesText, Mark::Required);
    d.Field("memberTypeText", &Self::memberTypeText, Mark::Required);
    d.Field("lastOnlineText", &Self::lastOnlineText, Mark::Required);
    d.Field("rankText", &Self::rankText, Mark::Required);
    d.Field("memberOrder", &Self::memberOrder, Mark::Required);
    d.Field("rankIcon", &Self::rankIcon, Mark::Required);
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("nameColorer", &Self::nameColorer, Mark::Required);
    d.Field("playerTint", &Self::playerTint);
    d.Field("otherTint", &Self::otherTint);
    d.Method("ShowProfile", &Self::ShowProfile);
}

void ClanMemberItemHelper::SetData(const ClanMember& member, int index) {
    const User user = member.PublicUser.ToUser();
    const bool isMe = member.UserId == User::Me()->Id;
    userId = member.UserId;
    nameText->SetText(user.Username);
    nameColorer->RefreshColor(user);
    trophiesText->SetText(std::to_string(user.SkillRating));
    memberTypeText->SetText(ClanHelper::GetStatusTranslation(member.Level));
    memberOrder->SetText(std::to_string(index + 1));
    LeagueManager& leagues = *LeagueManager::Instance();
    rankIcon->SetSprite(leagues.GetLeagueIcon(user.SkillRating));
    rankText->SetText(leagues.GetLeagueIconRank(user.SkillRating));
    lastOnlineText->SetText(isMe ? Texts::Of("TITLE_ONLINE") : GetHumanTimespan(user.LastLogin));
    backgroundImage->SetColor(isMe ? playerTint : otherTint);
}

void ClanMemberItemHelper::ShowProfile() {
    ProfileMenuController::FetchAndShow(userId);
}

std::string ClanMemberItemHelper::GetHumanTimespan(DateTime timestamp) {
    const TimeSpan past = SyncedTimeHelper::GetSyncedUtcTime() - timestamp;
    if (past.TotalMinutes() < 1)
        return Texts::Of("TEAM_ONLINE");
    if (past.TotalDays() >= 1)
        return Texts::Format(Texts::Of("UI_DAYS_AGO"), int(past.TotalDays()));
    if (past.TotalHours() >= 1)
        return Texts::Format(Texts::Of("UI_HOURS_AGO"), int(past.TotalHours()));
    return Texts::Format(Texts::Of("UI_MINUTES_AGO"), int(past.TotalMinutes()));
}

void ClanProfileMenuController::Describe(Description<ClanProfileMenuController>& d) {
    using Self = ClanProfileMenuController;
    d.Field("clanEmblem", &Self::clanEmblem, Mark::Required);
    d.Field("clanName", &Self::clanName, Mark::Required);
    d.Field("clanDescription", &Self::clanDescription, Mark::Required);
    d.Field("memberCountText", &Self::memberCountText, Mark::Required);
    d.Field("clanScoreText", &Self::clanScoreText, Mark::Required);
    d.Field("locationText", &Self::locationText, Mark::Required);
    d.Field("IDText", &Self::IDText, Mark::Required);
    d.Field("typeText", &Self::typeText, Mark::Required);
    d.Field("requiredTrophiesText", &Self::requiredTrophiesText, Mark::Required);
    d.Field("members", &Self::members);
    d.Field("joinButton", &Self::joinButton, Mark::Required);
    d.Field("leaveButton", &Self::leaveButton, Mark::Required);
    d.Field("settingsButton", &Self::settingsButton, Mark::Required);
    d.Field("aloneHint", &Self::aloneHint, Mark::Required);
    d.Field("checkBadWords", &Self::checkBadWords, Mark::Required);
    d.Field("chatMenuLink", &Self::chatMenuLink, Mark::Required);
    d.Method("OnJoinButton", &Self::OnJoinButton);
    d.Method("OnLeaveButton", &Self::OnLeaveButton);
    d.Method("OnSettingsButton", &Self::OnSettingsButton);
    d.Method("OnInviteButton", &Self::OnInviteButton);
    d.Method("OnCopyIDButton", &Self::OnCopyIDButton);
    d.Method("OnChatButton", &Self::OnChatButton);
}

const Clan* ClanProfileMenuController::Clan() {
    const std::optional<::Clan>& own = User::Me()->Clan;
    // A copy of the player's own clan would miss what changes.
    const bool isOther = ShowOtherClan && !(own && own->Id == ShowOtherClan->Id);
    return isOther ? &*ShowOtherClan : own ? &*own : nullptr;
}

void ClanProfileMenuController::ShowClan(int clanId) {
    const auto show = [place = MenuPlace()](const HttpRequest& reply) {
        if (!reply.IsSuccess() || place.IsLeft())
            return;
        ShowOtherClan = JsonExtensions::ParseJson<::Clan>(reply.Response());
        MenuStateController::OpenMenu(menuState);
    };
    Backend::Instance()->ClanProfile(clanId, Backend::WithPopup(show, Texts::Of("ERRORPOPUP_CONNECTION_FAILED")));
}

void ClanProfileMenuController::OnEnable() {
    ClanManager::OnClanUpdated.Add(this, &ClanProfileMenuController::Refresh);
    Refresh();
}

/// However the player leaves: the next visit is to their own clan.
void ClanProfileMenuController::OnDisable() {
    ClanManager::OnClanUpdated.Remove(this, &ClanProfileMenuController::Refresh);
    ShowOtherClan.reset();
}

void ClanProfileMenuController::Refresh() {
    const ::Clan* clan = Clan();
    if (!clan)
        return;
    SetData(*clan);
    InitButtons(*clan);
}

void ClanProfileMenuController::SetData(const ::Clan& clan) {
    clanName->SetText(checkBadWords->CensorBadWord(clan.Name));
    clanDescription->SetText(checkBadWords->CensorBadWord(clan.Description));
    clanEmblem->SetEmblem(clan.Emblem);
    memberCountText->SetText(fmt::format("{}/{}", clan.Members.size(), Shared::sharedData().Clans.MaxMembers));
    RichTextExtensions::SetCurrencyText(*clanScoreText, clan.Score);
    locationText->SetText(ClanManager::NameOfLocation(clan.Location));
    IDText->SetText(std::to_string(clan.Id));
    typeText->SetText(ClanManager::NameOfType(clan.ClanType));
    requiredTrophiesText->SetText(std::to_string(clan.MinRank));

    std::vector<ClanMember> ranking = clan.Members;
    std::ranges::stable_sort(ranking, std::greater(),
                             [](const ClanMember& each) { return each.PublicUser.SkillRating; });
    members.Clear();
    for (int index = 0; index < std::ssize(ranking); ++index)
        members.Add<ClanMemberItemHelper>()->SetData(ranking[index], index);
}

void ClanProfileMenuController::InitButtons(const ::Clan& clan) {
    const std::shared_ptr<User> me = User::Me();
    const bool isOwn = me->Clan && me->Clan->Id == clan.Id;
    const bool isInvited =
        std::ranges::any_of(me->ClanInvites, [&](const ClanUserInvite& invite) { return invite.Clan.Id == clan.Id; });
    joinButton->SetActive(!isOwn && (clan.ClanType == ClanType::OPEN || isInvited));
    leaveButton->SetActive(isOwn);
    aloneHint->SetActive(isOwn && clan.Members.size() == 1);
    settingsButton->SetActive(isOwn && (me->IsClanLeader() || me->IsClanSeniorMember()));
}

void ClanProfileMenuController::OnJoinButton() {
    if (User::Me()->HasClan())
        return Hint("TOOLTIP_LEAVE_TEAM_BEFORE_JOINING");
    const ::Clan* clan = Clan();
    if (!clan)
        return;
    const auto complete = [place = MenuPlace()](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        ShowOtherClan.reset();
        if (!place.IsLeft())
            MenuStateController::OpenMenu(Menus::clanOpen);
        ClanManager::AnnounceJoin();
        OnClanJoined.Raise(ClanManager::OwnName());
    };
    Backend::Instance()->JoinClan({.ClanId = clan->Id}, Backend::WithPopup(complete, TellRefusal));
}

/// The reply reads "... = REASON. Min: 1500, Rank: 900", or is a sentence for the player.
void ClanProfileMenuController::TellRefusal(const HttpRequest& reply) {
    const std::string_view reason = Behind(reply.Response(), " = ");
    const std::string header = Texts::Of("TEAM_JOIN_FAILED");
    PopupManager& popups = *PopupManager::Instance();
    if (!reason.starts_with(ClanJoinRefusal::lowRank)) {
        popups.ErrorPopup(WordsFor(reply.Response()), header);
        return;
    }
    const std::string_view values = Behind(reason, ". ");
    popups.TextPopup(
        fmt::format("{}\n\n{}\n\n{}",
                    Texts::Format(Texts::Of("TEAM_JOIN_FAILED_LOWRANKED_RANK_REQUIRED"), ValueOf(values, "Min")),
                    Texts::Format(Texts::Of("TEAM_JOIN_FAILED_LOWRANKED_RANK_PLAYER"), ValueOf(values, "Rank")),
                    Texts::Of("LOWRANKED_ENCOURAGEMENT")),
        header);
}

void ClanProfileMenuController::OnLeaveButton() {
    PopupManager::Instance()->OpenPopup("LeaveClanPopup");
}

void ClanProfileMenuController::OnSettingsButton() {
    PopupManager::Instance()->OpenPopup("EditClanPopup");
}

void ClanProfileMenuController::OnInviteButton() {
    ClanManager::Instance()->CreateAndShareInviteUrl();
}

void ClanProfileMenuController::OnCopyIDButton() {
    if (const ::Clan* clan = Clan()) {
        Device::Copy(std::to_string(clan->Id));
        Hint("TOOLTIP_COPIED_CLIPBOARD");
    }
}

void ClanProfileMenuController::OnChatButton() {
    if (User::Me()->HasClan())
        chatMenuLink->ActivateLink();
    else
        Hint("TOOLTIP_JOIN_TEAM_TO_CHAT");
}
