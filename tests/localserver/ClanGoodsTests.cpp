#include "engine/documents/Codes.h"
#include "localserver/ClanRulesTest.h"
#include "localserver/clans/ClanQuests.h"

#include <climits>

namespace {

using testing::ElementsAre;

constexpr double day = 24 * 3600;

class ClanGoodsRules : public ClanRulesTest {
protected:
    ClanGoodsRules() {
        JoinTeam(ben, clan);
        JoinTeam(cleo, clan);
    }

    static int Copies(const Json& user, std::string_view part) {
        for (const Json& own : user["Parts"].Items())
            if (own["Name"].AsText() == part)
                return own["Count"].As<int>();
        return 0;
    }

    WebReply Give(const Account& donor, const Account& asker, int copies) {
        return Ask(donor, fmt::format("/economy/donate/KART_KART/{}/{}", asker.Id, copies));
    }

    void Race(const Account& player, const std::string& quest, int amount) {
        rules.world.Transact([&](const Transaction& transaction) {
            ClanQuests::AddProgress(transaction, player.Id, {{.QuestId = quest, .Amount = amount}});
        });
    }

    static Json ProgressOf(const Json& clanRecord, const char* type) {
        const Json& quests = clanRecord["QuestData"];
        return Json::List(std::vector{quests["QuestProgresses"][type], quests["QuestTargetProgresses"][type]});
    }

    Account ada = NewFriend("Ada"), ben = NewFriend("Ben"), cleo = NewFriend("Cleo");
    int clan = Found(ada);
};

} // namespace

TEST_F(ClanGoodsRules, TwoFriendsFillARequestWhileTheAskerIsAway) {
    for (const Account& donor : {ben, cleo})
        Change(donor, [](Account& player) { GivePart(player, "PART_ENGINE", 7, 1); });
    const Json opened = Answer(ada, "/user/partrequest/PART_ENGINE");
    EXPECT_EQ(opened["Max"].As<int>(), 10);
    EXPECT_TRUE(opened["UserDonations"].Items().empty());
    rules.world.clock.Advance(40 * day);

    const int season = Stored(ada).hidden.season;
    EXPECT_EQ(Give(ben, ada, 3).status, 200);
    const Json reply = Answer(ben, fmt::format("/economy/donate/KART_KART/{}/2", ada.Id));
    EXPECT_EQ(reply["PartRequest"]["Progress"].As<int>(), 5);
    EXPECT_EQ(reply["PartRequest"]["UserDonations"].Items(), std::vector<Json>(5, ben.Id));
    EXPECT_EQ(Copies(reply["User"], "PART_ENGINE"), 2);
    EXPECT_EQ(Stored(ben).Balance("coins"), ada.Balance("coins") + 15);
    EXPECT_EQ(Give(ben, ada, 1).body, "You can't give that many");
    EXPECT_EQ(Give(cleo, ada, 5).status, 200);
    EXPECT_EQ(Give(cleo, ada, 1).status, 409);

    // A gift is no visit, or it would cost the season's reward.
    EXPECT_EQ(Stored(ada).hidden.season, season);
    EXPECT_EQ(Copies(RecordOf(ada), "PART_ENGINE"), 10);
}

