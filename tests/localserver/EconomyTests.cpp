#include "backend/FindBy.h"
#include "localserver/league/RaceRewards.h"
#include "support/EconomyRulesTest.h"

#include <csignal>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

using namespace testing;
using enum ChestState;

constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;

class EconomyRules : public EconomyRulesTest {
protected:
    int WaitOf(const std::string& chest) const {
        return FindBy(Data().ChestTypes, &SharedChestType::Name, chest)->WaitSeconds;
    }

    void ChangeData(const std::string& section, const std::string& member, Json value) {
        Json document = rules->world.DataDocument();
        document.Find(section)->Set(member, std::move(value));
        rules->world.SetData(std::move(document));
    }
};

int Granted(const User& record, RewardType type, std::string_view name) {
    int amount = 0;
    for (const BackendReward& reward : record.Rewards)
        amount += reward.Type == type && reward.TypeInfo == name ? reward.Amount : 0;
    return amount;
}

/// Counts the beginning and the end of each of the database's statements. At 0 the process is killed.
int momentsLeft = 0;

int CountMoments(sqlite3* connection, char**, const sqlite3_api_routines*) {
    const auto count = [](unsigned, void*, void*, void*) { return --momentsLeft == 0 ? raise(SIGKILL) : 0; };
    return sqlite3_trace_v2(connection, SQLITE_TRACE_STMT | SQLITE_TRACE_PROFILE, count, nullptr);
}

} // namespace

