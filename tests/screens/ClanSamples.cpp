#include "screens/SampleParts.h"

#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/time/Time.h"
#include "social/clanmenus/ClanBrowserController.h"
#include "social/clanmenus/ClanInvites.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "support/EngineTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

Clan SampleClan(int id = 7) {
    const DateTime now = Time::UtcNow();
    Clan clan{.Id = id,
              .Name = "Sunday evening champions",
              .ClanType = ClanType(id % 3),
              .MinRank = 1250,
              .Location = id % 2 ? "EUR" : "NAM",
              .Badge = "TEAM",
              .Emblem = {id, id % 8, id % 16},
              .Description = "We race each Sunday evening, and whoever falls into the lake buys the ice cream.",
              .Score = 7480 - 90 * id,
              .Created = now};
    int trophies = 1600;
    for (const char* name :
         {"Mira Comet", "Быстрый Ёжик", "闪电小熊猫", "The longest name on the grid", "Zoë Ünal", "Pip"}) {
        const int user = 1000 + int(clan.Members.size());
        clan.Members.push_back({.UserId = user,
                                .ClanId = id,
                                .Level = user == 1000   ? 10
                                         : user == 1001 ? 5
                                                        : 1,
                                .Joined = now.AddSeconds(-9e6),
                                .PublicUser = {user, name, trophies -= 130, now.AddSeconds((1000 - user) * 40'000.0)}});
    }
    return clan;
}

void JoinSampleClan() {
    User& me = *User::Me();
    const DateTime tomorrow = Time::UtcNow().AddSeconds(70'000);
    me.Clan = SampleClan();
    me.Clan->QuestData = {{{ClanQuestType::DAILY, "CLAN_FINISH_X_RACES"}, {ClanQuestType::WEEKLY, "CLAN_X_WINS"}},
                          {{ClanQuestType::DAILY, 7}, {ClanQuestType::WEEKLY, 10}},
                          {{ClanQuestType::DAILY, 10}, {ClanQuestType::WEEKLY, 10}},
                          {{ClanQuestType::DAILY, tomorrow}, {ClanQuestType::WEEKLY, tomorrow}}};
    me.PendingTeamWeeklyReward = "clanWeeklyChest";
    me.Clan->Members.push_back({.UserId = me.Id,
                                .ClanId = 7,
                                .Level = 10,
                                .Joined = me.Clan->Members[0].Joined,
                                .PublicUser = {me.Id, me.Username, me.SkillRating}});
}

void Say(int speaker, ChatMessageType type, std::string content) {
    const ClanMember& member = User::Me()->Clan->Members.at(speaker);
    ClanChatHelper::Instance()->NewMessage(ChatMessage{type, Time::UtcNow().AddSeconds(-4000),
                                                       member.PublicUser.Username, member.UserId, std::move(content)}
                                               .ToMessage());
}

void Relay(const std::string& prefix, const Json& json) {
    ClanChatHelper::Instance()->NewMessage(Message::Relay(ToBytes(prefix + json.Text())));
}

void FillChat() {
    using enum ChatMessageType;
    const std::vector<ClanMember> members = User::Me()->Clan->Members;
    ClanChatHelper::Instance()->messages.Clear();
    const auto tell = [&](const char* type, int who, int target) {
        const ClanMemberUser& user = members[who].PublicUser;
        Say(who, INFO,
            ClanInfoMessage::GetJson(user.Username, user.Id, members[target].PublicUser.Username, type, user.Id));
    };
    tell(ClanInfoMessage::PromotedType, 3, 0);
    tell(ClanInfoMessage::KickedType, 3, 2);
    Say(3, MESSAGE,
        "Who is there tonight? <size=900%>I found a way round the lake that saves two seconds a lap, if you "
        "take the jump without touching the brake.");
    Say(6, MESSAGE, "Me!");
    Say(2, EMOTE, "Laugh");
    Relay("ig_part_request", Write(PartRequest{5, members[3].UserId, members[3].PublicUser.Username,
                                               "PART_BOOST_WHEN_NO_WEAPON", 10, 4, Time::UtcNow()}));
    Relay("ig_custom_race_invite", Write(ClanCustomRaceInvite{members[1].UserId, members[1].PublicUser.Username, "room",
                                                              "Sunday evening champions", Time::UtcNow()}));
}

void InviteToTeams() {
    User::Me()->ClanInvites = {{SampleClan(7), "The longest name on the grid"}, {SampleClan(4), "Pip"}};
}

void ShowEmblem() {
    JoinSampleClan();
    InviteToTeams();
    ClanChatHelper::OnClanUpdated.Raise();
    Scenes::FindFirst<ClanInvitesUIIndicatorHelper>()->OnEnable();
}

void OpenHome() {
    JoinSampleClan();
    MenuStateController::OpenMenu("CLAN_MENU");
}

void OpenHomeAfterSeason() {
    JoinSampleClan();
    User::Me()->PendingTeamSeasonChest = "seasonChest3";
    User::Me()->PendingTeamWeeklyReward.clear();
    MenuStateController::OpenMenu("CLAN_MENU");
}

void OpenProfileOfTeamOfOne() {
    JoinSampleClan();
    std::vector<ClanMember>& members = User::Me()->Clan->Members;
    members = {members.back()};
    MenuStateController::OpenMenu("CLAN_MENU_INFO");
}

void OpenOtherProfile() {
    ClanProfileMenuController::ShowOtherClan = SampleClan(9);
    MenuStateController::OpenMenu("CLAN_MENU_INFO");
}

void OpenFoundTeams() {
    MenuStateController::OpenMenu("CLAN_MENU_SEARCH");
    TestEngine::Frames(12);
    std::vector<Clan> teams;
    for (int id = 0; id < 10; ++id)
        teams.push_back(SampleClan(id));
    const Ref<TeamSearchContent> list = Scenes::FindFirst<TeamSearchContent>();
    list->UpdateData(teams, true);
    Scenes::Find("Notice")->SetActive(false);
}

void OpenChat() {
    JoinSampleClan();
    FillChat();
    MenuStateController::OpenMenu("CLAN_CHAT");
}

void OpenInvitesPopup() {
    InviteToTeams();
    PopupManager::Instance()->OpenPopup("ClanInvitesPopup");
}

void OpenInvitesScreen() {
    InviteToTeams();
    MenuStateController::OpenMenu("INVITES");
}

void OpenSettings() {
    JoinSampleClan();
    PopupManager::Instance()->OpenPopup("EditClanPopup");
}

void OpenPartRequest() {
    PopupManager::Instance()->OpenPopup("PartRequestPopup");
}

} // namespace

void OpenOwnTeam() {
    JoinSampleClan();
    MenuStateController::OpenMenu("CLAN_MENU_INFO");
}

SamplesByName ClanSamples() {
    return {
        {"CLAN_CHAT", {OpenChat, FillGarage}},
        {"CLAN_MENU", {OpenHome}},
        {"CLAN_MENU_INFO", {OpenOwnTeam}},
        {"CLAN_MENU_INFO_Alone", {OpenProfileOfTeamOfOne}},
        {"CLAN_MENU_INFO_Other", {OpenOtherProfile}},
        {"CLAN_MENU_SEARCH_Found", {OpenFoundTeams}},
        {"CLAN_MENU_SeasonOver", {OpenHomeAfterSeason}},
        {"ClanInvitesPopup", {OpenInvitesPopup}},
        {"EditClanPopup", {OpenSettings}},
        {"INVITES_Waiting", {OpenInvitesScreen}},
        {"MULTIPLAYER_Team", {ShowEmblem}},
        {"PartRequestPopup", {OpenPartRequest, FillGarage}},
    };
}