TEST_F(ClanGoodsRules, WhatCantBeAskedForOrGivenIsRefusedAndChangesNothing) {
    const Account stranger = NewFriend("Stranger");
    const std::pair<Account, const char*> requests[] = {
        {stranger, "PART_ENGINE"}, {ada, "PART_NONE"}, {ada, "PART_BLAST_RADIUS' OR 1=1"}};
    for (const auto& [player, part] : requests)
        EXPECT_NE(Ask(player, std::string("/user/partrequest/") + Codes::PercentEncode(part, "_")).status, 200) << part;
    for (const SharedCarPart& part : rules.world.Data().Parts)
        if (part.Rarity > Rarity::RARE)
            EXPECT_EQ(Ask(ben, "/user/partrequest/" + part.Name).body, "This part can't be asked for");

    Answer(ada, "/user/partrequest/PART_ENGINE");
    EXPECT_EQ(Ask(ada, "/user/partrequest/PART_STEERING").status, 409);
    for (const Account& player : {ada, ben, stranger})
        Change(player, [](Account& donor) { GivePart(donor, "PART_ENGINE", 2, 1); });
    const std::string before = Stored(ben).Record().Text() + Stored(ada).Record().Text();
    const std::tuple<Account, Account, int> gifts[] = {{ada, ada, 1},  {ben, cleo, 1},     {ben, ada, 0},
                                                       {ben, ada, -1}, {ben, ada, 3},      {ben, ada, 6},
                                                       {cleo, ada, 1}, {stranger, ada, 1}, {ben, ada, INT_MIN}};
    for (const auto& [donor, asker, copies] : gifts)
        EXPECT_NE(Give(donor, asker, copies).status, 200) << donor.Username << asker.Username << copies;
    EXPECT_EQ(Stored(ben).Record().Text() + Stored(ada).Record().Text(), before);

    rules.world.clock.Advance(8 * 3600);
    Answer(ada, "/user/partrequest/PART_STEERING");
    EXPECT_EQ(Give(ben, ada, 1).body, "Not enough copies of the part");
    Kick(ada, clan, ada);
    EXPECT_EQ(JoinTeam(ada, clan).status, 200);
    EXPECT_EQ(Give(ben, ada, 1).body, "This player asks for no part");
    EXPECT_EQ(Ask(ada, "/user/partrequest/PART_ENGINE").status, 409);
    rules.world.clock.Advance(-day);
    EXPECT_EQ(Ask(ada, "/user/partrequest/PART_ENGINE").status, 200) << "the clock was ahead";
}

TEST_F(ClanGoodsRules, TheDaysRacesEarnEveryMemberOneChest) {
    EXPECT_EQ(ProgressOf(ClanOf(ada), "DAILY").Text(), "[0,4]");
    Race(ada, "CLAN_FINISH_X_RACES", 3);
    Race(ben, "CLAN_FINISH_X_RACES", -5);
    Race(ben, "CLAN_OTHER", 5);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "DAILY").Text(), "[3,4]");
    EXPECT_EQ(ProgressOf(ClanOf(ada), "WEEKLY").Text(), "[0,4]");
    EXPECT_EQ(Ask(ada, "/clan/quest/claim/DAILY").status, 400);

    // Whose help counts may leave: it still does.
    Race(cleo, "CLAN_FINISH_X_RACES", 1);
    Kick(cleo, clan, cleo);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "DAILY").Text(), "[4,5]");
    Race(ben, "CLAN_FINISH_X_RACES", INT_MAX);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "DAILY").Text(), "[6,6]");
    EXPECT_EQ(JoinTeam(cleo, clan).status, 200);
    Race(cleo, "CLAN_FINISH_X_RACES", 1);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "DAILY").Text(), "[6,6]");
    EXPECT_EQ(RecordOf(cleo)["PendingTeamDailyReward"].AsText(), "");
    EXPECT_EQ(RecordOf(ben)["PendingTeamDailyReward"].AsText(), "clanDailyChest");

    const Json claimed = Answer(ben, "/clan/quest/claim/DAILY")["User"];
    EXPECT_FALSE(claimed["Rewards"].Items().empty());
    EXPECT_EQ(claimed["PendingTeamDailyReward"].AsText(), "");
    EXPECT_EQ(Ask(ben, "/clan/quest/claim/DAILY").status, 400);
    EXPECT_EQ(Ask(ada, "/clan/quest/claim/SEASON").status, 400);

    // No second chest for the same day in another team.
    Kick(ben, clan, ben);
    Found(ben);
    Race(ben, "CLAN_FINISH_X_RACES", 4);
    EXPECT_EQ(ProgressOf(ClanOf(ben), "DAILY").Text(), "[4,4]");
    EXPECT_EQ(Ask(ben, "/clan/quest/claim/DAILY").status, 400);
    rules.world.clock.Advance(day);
    EXPECT_EQ(ProgressOf(ClanOf(ben), "DAILY").Text(), "[0,4]");
    Race(ben, "CLAN_FINISH_X_RACES", 4);
    EXPECT_EQ(Ask(ben, "/clan/quest/claim/DAILY").status, 200);
    EXPECT_EQ(Ask(ada, "/clan/quest/claim/DAILY").status, 200);
}