TEST_F(EconomyRules, WhatIsNotAffordedOrReachedIsRefusedAndChangesNothing) {
    NewPlayer([](Account& player) {
        player.SkillRating = 299;
        player.Balance("coins") = 160;
        player.Balance("diamonds") = 9;
        player.Balance("powerpoints") = 19;
        GiveChest(player, "raceChestHuge", OPENING, 90 * minute);
        GiveChest(player, "raceChestSmall");
        GiveChest(player, "raceChestSmall", OPENING, 1);
        GivePart(player, "PART_ENGINE", 1, 1);
        GivePart(player, "PART_GEARBOX", 15, 15);
        GivePart(player, "PART_STEERING", 1000, 1000);
        GiveKart(player, "KART_SPORT");
        player.Kart("KART_SPORT").Level = 10;
        GiveKart(player, "KART_QUAD");
        player.Kart("KART_QUAD").Level = 2;
        player.Kart("KART_FORMULA").BlueprintCount = 39;
        player.Kart("KART_ROCKET").BlueprintCount = 78;
        player.Kart("KART_HOTROD").BlueprintCount = 9;
        player.ClaimedChests = {"leagueChest0", "ftueLeagueChest1", "deeplinkReward"};
        player.Career = {{4, 0, 1}, {4, 1, 6}, {1, 3, 7}, {0, 0, 1}, {0, 1, 1}, {0, 2, 1}};
        player.Highscores = {{.Leaderboard = "Moon_Base", .Score = 600}, {.Leaderboard = "Test_Loop", .Score = 2}};
    });
    const std::pair<std::string, std::string> cases[] = {
        {"chest/start/2", "Another chest is unlocking"},
        {"chest/start/9", "no such chest"},
        {"chest/queue/2", "season pass"},
        {"chest/open/2", "still locked"},
        {"chest/open/3", "still locked"},
        {"chest/open/4", "no such chest"},
        {"chest/early/1", "Not enough diamonds"},
        {"chest/early/2", "isn't unlocking"},
        {"chest/onetime/leagueChest0/KART_KART/trophyroad", "has been claimed"},
        {"chest/onetime/leagueChest1/KART_KART/trophyroad", "hasn't been earned"},
        {"chest/onetime/leagueChest1/KART_KART/deeplink", "hasn't been earned"},
        {"chest/onetime/shopChestHuge/KART_KART/trophyroad", "hasn't been earned"},
        {"chest/onetime//KART_KART/trophyroad", "no such chest"},
        {"chest/onetime/deeplinkReward/KART_KART/deeplink", "has been claimed"},
        {"chest/onetime/careerChest1_1/KART_KART/career", "hasn't been earned"},
        {"chest/onetime/timeTrial_Moon_Base_Easy/KART_KART/timetrial", "hasn't been earned"},
        {"chest/onetime/timeTrial_Aurora_Peak_Easy/KART_KART/timetrial", "hasn't been earned"},
        {"chest/onetime/ftueLeagueChest2/KART_KART/ftue", "go into a slot"},
        {"chest/ftue/1", "has been claimed"},
        {"chest/ftue/2", "hasn't been earned"},
        {"chest/ftue/5", "hasn't been earned"},
        {"chest/ftue/next", "hasn't been earned"},
        {"chest/season/", "No season's chest"},
        {"upgrade/part/PART_TURBO", "hasn't been found"},
        {"upgrade/part/PART_ENGINE", "Not enough copies"},
        {"upgrade/part/PART_GEARBOX", "Not enough coins"},
        {"upgrade/part/video/PART_GEARBOX", "Not enough coins"},
        {"upgrade/part/PART_STEERING", "highest level"},
        {"kart/levelup/KART_KART", "Not enough powerpoints"},
        {"kart/levelup/KART_QUAD", "Not enough coins"},
        {"kart/levelup/KART_SPORT", "highest level"},
        {"kart/levelup/KART_DIRT", "locked"},
        {"kart/levelup/KART_NONE", "no such kart"},
        {"purchase/blueprint/KART_FORMULA", "Not enough diamonds"},
        {"purchase/blueprint/KART_ROCKET", "Only the last"},
        {"purchase/blueprint/KART_HOTROD", "not for sale"},
        {"purchase/coins/150", "Not enough diamonds"},
        {"purchase/coins/2147483647", "Not enough diamonds"},
        {"purchase/coins/0", "not for sale"},
        {"purchase/coins/-150", "not for sale"},
        {"career/5/0/1", "no such level"},
        {"career/4/4/1", "no such level"},
        {"career/0/-1/1", "no such level"},
        {"career/0/3/256", "no such medals"},
    };
    const Json before = Stored().Record();
    for (const auto& [path, reason] : cases) {
        const WebReply reply = rules->web.Answer(Signed("/economy/" + path));
        EXPECT_THAT(reply.status, AllOf(Ge(400), Lt(500))) << path;
        EXPECT_THAT(reply.body.substr(0, 80), HasSubstr(reason)) << path;
        EXPECT_TRUE(Stored().Record() == before) << path;
    }
}

TEST_F(EconomyRules, RacesFillTheSlotsAndNoMore) {
    NewPlayer();
    struct Race {
        int place;
        bool hasFinished;
        int chests, stars;
    };
    const Race races[] = {{5, true, 0, 1}, {5, false, 0, 1}, {2, true, 1, 1}, {3, true, 2, 0},
                          {0, true, 3, 0}, {7, true, 3, 1},  {1, true, 4, 1}, {0, true, 4, 1}};
    for (const Race& race : races) {
        const size_t before = me.Chests.size();
        RaceReward reward;
        rules->world.Transact([&](Transaction& transaction) {
            reward = RewardLeagueRace(transaction, transaction.Player(me.Id), {race.place, 8, race.hasFinished});
        });
        Send("/user/refresh");
        EXPECT_THAT(me.Chests, SizeIs(race.chests)) << &race - races;
        EXPECT_EQ(me.GetBalance("chestTokens"), race.stars) << &race - races;
        EXPECT_EQ(reward.hasChest, me.Chests.size() > before) << &race - races;
    }
    EXPECT_THAT(me.Chests,
                Each(AllOf(Field(&BackendChest::Source, "matchmaking"), Field(&BackendChest::State, CLOSED))));
}

