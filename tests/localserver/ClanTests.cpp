#include "localserver/ClanRulesTest.h"

namespace {

using namespace testing;

class ClanRules : public ClanRulesTest {
protected:
    static std::vector<std::pair<std::string, int>> LevelsIn(const Json& clan) {
        std::vector<std::pair<std::string, int>> levels;
        for (const Json& member : clan["Members"].Items())
            levels.emplace_back(member["PublicUser"]["Username"].AsText(), member["Level"].As<int>());
        return levels;
    }

    Account ada = NewFriend("Ada", 900), ben = NewFriend("Ben", 300), cleo = NewFriend("Cleo", 500);
};

Json Settings(std::string_view member, Json value) {
    Json wanted = Json::ParseOrThrow(R"({"Name":"Comets","Location":"GLO","Badge":null,"Emblem":[1,2,3],)"
                                     R"("Description":"","MinRank":0,"Type":0,"ClanType":0})");
    wanted.Set(member, std::move(value));
    return wanted;
}

} // namespace

TEST_F(ClanRules, AFounderPaysAndLeads) {
    const int gems = Stored(ada).Balance("diamonds");
    const int clan = Found(ada, 2, 400);
    EXPECT_EQ(Stored(ada).Balance("diamonds"), gems - 30);
    const Json record = ClanOf(ada);
    EXPECT_EQ(record["Id"].As<int>(), clan);
    EXPECT_EQ(record["Emblem"].Text(), "[1,2,3]");
    EXPECT_EQ(record["Score"].As<int>(), 900);
    EXPECT_THAT(LevelsIn(record), ElementsAre(Pair("Ada", 10)));
    EXPECT_EQ(Read<Clan>(record).QuestData->QuestTargetProgresses[ClanQuestType::DAILY], 4);
    // The account itself has none of it, or each change would have to be written to every member.
    EXPECT_FALSE(Stored(ada).Clan);

    EXPECT_EQ(Ask(ada, "/clan/create", Settings("Name", "Second")).status, 409);
    EXPECT_EQ(Stored(ada).Balance("diamonds"), gems - 30);
}

TEST_F(ClanRules, SettingsThatNoFormSendsAreRefused) {
    const std::pair<const char*, Json> cases[] = {
        {"Name", "ab"},
        {"Name", "   "},
        {"Name", "a\nbc"},
        {"Name", std::string(25, 'a')},
        {"Name", nullptr},
        {"Location", "<size=99>"},
        {"Badge", std::string(17, 'a')},
        {"Emblem", Json::List(std::vector<Json>{1, 2})},
        {"Emblem", Json::List(std::vector<Json>{1, -1, 2})},
        {"Emblem", Json::List(std::vector<Json>{1, 100, 2})},
        {"Emblem", Json::List(std::vector<Json>{1, "a", 2})},
        {"Description", std::string(201, 'a')},
        {"MinRank", -1},
        {"MinRank", 25001},
    };
    Found(ben);
    const std::string before = ClanOf(ben).Text();
    for (const auto& [member, value] : cases) {
        EXPECT_EQ(Ask(ada, "/clan/create", Settings(member, value)).status, 400) << member << value.Text();
        EXPECT_EQ(Ask(ben, "/clan/settings", Settings(member, value)).status, 400) << member << value.Text();
    }
    EXPECT_EQ(Ask(ada, "/clan/create", Settings("Type", 3)).status, 400);
    EXPECT_EQ(Ask(ben, "/clan/settings", Settings("ClanType", -1)).status, 400);
    EXPECT_TRUE(ClanOf(ada).IsNull());
    EXPECT_EQ(ClanOf(ben).Text(), before);

    Change(cleo, [](Account& player) { player.Balance("diamonds") = 29; });
    EXPECT_EQ(Ask(cleo, "/clan/create", Settings("MinRank", 0)).body, "Not enough diamonds");
}

