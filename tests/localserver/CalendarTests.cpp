#include "support/EconomyRulesTest.h"

#include <set>

namespace {

using namespace testing;

constexpr int day = 86400;

class CalendarRules : public EconomyRulesTest {
protected:
    int SeasonAfter(double seconds) {
        Wait(seconds);
        Send("/user/refresh");
        return rules->world.CurrentSeason().number;
    }
};

} // namespace

TEST_F(CalendarRules, ThroughThreeYearsNothingIsMissing) {
    NewPlayer();
    Json document = rules->world.DataDocument();
    document.Find("Links")->Set("Eula", "https://example.org/terms");
    rules->world.SetData(std::move(document));

    std::set<std::string> partiesSeen, passesSeen;
    int partyDays = 0, eventDays = 0;
    for (int number = 0; number < 3 * 365; ++number, Wait(day)) {
        const auto data = Read<SharedData>(Json::ParseOrThrow(rules->web.Answer({"GET", "/shared"}).body));
        const DateTime now = rules->world.clock.Now();
        SCOPED_TRACE(now.Iso());
        const int season = number / data.Seasons.SeasonInterval + 1;
        ASSERT_THAT(data.ZestPassData.Passes, ElementsAre(Field(&SharedZestPassSeason::Season, season),
                                                          Field(&SharedZestPassSeason::Season, season + 1)));
        for (const SharedZestPassSeason& pass : data.ZestPassData.Passes)
            ASSERT_THAT(pass.Rewards, SizeIs(30));
        passesSeen.insert(data.ZestPassData.Passes[0].Name);

        ASSERT_THAT(data.PartySettings.Parties, SizeIs(Ge(4)));
        for (DateTime previous = now; const Party& party : data.PartySettings.Parties) {
            ASSERT_GT(party.EndDate, now);
            ASSERT_LE((party.StartDate - previous).TotalDays(), 14);
            previous = party.StartDate;
            partiesSeen.insert(party.Id);
        }
        partyDays += data.PartySettings.Parties[0].StartDate <= now;
        for (const SharedSpecialEvent& event : data.SpecialEvents.Events) {
            ASSERT_GT(DateTime::Parse(event.EndDate), now);
            eventDays += DateTime::Parse(event.StartDate) <= now;
        }
        ASSERT_TRUE(data.Links.Find("Eula"));
    }
    EXPECT_THAT(passesSeen, SizeIs(3));
    EXPECT_THAT(partiesSeen, SizeIs(AllOf(Ge(78), Le(84))));
    EXPECT_THAT(partyDays, AllOf(Ge(230), Le(240)));
    EXPECT_EQ(eventDays, 3 * 2 * 14);
}

TEST_F(CalendarRules, AClockThatWasWrongEndsNoSeasonTwiceAndHoldsUpNone) {
    const double season = 28 * day, year = 13 * season;
    // Ahead when the server was first used.
    rules->world.clock.Advance(year);
    NewPlayer([](Account& player) { player.SkillRating = 5000; });
    EXPECT_EQ(SeasonAfter(-year), 1);
    EXPECT_EQ(SeasonAfter(season), 2);
    EXPECT_EQ(std::exchange(me.SkillRating, 0), 3600);

    const auto resets = [&] { return Stored().hidden.lastReset->season; };
    // Ahead later on.
    SeasonAfter(year);
    EXPECT_EQ(resets(), 15);
    SeasonAfter(-year);
    EXPECT_EQ(resets(), 2);
    SeasonAfter(season);
    EXPECT_EQ(resets(), 3);
    // The time was lost for a moment.
    const double sinceThen = (rules->world.clock.Now() - DateTime::FromCalendar({1970})).TotalSeconds();
    SeasonAfter(-sinceThen);
    SeasonAfter(sinceThen + season);
    EXPECT_EQ(resets(), 4);
}

TEST_F(CalendarRules, CapsAndRatesOfBalancesReachThoseWhoPlayAlready) {
    NewPlayer([](Account& player) {
        std::erase_if(player.Balances, [](const BackendBalance& each) { return each.Name == "questRerollToken"; });
        player.Balance("extraChestToken") = 0;
    });
    for (BackendBalance& balance : rules->world.newPlayer.Balances)
        if (balance.Name == "extraChestToken")
            balance.HoursPerUnit = 1;
    Wait(3 * 3600);
    EXPECT_EQ(Send("/user/refresh").GetBalance("extraChestToken"), 3);
    EXPECT_EQ(me.GetBalance("questRerollToken"), 1);
}