TEST_F(EconomyRules, AChestUnlocksByTheServersClockAndGivesWhatItLists) {
    NewPlayer([](Account& player) {
        GiveChest(player, "raceChestLarge");
        GiveChest(player, "raceChestSmall");
    });
    Wait(day);
    const int wait = WaitOf("raceChestLarge");
    EXPECT_EQ(Send("/economy/chest/start/1").Chests[0].SecondsLeft, wait);
    // Neither frequent looks nor a second press change the time.
    for (int look = 0; look < 8; ++look) {
        Wait(0.25);
        Send("/economy/chest/start/1");
    }
    Wait(wait - 3);
    EXPECT_EQ(Send("/user/refresh").Chests[0].SecondsLeft, 1);
    EXPECT_FALSE(me.Chests[0].CanOpen);
    Wait(1);
    const User before = Send("/economy/chest/start/2");
    EXPECT_TRUE(before.Chests[0].CanOpen);

    Send("/economy/chest/open/1");
    EXPECT_THAT(me.Chests, ElementsAre(AllOf(Field(&BackendChest::Id, 2), Field(&BackendChest::Placement, 0))));
    for (const char* currency : {"coins", "diamonds", "powerpoints"})
        EXPECT_EQ(me.GetBalance(currency) - before.GetBalance(currency), Granted(me, RewardType::CURRENCY, currency));
    ASSERT_THAT(me.Parts, Not(IsEmpty()));
    for (const BackendPart& part : me.Parts)
        EXPECT_EQ(part.Count, Granted(me, RewardType::PART, part.Name));
    EXPECT_EQ(me.GetParts("KART_KART").size(), me.Parts.size());
    EXPECT_THAT(Send("/user/refresh").Rewards, IsEmpty());
}

TEST_F(EconomyRules, AChestThatTheBalanceHasDroppedStillOpens) {
    NewPlayer([](Account& player) { GiveChest(player, "chestOfAnOlderBalance"); });
    Send("/economy/chest/start/1");
    EXPECT_THAT(Send("/economy/chest/open/1").Rewards, Not(IsEmpty()));
}

TEST_F(EconomyRules, OpeningEarlyCostsGemsForTheTimeThatIsLeft) {
    struct Case {
        EarlyChestPurchaseSettings prices;
        int secondsLeft, gems;
    };
    const Case cases[] = {{{200, 5, 5, 10}, 12000, 20}, {{200, 5, 5, 10}, 13200, 25}, {{200, 5, 5, 10}, 1, 5},
                          {{200, 5, 5, 10}, 0, 0},      {{30, 1, 1, 10}, day, 30},    {{60, 1, 0, 0}, 1199, 2},
                          {{60, 1, 0, 0}, 1200, 3}};
    for (const Case& each : cases) {
        ChangeData("Settings", "EarlyChestPurchase", Write(each.prices));
        NewPlayer([&](Account& player) { GiveChest(player, "zestPassCoins", OPENING, each.secondsLeft); });
        const int gems = me.GetBalance("diamonds");
        EXPECT_THAT(Send("/economy/chest/early/1").Chests, IsEmpty());
        EXPECT_EQ(gems - me.GetBalance("diamonds"), each.gems) << &each - cases;
    }
}

TEST_F(EconomyRules, AQueuedChestFollowsTheOneAhead) {
    const auto queue = [&] {
        NewPlayer([](Account& player) {
            player.ZestPassActive = true;
            GiveChest(player, "raceChestHuge", OPENING, hour);
            GiveChest(player, "raceChestLarge");
            GiveChest(player, "raceChestLarge");
        });
        return Send("/economy/chest/queue/2").Chests[1];
    };
    const int wait = WaitOf("raceChestLarge");
    EXPECT_THAT(queue(), AllOf(Field(&BackendChest::State, QUEUED), Field(&BackendChest::SecondsLeft, hour + wait)));
    EXPECT_THROW(Send("/economy/chest/queue/3"), std::runtime_error);
    Wait(hour + minute);
    EXPECT_EQ(Send("/user/refresh").Chests[1].SecondsLeft, wait - minute);
    EXPECT_THROW(Send("/economy/chest/start/3"), std::runtime_error);

    queue();
    EXPECT_THAT(Send("/economy/chest/early/1").Chests[0],
                AllOf(Field(&BackendChest::State, OPENING), Field(&BackendChest::SecondsLeft, wait)));
}