TEST_F(ClanGoodsRules, FriendsWhoRaceTwiceAnEveningGetMostDaysChests) {
    constexpr int evenings = 60;
    int chests = 0;
    for (int evening = 0; evening < evenings; ++evening, rules.world.clock.Advance(day)) {
        int missing = ProgressOf(ClanOf(ada), "DAILY").Items()[1].As<int>();
        for (const Account& player : {ada, ben, cleo}) {
            // Each stays away one evening in five, and nobody waits for the others.
            const int races = Random::rules.Int(0, 5) == 0 ? 0 : Random::rules.Int(2, 4);
            for (int race = 0; race < races; ++race) {
                Race(player, "CLAN_FINISH_X_RACES", 1);
                const Json state = ProgressOf(ClanOf(ada), "DAILY");
                const int left = state.Items()[1].As<int>() - state.Items()[0].As<int>();
                EXPECT_LE(left, missing) << "the goal has moved away";
                missing = left;
            }
        }
        chests += Ask(ada, "/clan/quest/claim/DAILY").status == WebReply::ok;
    }
    EXPECT_GT(chests, evenings * 2 / 3);
}

TEST_F(ClanGoodsRules, TheWeeksGoalStaysOnItsLastDay) {
    // The first day is a Wednesday.
    Race(ada, "CLAN_X_WINS", 1);
    rules.world.clock.Advance(3 * day);
    Race(ben, "CLAN_X_WINS", 1);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "WEEKLY").Text(), "[2,5]");
    rules.world.clock.Advance(day);
    Race(cleo, "CLAN_X_WINS", 2);
    EXPECT_EQ(ProgressOf(ClanOf(ada), "WEEKLY").Text(), "[4,5]");
    Race(cleo, "CLAN_X_WINS", 1);
    EXPECT_EQ(RecordOf(cleo)["PendingTeamWeeklyReward"].AsText(), "clanWeeklyChest");
}

TEST_F(ClanGoodsRules, ASeasonsEndRewardsWhatTheTeamHadReached) {
    const Account idle = NewFriend("Idle", 200);
    JoinTeam(idle, clan);
    Change(ada, [](Account& player) { player.SkillRating = 5000; });
    Change(ben, [](Account& player) { player.SkillRating = 4900; });
    Change(cleo, [](Account& player) { player.SkillRating = 4800; });
    EXPECT_EQ(ClanOf(ada)["Score"].As<int>(), 14900);

    // The first to come back must not make the team poorer for the others.
    rules.world.clock.Advance(30 * day);
    for (const Account& player : {ada, ben, cleo})
        EXPECT_EQ(RecordOf(player)["PendingTeamSeasonChest"].AsText(), "seasonChest3") << player.Username;
    EXPECT_EQ(ClanOf(ada)["Score"].As<int>(), 3 * 3600 + 200);
    // A clock that falls back and is put right again ends no season twice.
    for (const int days : {-30, 30}) {
        rules.world.clock.Advance(days * day);
        RecordOf(ben);
    }
    EXPECT_FALSE(Answer(ada, "/economy/chest/teamSeason")["User"]["Rewards"].Items().empty());
    EXPECT_EQ(Ask(ada, "/economy/chest/teamSeason").status, 400);

    // Whoever misses a season whole gets nothing for it; a chest that was won waits.
    rules.world.clock.Advance(28 * day);
    EXPECT_EQ(RecordOf(ada)["PendingTeamSeasonChest"].AsText(), "seasonChest3");
    rules.world.clock.Advance(28 * day);
    EXPECT_EQ(RecordOf(idle)["PendingTeamSeasonChest"].AsText(), "seasonChest3");
    Answer(idle, "/economy/chest/teamSeason");
    EXPECT_EQ(RecordOf(idle)["PendingTeamSeasonChest"].AsText(), "");
}
