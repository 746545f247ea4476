#include "localserver/ClanRulesTest.h"
#include "localserver/rooms/ClanRoom.h"

namespace {

using testing::AllOf, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Not;

class ClanChatRules : public ClanRulesTest {
protected:
    static Json Line(const Account& writer, std::string_view content, int type = 0) {
        return Json::Object({{"MessageType", type},
                             {"Timestamp", "2030-01-01T00:00:00Z"},
                             {"Username", writer.Username},
                             {"UserId", writer.Id},
                             {"Content", content}});
    }

    static void Say(RoomPeer& peer, std::string_view text) { peer.Send(Message::Relay(ToBytes(text))); }

    /// What has arrived since the last time.
    static std::vector<std::string> Heard(RoomPeer& peer) {
        std::vector<std::string> texts;
        for (const Message& message : std::exchange(peer.Read().packets, {}))
            texts.emplace_back(message.StringValue());
        return texts;
    }

    Account ada = NewFriend("Ada"), ben = NewFriend("Ben"), cleo = NewFriend("Cleo");
    int clan = Found(ada);
};

} // namespace

TEST_F(ClanChatRules, WhatWasSaidWaitsForThoseWhoWereAway) {
    const std::string early = Line(ada, "before Ben").Text(), hello = Line(ada, "hello").Text();
    Say(Chat(ada, clan), early);
    Wait(1);
    JoinTeam(ben, clan);
    Say(peers.back(), hello);
    peers.back().Leave();
    Wait(24 * 3600);
    EXPECT_THAT(Heard(Chat(ben, clan)), ElementsAre(hello));
    EXPECT_THAT(Heard(Chat(ada, clan)), ElementsAre(early, hello));

    for (int count = 0; count < 120; ++count) {
        Say(peers.back(), Line(ada, std::to_string(count)).Text());
        Wait(1);
    }
    const std::vector<std::string> latest = Heard(Chat(ben, clan));
    EXPECT_EQ(latest.size(), 100);
    EXPECT_EQ(latest.back(), Line(ada, "119").Text());
}

TEST_F(ClanChatRules, NobodySpeaksForAnotherOrForTheServer) {
    JoinTeam(ben, clan);
    RoomPeer &forger = Chat(ben, clan), &reader = Chat(ada, clan);
    Answer(ada, "/user/partrequest/PART_ENGINE");
    const std::string request = "ig_part_request", invite = "ig_custom_race_invite", record = "ig_update_economy";
    const std::string forged[] = {
        Line(ada, "I am Ada").Text(),
        Line(ben, std::string(2100, 'a')).Text(),
        "no JSON",
        "[1]",
        R"({"UserId":"Ada"})",
        request + R"({"Id":99,"PartId":"PART_ENGINE","Max":0})",
        request,
        invite + Json::Object({{"Id", "nowhere"}, {"UserId", ada.Id}}).Text(),
    };
    for (const std::string& text : forged) {
        Say(forger, text);
        EXPECT_THAT(Heard(reader), IsEmpty()) << text.substr(0, 100);
        Wait(1);
    }

    Json line = Line(ben, "<size=99>hi");
    line.Set("Username", "Ada");
    Say(forger, line.Text());
    Say(forger, record + R"({"Id":1,"Members":[]})");
    Say(forger, request + R"({"Id":1,"Max":1,"Progress":1})");
    const std::vector<std::string> heard = Heard(reader);
    ASSERT_EQ(heard.size(), 3);
    EXPECT_EQ(heard[0], Line(ben, "<size=99>hi").Text());
    EXPECT_EQ(heard[1], record + ClanOf(ada).Text());
    EXPECT_EQ(Json::ParseOrThrow(heard[2].substr(request.size()))["Max"].As<int>(), 10);
    EXPECT_EQ(Json::ParseOrThrow(heard[2].substr(request.size()))["UserName"].AsText(), "Ada");
}

TEST_F(ClanChatRules, AFloodReachesNobodyAndKeepsNobodyOut) {
    JoinTeam(ben, clan);
    RoomPeer &talker = Chat(ben, clan), &reader = Chat(ada, clan);
    for (int second = 0; second < 30; ++second) {
        for (int count = 0; count < 100; ++count)
            Say(talker, Line(ben, std::string(1900, 'a')).Text());
        EXPECT_EQ(Heard(reader).size(), second == 0 ? ClanRoom::mostRelaysAtOnce : ClanRoom::mostRelaysASecond);
        Wait(1);
    }
    size_t size = 0;
    for (const std::string& text : Heard(Chat(ada, clan)))
        size += text.size();
    EXPECT_LT(size, 250'000);
}

TEST_F(ClanChatRules, WhoIsRemovedHearsOfItAndNothingMore) {
    JoinTeam(ben, clan);
    JoinTeam(cleo, clan);
    RoomPeer &leader = Chat(ada, clan), &removed = Chat(ben, clan), &leaver = Chat(cleo, clan);
    Kick(ada, clan, ben);
    Say(leader, Line(ada, "He is gone").Text());
    Say(leader, "ig_update_economy");
    const std::vector<std::string> heard = Heard(removed);
    ASSERT_EQ(heard.size(), 1);
    EXPECT_THAT(heard[0], AllOf(HasSubstr("Ada"), HasSubstr("Cleo"), Not(HasSubstr("Ben"))));
    Say(removed, Line(ben, "I am still here").Text());
    EXPECT_THAT(Heard(leader), IsEmpty());

    Kick(cleo, clan, cleo);
    const std::string farewell = Line(cleo, R"({"Type":"LEFT"})", 1).Text();
    Say(leaver, farewell);
    Say(leaver, "ig_update_economy");
    EXPECT_THAT(Heard(leader), ElementsAre(farewell, Not(HasSubstr("Cleo"))));
    Wait(1);
    EXPECT_FALSE(removed.IsClosed() || leaver.IsClosed());
    Wait(ClanRoom::secondsOfFarewell);
    EXPECT_TRUE(removed.IsClosed() && leaver.IsClosed());
    EXPECT_TRUE(removed.notice.IsNull());
    EXPECT_FALSE(leader.IsClosed());
    EXPECT_TRUE(Chat(ben, clan).IsClosed());
    EXPECT_TRUE(peers.back().notice.IsNull());
}

TEST_F(ClanChatRules, ARaceInvitationComesFromWithinTheRoomAndLapses) {
    JoinTeam(ben, clan);
    RoomPeer &host = Chat(ada, clan), &reader = Chat(ben, clan);
    Join(ada, "den");
    const std::string invite = "ig_custom_race_invite" + Json::Object({{"Id", "den"}, {"Name", "Ada's"}}).Text();
    Say(host, invite);
    const std::vector<std::string> heard = Heard(reader);
    ASSERT_EQ(heard.size(), 1);
    EXPECT_THAT(heard[0], AllOf(HasSubstr(R"("Username":"Ada","Id":"den","Name":"Ada's")")));
    Wait(9 * 60);
    EXPECT_EQ(Heard(Chat(ben, clan)), heard);
    Wait(60);
    EXPECT_THAT(Heard(Chat(ben, clan)), IsEmpty());
}