TEST_F(ClanRules, WhoMayJoin) {
    const int open = Found(ada, 0, 400), closed = Found(NewFriend("Dana"), 1);
    EXPECT_EQ(JoinTeam(ben, open).body, "Join refused = Minimum rank requirement not met. Min: 400, Rank: 300");
    EXPECT_EQ(JoinTeam(ben, closed).status, 403);
    EXPECT_EQ(JoinTeam(ben, 99).status, 404);
    EXPECT_EQ(JoinTeam(cleo, open).status, 200);
    EXPECT_EQ(JoinTeam(cleo, open).status, 409);

    EXPECT_EQ(Invite(cleo, ben.Id).status, 200);
    EXPECT_EQ(Invite(ada, ben.Id).status, 409);
    const Json invited = RecordOf(ben)["ClanInvites"].Items().at(0);
    EXPECT_EQ(invited["Message"].AsText(), "Cleo");
    EXPECT_EQ(invited["Clan"]["Members"].Size(), 2);
    EXPECT_EQ(JoinTeam(ben, open).status, 200);
    EXPECT_EQ(RecordOf(ben)["ClanInvites"].Size(), 0);

    const std::string code = "0123456789abcdef0123456789abcdef0123";
    EXPECT_EQ(Invite(ada, 0, code).status, 200);
    const Account early = NewFriend("Early", 0), late = NewFriend("Late", 0);
    EXPECT_EQ(JoinTeam(early, open, "another").status, 403);
    EXPECT_EQ(JoinTeam(early, closed, code).status, 403);
    EXPECT_EQ(JoinTeam(early, open, code).status, 200);
    rules.world.clock.Advance(7 * 24 * 3600);
    EXPECT_EQ(JoinTeam(late, open, code).status, 403);

    for (int member = 4; member < 30; ++member)
        ASSERT_EQ(JoinTeam(NewFriend("More", 400), open).status, 200);
    EXPECT_EQ(JoinTeam(NewFriend("One more", 400), open).status, 409);
}

TEST_F(ClanRules, InvitationsNeedARightAndAWillingPlayer) {
    const int closed = Found(ada, 1);
    Invite(ada, ben.Id);
    JoinTeam(ben, closed);
    const Account shy = NewFriend("Shy");
    Answer(shy, "/user/save", Json::Object({{"AllowInvites", false}}));
    EXPECT_EQ(Invite(ben, cleo.Id).status, 403);
    EXPECT_EQ(Invite(cleo, ben.Id).status, 409);
    EXPECT_EQ(Invite(ada, shy.Id).status, 403);
    EXPECT_EQ(Invite(ada, ben.Id).status, 409);
    EXPECT_EQ(Invite(ada, 99).status, 404);
    EXPECT_EQ(Invite(ada, 0, "").status, 400);

    EXPECT_EQ(Invite(ada, cleo.Id).status, 200);
    EXPECT_EQ(Answer(cleo, "/clan/reject", Json::Object({{"ClanId", closed}}))["User"]["ClanInvites"].Size(), 0);
    EXPECT_EQ(JoinTeam(cleo, closed).status, 403);
    for (int count = 0; count < 21; ++count) {
        const Account founder = NewFriend("Founder");
        Found(founder);
        EXPECT_EQ(Invite(founder, cleo.Id).status, count < 20 ? 200 : 409);
    }
}

TEST_F(ClanRules, EachRankHasItsRights) {
    const int clan = Found(ada);
    const Account dana = NewFriend("Dana"), finn = NewFriend("Finn"), stranger = NewFriend("Stranger");
    for (const Account& player : {ben, cleo, dana, finn})
        JoinTeam(player, clan);
    Found(stranger);
    for (const Account& player : {ben, cleo})
        EXPECT_EQ(SetLevel(ada, player, 5).status, 200);

    const std::string before = ClanOf(ada).Text();
    EXPECT_EQ(SetLevel(ada, dana, 5).status, 409);
    EXPECT_EQ(SetLevel(ada, dana, 10).status, 400);
    EXPECT_EQ(SetLevel(ada, dana, 7).status, 400);
    EXPECT_EQ(SetLevel(ada, ada, 1).status, 409);
    EXPECT_EQ(SetLevel(ada, stranger, 1).status, 409);
    EXPECT_EQ(SetLevel(ben, dana, 5).status, 403);
    EXPECT_EQ(SetLevel(stranger, dana, 1).status, 409);
    EXPECT_EQ(Kick(ben, clan, cleo).status, 403);
    EXPECT_EQ(Kick(ben, clan, ada).status, 403);
    EXPECT_EQ(Kick(dana, clan, finn).status, 403);
    EXPECT_EQ(Kick(stranger, clan, finn).status, 409);
    EXPECT_EQ(Kick(ada, clan, stranger).status, 409);
    EXPECT_EQ(Ask(dana, "/clan/settings", Settings("Description", "Mine")).status, 403);
    EXPECT_EQ(Ask(ben, "/clan/settings", Settings("Name", "Bens")).status, 403);
    EXPECT_EQ(ClanOf(ada).Text(), before);

    Json wanted = Settings("Description", "Faster");
    wanted.Set("Score", 99999);
    wanted.Set("Id", ClanOf(stranger)["Id"]);
    EXPECT_EQ(Answer(ben, "/clan/settings", wanted)["User"]["Clan"]["Description"].AsText(), "Faster");
    EXPECT_NE(ClanOf(ada)["Score"].As<int>(), 99999);
    EXPECT_EQ(ClanOf(stranger)["Description"].AsText(), "Fast");

    EXPECT_EQ(Kick(ben, clan, dana).status, 200);
    EXPECT_TRUE(RecordOf(dana)["Clan"].IsNull());
    EXPECT_EQ(SetLevel(ada, cleo, 10).status, 200);
    EXPECT_THAT(LevelsIn(ClanOf(ada)), ElementsAre(Pair("Ada", 5), Pair("Ben", 5), Pair("Cleo", 10), Pair("Finn", 1)));
    EXPECT_EQ(Kick(cleo, clan, ada).status, 200);
}

