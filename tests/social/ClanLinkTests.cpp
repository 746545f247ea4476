#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/time/Time.h"
#include "net/servers/Hosts.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRequests.h"
#include "support/GameTest.h"
#include "support/ScriptedConnection.h"

namespace {

using testing::Each, testing::ElementsAre, testing::HasSubstr;

/// A player in a team, whose chat server is the test.
class ClanLink : public GameTest {
protected:
    ClanLink() {
        Hosts::testHost = "127.0.0.1";
        ScriptedConnection::Install();
        User::Me()->Id = 4;
        EnterTeam(7);
    }
    ~ClanLink() override { Hosts::testHost.clear(); }

    /// No backend is there, and how soon that is noticed is the machine's affair.
    void TearDown() override { EXPECT_THAT(TakeErrors(), Each(HasSubstr("http://127.0.0.1"))); }

    static void EnterTeam(int clan) {
        User::Me()->Clan = Clan{.Id = clan, .Members = {{.UserId = 4, .Level = 10}, {.UserId = 5}}};
        ClanChatHelper::Instance()->CheckConnection();
    }

    static void LetIn(int clan) {
        Frames();
        ScriptedConnection::Newest()->ReceiveCommand(fmt::format(
            R"({{"ClientID":2,"Room":{{"MasterClientID":2,"Name":"clan_{}","RoomData":{{}},"Clients":{{}}}}}})", clan));
        Frames();
    }

    static void Relay(const std::string& text) {
        ScriptedConnection::Newest()->Receive(Message::Relay(ToBytes(text)));
        Frames();
    }

    static std::vector<std::string> Sent() {
        Frames();
        return ScriptedConnection::Newest()->TakeSent(Message::Type::RelayPacket);
    }
};

} // namespace

TEST_F(ClanLink, ABroadcastChangesOnlyTheTeamThatTheRoomIsFor) {
    LetIn(7);
    User::Me()->Clan->QuestData.emplace().QuestProgresses[ClanQuestType::DAILY] = 3;
    int updates = 0;
    ClanManager::OnClanUpdated.Add(this, [&] { ++updates; });
    for (const char* text : {"", "{", "[]", "7", R"({"Id":8,"Members":[]})", R"({"Id":8,"Members":[{"UserId":4}]})"}) {
        Relay(std::string("ig_update_economy") + text);
        ASSERT_TRUE(User::Me()->HasClan()) << text;
    }
    EXPECT_EQ(updates, 0);
    TakeErrors();

    Relay(R"(ig_update_economy{"Id":7,"Name":"New","Emblem":[-1,9999,2],"Members":[{"UserId":4,"Level":5},{}]})");
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(User::Me()->Clan->Name, "New");
    EXPECT_EQ(*User::Me()->Clan->QuestData->QuestProgresses.Find(ClanQuestType::DAILY), 3);
    EXPECT_EQ(ClanChatHelper::Instance()->messages.Count(), 1);

    Relay(R"(ig_update_economy{"Id":7,"Members":[{"UserId":5}]})");
    EXPECT_FALSE(User::Me()->HasClan());
    EXPECT_EQ(updates, 1);
}

TEST_F(ClanLink, WhatWaitsForOneTeamIsNotToldToTheNext) {
    LetIn(7);
    ScriptedConnection::Newest()->HangUp();
    Frames();
    ClanInfoMessage::Send(ClanInfoMessage::JoinType);
    EnterTeam(8);
    ClanInfoMessage::Send(ClanInfoMessage::CreatedType);
    ClanChatHelper::Instance()->RemoteClanUpdate();
    LetIn(8);
    EXPECT_THAT(Sent(), ElementsAre(HasSubstr("CREATED"), HasSubstr(R"(ig_update_economy{"Id":8,)")));
}

TEST_F(ClanLink, TriesADoorThatStaysShutLessAndLessOften) {
    int attempts = 0;
    ClanChatHelper::OnConnected.Add(this, [&] { ++attempts; });
    for (const double end = Time::Now() + 120; Time::Now() < end; Frames())
        if (ClanChatHelper::Instance()->IsConnected())
            ScriptedConnection::Newest()->HangUp();
    EXPECT_GE(attempts, 5);
    EXPECT_LE(attempts, 9);
    // Each time it asks the backend, which isn't there, whether the team is still the player's.
    TakeErrors();
}

TEST_F(ClanLink, FindsInvitationsToARaceForTenMinutes) {
    const auto invite = [](std::string room, double age) {
        const ClanCustomRaceInvite sent{5, "Ben", std::move(room), "", Time::UtcNow().AddSeconds(-age)};
        Relay("ig_custom_race_invite" + JsonExtensions::GetJsonString(sent));
    };
    LetIn(7);
    invite("fresh", 9 * 60);
    invite("old", 10 * 60);
    EXPECT_TRUE(ClanChatHelper::Instance()->CustomRaceInviteExists("fresh"));
    EXPECT_FALSE(ClanChatHelper::Instance()->CustomRaceInviteExists("old"));
}

TEST_F(ClanLink, EveryEmblemCanBePainted) {
    const EmblemData& pieces = ClanManager::Instance()->EmblemData();
    const auto first = pieces.GetEmblemDef({0, 0, 0}), last = pieces.GetEmblemDef({11, 7, 15});
    const auto same = [](const auto& a, const auto& b) {
        return a.BackGroundColor == b.BackGroundColor && a.Pattern == b.Pattern && a.Icon == b.Icon;
    };
    EXPECT_FALSE(same(first, last));
    EXPECT_TRUE(same(pieces.GetEmblemDef({}), first));
    EXPECT_TRUE(same(pieces.GetEmblemDef({3, 3}), first));
    EXPECT_TRUE(same(pieces.GetEmblemDef({-1, -9999, -2}), first));
    EXPECT_TRUE(same(pieces.GetEmblemDef({99, 8, INT_MAX}), last));
}

TEST(ClanRequests, ANewSearchTakesAnyTeam) {
    EXPECT_EQ(JsonExtensions::GetJsonString(ClanSearchRequest()),
              R"({"Start":0,"Count":20,"MinScore":0,"MaxScore":2147483647,"MinAvgRank":0,"MaxAvgRank":2147483647,)"
              R"("MinMembers":1,"MaxMembers":2147483647,"Name":null,"Locations":null,"ClanTypes":null,"Sort":0,)"
              R"("SortDirection":1,"Id":-1,"HideUnavailable":true})");
}