TEST_F(EconomyRules, TokensRefillUpToTheirCapAndNotWhileFull) {
    NewPlayer([](Account& player) { player.Balance("zestPassFreeToken") = 130; });
    const auto after = [&](double seconds) {
        Wait(seconds);
        const BackendBalance& balance = *Send("/user/refresh").GetBalanceDef("zestPassFreeToken");
        return std::pair(balance.Amount, balance.SecondsSince);
    };
    EXPECT_THAT(after(3 * hour - 1), Pair(130, 3 * hour - 1));
    EXPECT_THAT(after(4 * hour + 1), Pair(190, hour));
    EXPECT_THAT(after(-day), Pair(190, hour));
    EXPECT_THAT(after(2 * hour), Pair(220, 0));
    EXPECT_THAT(after(10 * day + hour), Pair(300, 0));
    Change([](Account& player) { player.Balance("zestPassFreeToken") = 0; });
    EXPECT_THAT(after(hour), Pair(0, hour));
}

TEST_F(EconomyRules, UpgradesCostWhatTheGarageShows) {
    NewPlayer([](Account& player) {
        player.Balance("coins") = 2000;
        GivePart(player, "PART_ENGINE", 40, 7);
        GiveKart(player, "KART_DIRT");
    });
    Send("/economy/upgrade/part/PART_ENGINE");
    EXPECT_THAT(me.GetParts("KART_DIRT"), ElementsAre(FieldsAre("PART_ENGINE", 32, 15)));
    EXPECT_EQ(me.GetBalance("coins"), 1850);
    EXPECT_EQ(me.Cars[0].CurrentXP(), 25);
    Send("/economy/upgrade/part/PART_ENGINE");
    EXPECT_EQ(me.Cars[0].Level, 2);
    EXPECT_EQ(me.Cars[0].CurrentXP(), 25);

    // The 23 of 30 item boxes that are missing cost that share of 20 points.
    Send("/user/progress", R"({"Kart":{"Id":"KART_DIRT","COLLECT_POWERUP":7}})");
    const BackendCar kart = *Send("/economy/kart/levelup/KART_DIRT").GetBackendCar("KART_DIRT");
    EXPECT_EQ(kart.Level, 2);
    EXPECT_EQ(kart.Stats.GetLastLevelStat(PlayerCarStatType::COLLECT_POWERUP), 7);
    EXPECT_EQ(me.GetBalance("powerpoints"), 5);
    EXPECT_EQ(me.GetBalance("coins"), 1400);

    EXPECT_EQ(Send("/economy/purchase/coins/44").GetBalance("diamonds"), 48);
    EXPECT_EQ(Send("/economy/purchase/coins/1").GetBalance("diamonds"), 47);
    EXPECT_EQ(me.GetBalance("coins"), 1445);
}