TEST_F(ClanRules, TheNextInRankFollowsALeaderAndTheLastMemberEndsTheTeam) {
    const int clan = Found(ada);
    const Account dana = NewFriend("Dana", 1200);
    for (const Account& player : {ben, cleo, dana})
        JoinTeam(player, clan);
    SetLevel(ada, ben, 5);
    SetLevel(ada, cleo, 5);
    Answer(ada, "/user/delete");
    EXPECT_THAT(LevelsIn(ClanOf(ben)), ElementsAre(Pair("Ben", 5), Pair("Cleo", 10), Pair("Dana", 1)));
    for (const Account& player : {cleo, ben, dana}) {
        EXPECT_EQ(Kick(player, clan, player).status, 200);
        EXPECT_EQ(Ask(player, fmt::format("/clan/profile/{}", clan)).status, player.Id == dana.Id ? 404 : 200);
    }
    EXPECT_EQ(JoinTeam(ben, clan).status, 404);
    // Whoever has an old record must not come into a new team's chat.
    EXPECT_NE(Found(ben), clan);
}

TEST_F(ClanRules, ASearchFindsWhatFits) {
    const int comets = Found(ada, 0, 400);
    const Account dana = NewFriend("Dana", 4000), finn = NewFriend("Finn", 50);
    Json wanted = Settings("Name", "ÉCLAIRS 100%");
    wanted.Set("Location", "FI");
    const int eclairs = Answer(dana, "/clan/create", wanted)["User"]["Clan"]["Id"].As<int>();
    const int closed = Found(finn, 1);

    const auto find = [&](std::string_view filter) {
        std::vector<int> ids;
        Json request = Json::ParseOrThrow(filter);
        request.Set("HideUnavailable", request.Get<bool>("HideUnavailable"));
        const Json page = Answer(ben, "/clan/search", request);
        for (const Json& clan : page.Items())
            ids.push_back(clan["Id"].As<int>());
        return ids;
    };
    const std::pair<const char*, std::vector<int>> cases[] = {
        {"{}", {eclairs, comets, closed}},
        {R"({"SortDirection":0})", {closed, comets, eclairs}},
        {R"({"Sort":2,"SortDirection":0})", {comets, closed, eclairs}},
        {R"({"Sort":3,"Start":1,"Count":1})", {eclairs}},
        {R"({"Start":5})", {}},
        {R"({"HideUnavailable":true})", {eclairs}},
        {R"({"Name":"%éclair%"})", {eclairs}},
        {R"({"Locations":["FI","SE"],"ClanTypes":[0]})", {eclairs}},
        {R"({"ClanTypes":[1]})", {closed}},
        {R"({"MinScore":900,"MaxScore":3999})", {comets}},
        {R"({"MinMembers":2})", {}},
    };
    for (const auto& [filter, ids] : cases)
        EXPECT_EQ(find(filter), ids) << filter;
    EXPECT_EQ(find(fmt::format(R"({{"Id":{}}})", closed)), std::vector{closed});

    Change(finn, [](Account& player) { player.SkillRating = 4500; });
    EXPECT_THAT(find("{}"), ElementsAre(closed, eclairs, comets));
    EXPECT_EQ(JoinTeam(ben, eclairs).status, 200);
    EXPECT_THAT(find(R"({"MinMembers":2})"), ElementsAre(eclairs));
}
