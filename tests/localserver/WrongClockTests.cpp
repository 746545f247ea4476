#include "support/EconomyRulesTest.h"

namespace {

using namespace testing;

constexpr int hour = 3600, day = 24 * hour;

/// A player who has begun all that ends with a day, a week, a party or a season, and one visit with a wrong clock.
class WrongClock : public EconomyRulesTest {
protected:
    // The server's first day.
    WrongClock() { NewPlayer(); }

    static QuestData::QuestSlot Quest(const std::string& id, int progress, int target) {
        return {.QuestId = id, .Progress = progress, .TargetProgress = target};
    }

    void NewOwner() {
        NewPlayer([](Account& player) {
            player.SkillRating = 5000;
            player.Balance("coins") = 3000;
        });
        Fetch("/economy/dailyreward/status");
        Send("/economy/dailyreward/claim/0");
        Send("/clan/create", R"({"Name":"Comets","Location":"GLO","Badge":null,"Emblem":[1,2,3],"Description":"",
                                 "MinRank":0,"Type":0})");
        Wait(day);
        Login();
        ClaimSeasonsEnd();
        Change([](Account& player) {
            player.ZestPassActive = true;
            player.Balance("zestPassToken") = 100;
            player.QuestData.Quests[0][0] = Quest("X_LAPS", 9, 9);
            player.QuestData.Quests[0][1] = Quest("X_WINS", 1, 2);
            player.QuestData.Quests[1][0] = Quest("WEEKLY_X_LAPS", 69, 70);
            if (player.PartyProgress)
                player.QuestData.Quests[2].at(0).Progress = 2;
            GiveChest(player, "raceChestSmall", ChestState::OPENING, hour);
        });
        Send(fmt::format("/economy/chest/zestpass/{}/free/0/KART_KART", rules->world.CurrentSeason().number));
        RaceForTheTeam(2);
        Fetch("/economy/dailydeal/currentdeals");
        Send("/economy/rotatingpart/0");
    }

    void RaceForTheTeam(int races) {
        Send("/user/quest", Write(QuestRequest{{}, {{"CLAN_FINISH_X_RACES", races}}}).Text());
    }

    /// What must be there again just as it was.
    std::string Belongings() {
        const Json team = Fetch("/user/refresh")["User"]["Clan"]["QuestData"]["QuestProgresses"];
        QuestData quests = Send("/user/refresh").QuestData;
        // The visit claims this one.
        quests.Quests[0].erase(quests.Quests[0].begin());
        return fmt::format("season {}\npass {}\nquests {}\nparty {}\ncalendar {}\nteam {}\ndeals {}",
                           Fetch("/user/season/previous").Text(), me.ZestPassActive, Write(quests).Text(),
                           me.PartyProgress ? Write(*me.PartyProgress).Text() : "",
                           Fetch("/economy/dailyreward/status").Text(), team.Text(),
                           Fetch("/economy/dailydeal/currentdeals").Text());
    }

    void Visit() {
        Login();
        Fetch("/economy/dailydeal/currentdeals");
        Fetch("/economy/dailyreward/status");
        Send("/user/quest/claim/0/KART_KART");
        RaceForTheTeam(1);
    }

    /// Gives how many chests there were, for the player and for the team.
    std::pair<int, int> ClaimSeasonsEnd() {
        std::pair<int, int> count;
        for (; !Send("/user/refresh").PendingSeasonChest.empty(); ++count.first)
            Send("/economy/chest/season/");
        for (; rules->web.Answer(Signed("/economy/chest/teamSeason")).status == 200;)
            ++count.second;
        return count;
    }
};

} // namespace

TEST_F(WrongClock, TakesNothingThatIsOwnedPaidForOrDue) {
    // In a party; a day before the season's end, and on the first day of the next one; months later.
    for (const char* date :
         {"2027-03-19T12:00:00Z", "2027-04-05T12:00:00Z", "2027-04-06T12:00:00Z", "2027-08-20T12:00:00Z"})
        for (const int days : {1, 30, 365, -1, -30, -365}) {
            SCOPED_TRACE(fmt::format("{}, {} days ahead", date, days));
            GoTo(date);
            NewOwner();
            const std::string before = Belongings();
            const User owned = me;
            Wait(days * double(day));
            Visit();
            const std::pair<int, int> early = ClaimSeasonsEnd();
            const int trophies = me.SkillRating;
            Race(0);
            const int gained = me.SkillRating - trophies;
            Wait(-days * double(day));

            Login();
            EXPECT_EQ(Belongings(), before);
            EXPECT_EQ(me.SkillRating, owned.SkillRating + gained);
            // A race without the pass or for an event's coins goes by an allowance.
            for (const BackendBalance& balance : owned.Balances)
                if (balance.Name != "zestPassFreeToken" && balance.Name != "leagueEventToken")
                    EXPECT_GE(me.GetBalance(balance.Name), balance.Amount) << balance.Name;
            EXPECT_LE(me.Chests.at(0).SecondsLeft, hour);

            Wait(8 * hour);
            EXPECT_FALSE(Send("/user/refresh").QuestData.Quests[0][0].Claimed);

            // The season's real end brings its chests, if the false one didn't.
            Wait(28.0 * day);
            Login();
            const std::pair<int, int> late = ClaimSeasonsEnd();
            EXPECT_EQ(early.first + late.first, 1);
            EXPECT_EQ(early.second + late.second, 1);
            EXPECT_FALSE(me.ZestPassActive);
            EXPECT_THAT(me.SkillRating, AllOf(Ge(3600), Le(3600 + gained)));
        }
}

TEST_F(WrongClock, KeepsThePassThatWasBoughtMeanwhile) {
    const auto buy = [](Account& player) { player.ZestPassActive = true; };
    for (const bool hadOne : {false, true}) {
        NewPlayer();
        if (hadOne)
            Change(buy);
        Wait(30.0 * day);
        EXPECT_FALSE(Send("/user/refresh").ZestPassActive);
        Change(buy);
        Wait(-30.0 * day);
        EXPECT_TRUE(Send("/user/refresh").ZestPassActive);
        // Who had paid for this season already has the next one's.
        Wait(28.0 * day);
        EXPECT_EQ(Send("/user/refresh").ZestPassActive, hadOne);
        Wait(28.0 * day);
        EXPECT_FALSE(Send("/user/refresh").ZestPassActive);
    }
}