TEST_F(EconomyRules, AKartIsAnnouncedOnceAndOneThatIsOwnedComesAsCoins) {
    NewPlayer([](Account& player) {
        player.SkillRating = 300;
        player.Kart("KART_FORMULA").BlueprintCount = 39;
        // As in an account from the time when one blueprint made a kart.
        player.Kart("KART_HOTROD").IsUnlocked = true;
        player.Kart("KART_HOTROD").BlueprintCount = 1;
    });
    EXPECT_THAT(me.GetCars(), ElementsAre("KART_KART"));
    EXPECT_EQ(Send("/economy/purchase/blueprint/KART_FORMULA").UnlockedCar, "KART_FORMULA");
    EXPECT_EQ(me.GetBalance("diamonds"), 40);
    EXPECT_EQ(Send("/economy/chest/onetime/leagueChest0/KART_KART/trophyroad").UnlockedCar, "KART_DIRT");
    EXPECT_EQ(Granted(me, RewardType::CAR, "KART_DIRT"), 1);
    EXPECT_EQ(Send("/economy/chest/onetime/leagueChest1/KART_KART/trophyroad").UnlockedCar, "");
    EXPECT_THAT(me.Rewards, ElementsAre(FieldsAre(RewardType::CURRENCY, "coins", "trophyroad", 1000)));
    for (const SharedCar& kart : Data().Cars)
        EXPECT_EQ(me.IsUnlocked(kart.Name), me.GetBlueprintCount(kart.Name) >= kart.BlueprintCount) << kart.Name;
    EXPECT_THAT(me.GetCars(), UnorderedElementsAre("KART_KART", "KART_HOTROD", "KART_DIRT", "KART_FORMULA"));
}

TEST_F(EconomyRules, TheFirstCupsChestsWaitInSlotsAndOnlyTheLastEndsIt) {
    NewPlayer([](Account& player) { player.Balance("coins") = 0; });
    for (int number = 1; number <= 4; ++number) {
        EXPECT_LT(me.SkillRating, Data().Rank.FtueEndRank);
        Send(fmt::format("/economy/career/4/{}/1", number - 1));
        const std::string claim = number % 2 == 0 ? "next" : std::to_string(number);
        const BackendChest chest = Send("/economy/chest/ftue/" + claim).Chests.at(0);
        EXPECT_TRUE(chest.State == CLOSED && chest.Source == "matchmaking" && me.Rewards.empty());
        Send(fmt::format("/economy/chest/start/{}", chest.Id));
        Wait(minute);
        Send(fmt::format("/economy/chest/open/{}", chest.Id));
        EXPECT_EQ(me.CharacterPieces.size(), number >= 2);
        if (number == 1)
            Send("/economy/upgrade/part/" + me.Parts.at(0).Name);
    }
    EXPECT_EQ(me.SkillRating, Data().Rank.FtueEndRank);
}

TEST_F(EconomyRules, MedalsAndTimesEarnTheirChests) {
    NewPlayer();
    rules->world.balance.Claims = {{.Chest = "careerChest1_2", .Source = "career", .Levels = {0, 2}, .Medals = 5},
                                   {.Chest = "questChest", .Source = "timetrial", .Track = "Moon_Base", .Seconds = 60}};
    const auto claims = [&](std::string_view chest, std::string_view source) {
        const std::string path = fmt::format("/economy/chest/onetime/{}/KART_KART/{}", chest, source);
        return rules->web.Answer(Signed(path)).status == 200;
    };
    for (const char* level : {"0/0/3", "0/2/1", "1/1/7", "0/0/5", "0/2/249"}) {
        Send(std::string("/economy/career/") + level);
        EXPECT_FALSE(claims("careerChest1_2", "career")) << level;
    }
    Send("/economy/career/0/1/1");
    EXPECT_TRUE(claims("careerChest1_2", "career"));

    for (const float seconds : {60.0f, 59.99f}) {
        Change([&](Account& player) { player.Highscores = {{.Leaderboard = "Moon_Base", .Score = seconds}}; });
        EXPECT_EQ(claims("questChest", "timetrial"), seconds < 60);
    }
}

