#include "localserver/ClanRulesTest.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;

class FriendRules : public ClanRulesTest {
protected:
    std::vector<std::string> Names(const Account& player, const std::string& list) {
        std::vector<std::string> names;
        const Json cards = Answer(player, "/user/friends/" + list);
        for (const Json& card : cards.Items())
            names.push_back(card["Username"].AsText());
        return names;
    }

    int Do(const Account& player, const char* action, const Account& other) {
        return Ask(player, fmt::format("/user/friend/{}/{}", action, other.Id)).status;
    }

    WebReply InviteToRace(const Account& inviter, const Account& player, const std::string& room) {
        const Json data = Json::Object({{"Name", room}, {"password", "open"}, {"lap_count", 2}, {"Weapons", 1}});
        return Ask(inviter, fmt::format("/user/friend/invite/{}", player.Id), data);
    }

    Account ada = NewFriend("Ada", 300), ben = NewFriend("Ben", 200), cleo = NewFriend("Cleo", 400);
};

} // namespace

TEST_F(FriendRules, ARequestMakesFriendsOnlyWhenBothWantIt) {
    EXPECT_EQ(Do(ada, "add", ada), 404);
    EXPECT_EQ(Do(ada, "confirm", ben), 409);
    EXPECT_EQ(Do(ada, "add", ben), 200);
    EXPECT_EQ(Do(ada, "add", ben), 409);
    EXPECT_EQ(Do(ada, "confirm", ben), 409);
    EXPECT_THAT(Names(ada, "requests/pending/"), ElementsAre("Ben"));
    EXPECT_THAT(Names(ben, "requests/incoming/"), ElementsAre("Ada"));
    EXPECT_THAT(Names(ben, ""), IsEmpty());
    EXPECT_EQ(Do(ben, "confirm", ada), 200);
    EXPECT_THAT(Names(ada, ""), ElementsAre("Ben"));
    EXPECT_THAT(Names(ben, "requests/incoming/"), IsEmpty());
    EXPECT_EQ(Do(ben, "add", ada), 409);

    Do(ada, "add", cleo);
    Do(cleo, "add", ada);
    EXPECT_THAT(Names(cleo, ""), ElementsAre("Ada"));
    Do(cleo, "decline", ada);
    EXPECT_THAT(Names(ada, ""), ElementsAre("Ben"));

    Answer(cleo, "/user/save", Json::Object({{"AllowInvites", false}}));
    EXPECT_EQ(Do(ada, "add", cleo), 403);
    Answer(ben, "/user/delete");
    EXPECT_THAT(Names(ada, ""), IsEmpty());
}

TEST_F(FriendRules, ALinkAddsItsOwnerAndTellsNoId) {
    const std::string code = Answer(ada, "/user/friend/getlink")["Link"].AsText();
    EXPECT_EQ(Answer(ada, "/user/friend/getlink")["Link"].AsText(), code);
    EXPECT_NE(Answer(ben, "/user/friend/getlink")["Link"].AsText(), code);
    EXPECT_EQ(Ask(ada, "/user/friend/add/deeplink/" + code).status, 400);
    EXPECT_EQ(Ask(ben, "/user/friend/add/deeplink/" + std::to_string(ada.Id)).status, 404);
    for (int time = 0; time < 2; ++time) {
        const Json added = Answer(ben, "/user/friend/add/deeplink/" + code);
        EXPECT_EQ(added["AddedFriend"].AsText(), "Ada");
        EXPECT_EQ(added["Friends"].Size(), 1);
    }
}

TEST_F(FriendRules, AFriendIsInvitedIntoTheRoomWhereOneSits) {
    Do(ada, "add", ben);
    Do(ben, "add", ada);
    EXPECT_EQ(InviteToRace(ada, ben, "den").status, 400);
    Join(ada, "den", Json::Object({{"password", "open"}}));
    EXPECT_EQ(InviteToRace(ada, cleo, "den").status, 403);
    EXPECT_EQ(InviteToRace(ada, ben, "den").status, 200);
    EXPECT_EQ(InviteToRace(ada, ben, "den").status, 200);

    const Json invites = Answer(ben, "/user/friends/invites/");
    ASSERT_EQ(invites.Size(), 1);
    EXPECT_EQ(invites.Items()[0]["RoomData"].AsText(), R"({"Name":"den","lap_count":2})");
    EXPECT_EQ(invites.Items()[0]["InviterUser"]["Username"].AsText(), "Ada");
    rules.world.clock.Advance(120);
    EXPECT_EQ(Answer(ben, "/user/friends/invites/").Size(), 0);

    InviteToRace(ada, ben, "den");
    Do(cleo, "add", ben);
    Found(cleo);
    Invite(cleo, ben.Id);
    Answer(ben, "/user/friends/invites/clear/");
    EXPECT_EQ(Answer(ben, "/user/friends/invites/").Size(), 0);
    EXPECT_THAT(Names(ben, "requests/incoming/"), IsEmpty());
    EXPECT_EQ(RecordOf(ben)["ClanInvites"].Size(), 0);

    Answer(ben, "/user/save", Json::Object({{"AllowInvites", false}}));
    EXPECT_EQ(InviteToRace(ada, ben, "den").status, 403);
}

TEST_F(FriendRules, ListsOfFriendsLeaveOutTheOthers) {
    Do(ada, "add", ben);
    Do(ben, "add", ada);
    const auto post = [&](const Account& player, float seconds) {
        const Json score =
            Json::Object({{"Leaderboard", "Moon_Base"}, {"Filter", "KART_KART"}, {"Score", seconds}, {"Metadata", ""}});
        return Answer(player, "/highscore/post", score)["User"]["Highscores"].Items().at(0);
    };
    post(cleo, 50);
    post(ben, 60);
    const Json own = post(ada, 70);
    EXPECT_EQ(own["GlobalPosition"].As<int>(), 3);
    EXPECT_EQ(own["FriendsPosition"].As<int>(), 2);

    const auto list = [&](const std::string& path, auto idOf) {
        std::vector<int> ids;
        const Json page = Answer(ada, path);
        for (const Json& entry : page["scores"].Items())
            ids.push_back(idOf(entry));
        return ids;
    };
    EXPECT_THAT(list("/highscore/list?leaderboard=Moon_Base&filter=&start=0&count=9&country=friends",
                     [](const Json& entry) { return entry["User"]["Id"].As<int>(); }),
                ElementsAre(ben.Id, ada.Id));
    EXPECT_THAT(list("/highscore/rank/list?start=0&count=9&country=friends",
                     [](const Json& entry) { return entry["Id"].As<int>(); }),
                ElementsAre(ada.Id, ben.Id));
}

TEST_F(FriendRules, AProfileShowsTeamAndLastVisit) {
    const int clan = Found(ada);
    rules.world.clock.Advance(3600);
    const Json login = Json::Object({{"UserGuid", ada.UserGuid}});
    rules.web.Answer({.method = "POST", .path = "/user/login", .body = login.Text()});
    const Json profile = Answer(ben, fmt::format("/user/profile/{}", ada.Id));
    EXPECT_EQ(profile["Clan"]["Id"].As<int>(), clan);
    EXPECT_EQ(profile["LastLogin"].AsText(), rules.world.clock.Now().Iso());
    EXPECT_FALSE(profile.Has("Token") || profile.Has("Balances"));
    EXPECT_TRUE(Answer(ada, fmt::format("/user/profile/{}", ben.Id))["Clan"].IsNull());
}