TEST_F(EconomyRules, ASeasonsEndSetsTheBestBackAndLeavesAChest) {
    NewPlayer([](Account& player) { player.SkillRating = 4600; });
    const DateTime first = FirstDay().Date();
    const int length = Data().Seasons.SeasonInterval * day;
    Wait((first.AddSeconds(length - 1) - FirstDay()).TotalSeconds());
    EXPECT_EQ(Fetch("/user/season/previous/").Get<int>("Season"), 1);
    EXPECT_EQ(Send("/user/refresh").PendingSeasonChest, "");

    Wait(1);
    EXPECT_EQ(Fetch("/user/season/previous/")["Ended"].AsText(), first.AddSeconds(length).Iso());
    EXPECT_EQ(Fetch("/user/season/lastreset/").Text(),
              R"({"SeasonId":1,"InitialRank":4600,"ResetedRank":3600,"SeasonNumber":2})");
    EXPECT_EQ(Send("/user/refresh").SkillRating, 3600);

    // The unclaimed chest isn't lost, and the seasons that pass in absence bring none.
    Wait(3 * length);
    EXPECT_EQ(Fetch("/user/season/previous/").Get<int>("Season"), 5);
    EXPECT_EQ(Send("/user/refresh").PendingSeasonChest, "seasonChest3");
    EXPECT_EQ(Send("/economy/chest/season/").PendingSeasonChest, "seasonChest2");
    EXPECT_EQ(Send("/economy/chest/season/").PendingSeasonChest, "");
    EXPECT_THAT(me.Rewards, Not(IsEmpty()));
}

TEST_F(EconomyRules, WhoStaysAwayIsSetBackInTheRankingAndGainsNothingByBeingLookedAt) {
    NewPlayer([](Account& player) { player.SkillRating = 5000; });
    const int absent = me.Id;
    const int length = Data().Seasons.SeasonInterval * day;
    Wait(length);
    NewPlayer([](Account& player) { player.SkillRating = 3700; });
    const std::vector<Json> ranking = Fetch("/highscore/rank/list?start=0&count=9")["scores"].Items();
    EXPECT_EQ(ranking.at(0).Get<int>("Id"), me.Id);
    EXPECT_EQ(ranking.at(1).Get<int>("SkillRating"), 3600);

    for (int season = 0; season < 2; ++season, Wait(length))
        EXPECT_EQ(Fetch("/user/profile/" + std::to_string(absent)).Get<int>("SkillRating"), 3600);
    me.Id = absent;
    Change([](Account& player) {
        EXPECT_EQ(player.PendingSeasonChest, "seasonChest3");
        EXPECT_THAT(player.hidden.seasonChestsOwed, IsEmpty());
    });
}

TEST_F(EconomyRules, KilledAtAnyMomentOfAClaimItPaysOnceAndLosesNothing) {
    const auto isKilledDuring = [&](const WebRequest& request, int moment) {
        rules.reset();
        const pid_t server = fork();
        if (server == 0) {
            sqlite3_auto_extension(reinterpret_cast<void (*)()>(CountMoments));
            StartServer();
            momentsLeft = moment;
            _exit(rules->web.Answer(request).status == 200 ? 0 : 1);
        }
        int status = 0;
        waitpid(server, &status, 0);
        StartServer();
        return WIFSIGNALED(status);
    };
    const auto goodsOf = [](const User& record) {
        return std::tuple(record.GetBalance("diamonds"), record.GetBalance("coins"), int(record.Chests.size()));
    };
    const std::tuple unpaid(50, 500, 1), paid(43, 800, 0);

    std::vector<std::tuple<int, int, int>> found;
    for (bool wasKilled = true; wasKilled;) {
        NewPlayer([](Account& player) { GiveChest(player, "zestPassCoins", OPENING, hour); });
        const WebRequest claim = Signed("/economy/chest/early/1");
        wasKilled = isKilledDuring(claim, int(found.size()) + 1);
        found.push_back(goodsOf(Stored()));

        // The game has had no reply, and sends it again.
        EXPECT_EQ(Granted(RecordIn(rules->web.Answer(claim)), RewardType::CURRENCY, "coins"), 300);
        EXPECT_EQ(goodsOf(Stored()), paid) << "killed at moment " << found.size();
    }
    EXPECT_THAT(found, AllOf(Each(AnyOf(unpaid, paid)), Contains(unpaid).Times(Gt(5)), Contains(paid).Times(Gt(1))));
}
