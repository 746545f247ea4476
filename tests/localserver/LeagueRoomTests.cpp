#include "engine/describe/Description.h"
#include "localserver/RoomRulesTest.h"
#include "localserver/league/RaceRewards.h"
#include "localserver/rooms/LeagueRoom.h"
#include "localserver/store/Transaction.h"
#include "support/Goods.h"

#include <map>
#include <set>

namespace {

using namespace testing;

class LeagueRules : public RoomRulesTest {
protected:
    RoomPeer& Search(const Account& player, const std::string& queue = "Ranked") {
        return Connect(ServicePort::Matchmaking,
                       RoomPeer::JoinCommand(player, "own", Json::Object(), Json::Object({{"Queue", queue}})));
    }

    static const Json& GameOf(RoomPeer& search) { return search.Read().notice["Matchmaking"]["Game"]; }

    std::string Match(const std::vector<Account>& players) {
        for (const Account& player : players)
            Search(player);
        Wait(2);
        return GameOf(peers.back())["Room"].AsText();
    }

    std::vector<RoomPeer*> Race(const std::vector<Account>& players) {
        const std::string room = Match(players);
        std::vector<RoomPeer*> racers;
        for (const Account& player : players)
            racers.push_back(&Join(player, room));
        Wait(LeagueRoom::secondsOfLineUp);
        for (RoomPeer* racer : racers)
            racer->Tell(racer->id, "isReady", true);
        Wait(secondsToStart);
        return racers;
    }

    /// The intro and the countdown.
    static constexpr int secondsToStart = 10;

    /// One member of each entry, in the order of the places.
    static std::vector<int> Results(RoomPeer& peer, std::string_view member) {
        std::vector<int> values;
        if (const Json* results = peer.Read().roomData.Find("Results"))
            for (const Json& entry : results->Items())
                values.push_back(entry.Get<int>(member));
        return values;
    }
};

} // namespace

TEST_F(LeagueRules, APlayerAloneRacesFiveBotsOfTheLeagueAndWinsTrophies) {
    const Account player = NewPlayer(4600);
    RoomPeer& search = Search(player);
    Wait(2);
    EXPECT_EQ(GameOf(search)["Server"]["Host"].AsText(), "192.0.2.1");
    RoomPeer& me = Join(player, GameOf(search)["Room"].AsText());
    EXPECT_EQ(me.masterId, me.id);
    EXPECT_EQ(me.roomData["queue"].AsText(), "Ranked");
    Wait(LeagueRoom::secondsOfLineUp);
    EXPECT_EQ(me.roomData["spawnOrder"].Size(), 6);
    EXPECT_EQ(me.roomData.Get<size_t>("max_players"), me.members.size());

    const std::vector<MemberId> bots = me.Bots();
    std::set<std::string> namesAndKarts;
    for (const MemberId bot : bots) {
        const Json& user = me.members[bot].data["User"];
        namesAndKarts.insert({user["Username"].AsText(), user["UserData"]["KART"]["KART"].AsText()});
        EXPECT_EQ(user["UserData"]["BOT"]["ID"].AsText(), "ELITE_BOT");
        EXPECT_GE(user["UserData"]["BOT"].Get<int>("averageRank"), 4500);
    }
    ASSERT_EQ(namesAndKarts.size(), 10);

    EXPECT_FALSE(me.roomData.Has("startTime"));
    me.Tell(me.id, "isReady", true);
    EXPECT_NEAR(me.Read().roomData["startTime"].AsDouble(), rules.world.clock.Seconds() + 10, 2);

    Wait(secondsToStart);
    me.Tell(bots[2], "TotalTime", 80.0);
    me.Tell(me.id, "TotalTime", 81.0);
    EXPECT_THAT(Results(me, "ClientID"), IsEmpty());
    Wait(3);
    EXPECT_THAT(Results(me, "ClientID"), ElementsAre(bots[2], me.id, _, _, _, _));
    EXPECT_THAT(Results(me, "TotalTime"), ElementsAre(80, 81, Gt(81), Gt(81), Gt(81), Gt(81)));
    EXPECT_THAT(Results(me, "DeltaSkillRating"), ElementsAre(0, 18, 0, 0, 0, 0));

    me.Leave();
    Wait(0);
    EXPECT_EQ(Stored(player).SkillRating, 4618);
    EXPECT_GT(Stored(player).BotDifficulty, player.BotDifficulty);
    EXPECT_EQ(rules.gameRooms.Count(), 0);
}

TEST_F(LeagueRules, BotsDriveBetweenTheOwnLeagueAndTheHighestAsHardAsThePlayersResultsAsk) {
    const SharedLeagueBot own = rules.world.Data().Leagues.at(1).Bots.at(0),
                          best = rules.world.Data().Leagues.back().Bots.at(0);
    const auto driverFor = [&](float difficulty) {
        const Account player = NewPlayer(200);
        rules.world.Transact(
            [&](Transaction& transaction) { transaction.Player(player.Id).BotDifficulty = difficulty; });
        RoomPeer& me = Join(player, Match({player}));
        Wait(LeagueRoom::secondsOfLineUp);
        return Read<SharedLeagueBot>(me.members[me.Bots().at(0)].data["User"]["UserData"]["BOT"]);
    };
    EXPECT_FLOAT_EQ(driverFor(0).speedMultiplier, own.speedMultiplier);
    EXPECT_FLOAT_EQ(driverFor(0).Difficulty.atStartRank, own.Difficulty.atStartRank);
    EXPECT_FLOAT_EQ(driverFor(0.5f).speedMultiplier, (own.speedMultiplier + best.speedMultiplier) / 2);
    EXPECT_FLOAT_EQ(driverFor(1).speedMultiplier, best.speedMultiplier);
    EXPECT_FLOAT_EQ(driverFor(1).Difficulty.atStartRank, best.Difficulty.atEndRank);
}

TEST_F(LeagueRules, AFinishBeforeTheStartIsNoneAndATimeCannotBeFarBelowTheServersOwn) {
    const std::vector<Account> players = {NewPlayer(4600), NewPlayer(4600)};
    const std::string room = Match(players);
    RoomPeer &honest = Join(players[0], room), &forger = Join(players[1], room);
    Wait(LeagueRoom::secondsOfLineUp);
    for (RoomPeer* racer : {&honest, &forger})
        racer->Tell(racer->id, "isReady", true);
    forger.Tell(forger.id, "TotalTime", 5.0);
    Wait(secondsToStart + 60);
    EXPECT_THAT(Results(honest, "ClientID"), IsEmpty());
    honest.Tell(honest.id, "TotalTime", 59.0);
    forger.Tell(forger.id, "TotalTime", 6.0);
    Wait(3);
    EXPECT_THAT(Results(honest, "ClientID"), ElementsAre(honest.id, forger.id, _, _, _, _));
}

TEST_F(LeagueRules, TheResultsTellWhoGotAChest) {
    const Account full = NewPlayer(), empty = NewPlayer();
    rules.world.Transact([&](Transaction& transaction) {
        for (int slot = 0; slot < 4; ++slot)
            GiveChest(transaction.Player(full.Id), "raceChestSmall");
    });
    const std::vector<RoomPeer*> racers = Race({full, empty});
    racers[0]->Tell(racers[0]->id, "TotalTime", 50.0);
    racers[1]->Tell(racers[1]->id, "TotalTime", 51.0);
    Wait(RaceRoom::secondsForBotsToFinish);
    const auto& results = racers[0]->Read().roomData["Results"].Items();
    EXPECT_TRUE(results[0]["HasChest"] == Json(false) && results[1]["HasChest"] == Json(true));
    EXPECT_THAT(Stored(full).Chests, SizeIs(4));
    EXPECT_THAT(Stored(empty).Chests, SizeIs(1));
}

TEST_F(LeagueRules, BotsThatNobodyWaitsForKeepTheGapsThatTheyHad) {
    RoomPeer& me = *Race({NewPlayer()}).at(0);
    const std::vector<MemberId> bots = me.Bots();
    // The seconds at which each passes the starting line and three checkpoints; after the last it heads for number 0.
    const int targets[] = {1, 2, 3, 0};
    const std::map<MemberId, std::vector<int>> passes = {{me.id, {1, 10, 20, 30}},  {bots[0], {1, 11}},
                                                         {bots[1], {1, 15, 28}},    {bots[2], {1, 13, 26, 39}},
                                                         {bots[3], {1, 9, 22, 35}}, {bots[4], {}}};
    for (int second = 1; second <= 40; ++second) {
        Wait(1);
        for (const auto& [id, seconds] : passes)
            if (const auto pass = std::ranges::find(seconds, second); pass != seconds.end())
                me.Tell(id, "TargetCheckPoint", targets[pass - seconds.begin()]);
    }
    me.Tell(me.id, "TotalTime", 40.0);
    Wait(RaceRoom::secondsForBotsToFinish);
    EXPECT_THAT(Results(me, "ClientID"), ElementsAre(me.id, bots[3], bots[2], bots[1], bots[0], bots[4]));
    EXPECT_THAT(Results(me, "TotalTime"),
                ElementsAre(40, AnyOf(45, 46), AnyOf(49, 50), AnyOf(53, 54), AnyOf(63, 64), Gt(80)));
}

TEST_F(LeagueRules, TheRaceGoesOnWithoutItsMasterWhoCountsAsLast) {
    const Account first = NewPlayer(4600), second = NewPlayer(4600);
    const std::vector<RoomPeer*> racers = Race({first, second});
    RoomPeer& heir = *racers[1];
    const MemberId bot = heir.Bots().at(0);
    heir.Tell(bot, "TotalTime", 1.0);
    racers[0]->Leave();
    EXPECT_EQ(Stored(first).SkillRating, 4570);
    EXPECT_EQ(heir.Read().masterId, heir.id);

    heir.Tell(bot, "TotalTime", 95.0);
    heir.Tell(heir.id, "TotalTime", 90.0);
    Wait(3);
    EXPECT_THAT(Results(heir, "ClientID"), ElementsAre(heir.id, bot, _, _, _, racers[0]->id));
    EXPECT_THAT(Results(heir, "DeltaSkillRating"), ElementsAre(30, 0, 0, 0, 0, -30));
    EXPECT_EQ(Results(heir, "TotalTime").back(), -1);
    EXPECT_EQ(Stored(first).SkillRating, 4570);
}

TEST_F(LeagueRules, WhoHasFinishedMayLeaveAndWhoDawdlesIsCutOff) {
    const Account quick = NewPlayer(4600), slow = NewPlayer(4600);
    const std::vector<RoomPeer*> racers = Race({quick, slow});
    Wait(100);
    racers[0]->Tell(racers[0]->id, "TotalTime", 100.0);
    racers[0]->Leave();
    racers[1]->Tell(racers[1]->id, "TotalTime", 0);
    Wait(20);
    EXPECT_THAT(Results(*racers[1], "Placement"), IsEmpty());
    Wait(5);
    EXPECT_THAT(Results(*racers[1], "Placement"), ElementsAre(1, 6, 6, 6, 6, 6));
    EXPECT_EQ(Stored(quick).SkillRating, 4630);
    EXPECT_EQ(Stored(slow).SkillRating, 4570);
}

TEST_F(LeagueRules, AFinishCountsAsItWasDrivenThoughTheServerStoodStill) {
    const std::vector<RoomPeer*> racers = Race({NewPlayer(), NewPlayer()});
    Wait(95);
    racers[0]->Tell(racers[0]->id, "TotalTime", 95.0);
    rules.world.clock.Advance(30);
    rules.Update();
    // Read only now.
    racers[1]->Tell(racers[1]->id, "TotalTime", 99.0);
    Wait(RaceRoom::secondsForBotsToFinish);
    EXPECT_THAT(Results(*racers[1], "ClientID"), ElementsAre(racers[0]->id, racers[1]->id, _, _, _, _));
    EXPECT_THAT(Results(*racers[1], "TotalTime"), ElementsAre(95, 99, Gt(99), Gt(99), Gt(99), Gt(99)));
}

TEST_F(LeagueRules, AFinishPaysThoughThePlayerHasLeftWhileTheServerStoodStill) {
    const Account player = NewPlayer(4600);
    RoomPeer& me = *Race({player}).front();
    Wait(95);
    rules.world.clock.Advance(45);
    me.Tell(me.id, "TotalTime", 96.0);
    me.Leave();
    Wait(0);
    EXPECT_GT(Stored(player).SkillRating, 4600);
}

TEST_F(LeagueRules, AnImpossibleFinishHurriesNobody) {
    const std::vector<RoomPeer*> racers = Race({NewPlayer(4600), NewPlayer(4600)});
    Wait(1);
    racers[0]->Tell(racers[0]->id, "TotalTime", 1.0);
    Wait(90);
    EXPECT_THAT(Results(*racers[1], "Placement"), IsEmpty());
    racers[1]->Tell(racers[1]->id, "TotalTime", 91.0);
    Wait(3);
    EXPECT_THAT(Results(*racers[1], "ClientID"), ElementsAre(racers[0]->id, racers[1]->id, _, _, _, _));
}

TEST_F(LeagueRules, AFinishOfOneWhoWasSeenFarBehindCutsNobodyOff) {
    const std::vector<RoomPeer*> racers = Race({NewPlayer(), NewPlayer()});
    RoomPeer &forger = *racers[0], &slow = *racers[1];
    for (int checkpoint = 1; checkpoint <= 13; ++checkpoint) {
        slow.Tell(slow.id, "TargetCheckPoint", checkpoint);
        Wait(10);
        if (checkpoint == 9)
            forger.Tell(forger.id, "TotalTime", 90.0);
    }
    EXPECT_THAT(Results(slow, "ClientID"), IsEmpty());
    slow.Tell(slow.id, "TotalTime", 130.0);
    Wait(RaceRoom::secondsForBotsToFinish);
    EXPECT_THAT(Results(slow, "ClientID"), ElementsAre(forger.id, slow.id, _, _, _, _));
    EXPECT_THAT(Results(slow, "TotalTime"), ElementsAre(90, 130, Gt(130), Gt(130), Gt(130), Gt(130)));
}

TEST(SplitTimes, TellWhoHasBeenWhereAnotherHas) {
    // Where the karts were last seen when they are told to have passed the start, three checkpoints and the finish.
    constexpr float person[] = {240, 500, 800, 1100, 1400};
    const struct {
        std::vector<float> places;
        double secondsSince;
        bool hasDriven;
    } others[] = {
        {{240, 520, 780, 1100, 1380}, 0.1, true},  {{0, 500, 800, 1100, 1400}, 0.1, true},
        {{240, 500, 800, 1100}, 0.1, false},       {{240, 240, 240, 240, 240}, 0.1, false},
        {{240, 500, 800, 1100, 1300}, 0.1, false}, {{240, 400, 700, 1000, 1300}, 3, true},
        {{240, 240, 240, 240, 240}, 100, false},
    };
    const auto drive = [](std::span<const float> places, double secondsSince) {
        SplitTimes splits;
        for (int count = 1; const float place : places) {
            splits.MoveTo({place, 0, 0}, 1000 * count);
            const Json told = Json::Object({{"TargetCheckPoint", count}, {"LapsCompleted", 0}});
            splits.Follow(told, 1000 * count++ + secondsSince);
        }
        return splits;
    };
    for (const auto& [places, secondsSince, hasDriven] : others)
        EXPECT_EQ(drive(places, secondsSince).HasDrivenAsFarAs(drive(person, 0)), hasDriven)
            << testing::PrintToString(places);
}

TEST(SplitTimes, TellAKartThatDrivesFromOneThatIsPutWhereItsGameLikes) {
    constexpr float speed = 40, step = 0.05f;
    for (const float told : {speed, 0.0f}) {
        SplitTimes splits;
        Vec3 place;
        double now = 1000;
        const auto drive = [&](float metres, double passed = step) {
            place.x += metres;
            now += passed;
            const bool drives = splits.DrivesTo(place, told, now);
            splits.MoveTo(place, now);
            return drives;
        };
        for (int count = 0; count < 150; ++count)
            drive(speed * step);
        EXPECT_EQ(drive(speed * step), told == speed);
        // After a stall the first of its states tells where it was then.
        constexpr float stall = 3;
        drive(0, stall);
        for (float late = step; late < stall; late += step)
            drive(speed * step, 0);
        EXPECT_EQ(drive(speed * step), told == speed);
        // Who is put back on the road is soon seen there.
        drive(-300);
        for (int count = 0; count < 20; ++count)
            drive(0);
        EXPECT_TRUE(drive(0));
    }
}

TEST_F(LeagueRules, NoTrackComesTwiceRunning) {
    const Account player = NewPlayer();
    std::string last;
    for (int race = 0; race < 8; ++race) {
        const std::string room = Match({player}), track = GameOf(peers.back())["Scene"].AsText();
        EXPECT_NE(track, last);
        last = track;
        RoomPeer& racer = Join(player, room);
        Wait(LeagueRoom::secondsOfLineUp);
        racer.Leave();
    }
}

TEST_F(LeagueRules, NobodyWaitsLongForOneWhoNeverComesOrNeverLoads) {
    const Account present = NewPlayer(), absent = NewPlayer(4600);
    const std::string room = Match({present, absent});
    RoomPeer& me = Join(present, room);
    EXPECT_TRUE(Join(NewPlayer(), room).IsClosed());
    EXPECT_FALSE(me.roomData.Has("spawnOrder"));
    Wait(10);
    EXPECT_EQ(me.Bots().size(), 5);
    EXPECT_EQ(Join(absent, room).notice["Reason"].AsText(), "RACE_ACTIVE");
    Wait(LeagueRoom::secondsOfLineUp);
    Wait(15);
    EXPECT_TRUE(me.roomData.Has("startTime"));

    me.Leave();
    EXPECT_TRUE(Join(absent, room).IsClosed());
    EXPECT_EQ(Stored(absent).SkillRating, 4600);
}

TEST_F(LeagueRules, AFullGroupStartsAtOnceAndACancelledSearchIsForgotten) {
    Search(NewPlayer()).Leave();
    for (int i = 0; i < 6; ++i)
        Search(NewPlayer());
    EXPECT_EQ(peers.back().notice["Matchmaking"]["Clients"].Size(), 6);
    EXPECT_TRUE(peers.front().Read().notice.IsNull());
    EXPECT_TRUE(Search(NewPlayer()).notice.IsNull());
    Wait(2);
    Wait(10);
    EXPECT_EQ(rules.gameRooms.Count() + rules.matchmaker.SearchCount(), 0);
}

TEST_F(LeagueRules, APartyRacesByItsOwnRulesWhileItRuns) {
    const Account player = NewPlayer();
    Wait(0);
    const Party party = rules.world.Data().PartySettings.Parties.at(1);
    ASSERT_EQ(party.Id, "ROCKET_RUSH_85");
    rules.world.clock.Advance((party.StartDate - rules.world.clock.Now()).TotalSeconds() + 60);
    EXPECT_TRUE(Search(player, "NO_SUCH_PARTY").IsClosed());
    RoomPeer& search = Search(player, party.Id);
    Wait(2);
    RoomPeer& me = Join(player, GameOf(search)["Room"].AsText());
    EXPECT_EQ(me.roomData["queue"].AsText(), party.Id);
    EXPECT_EQ(me.members[me.Bots().at(0)].data["User"]["UserData"]["KART"]["KART"].AsText(), "KART_ROCKET");
    Wait(LeagueRoom::secondsOfLineUp);
    me.Tell(me.id, "isReady", true);
    Wait(secondsToStart);
    me.Tell(me.id, "TotalTime", 60.0);
    Wait(3);
    EXPECT_THAT(Results(me, "DeltaSkillRating"), AllOf(SizeIs(6), Each(0)));
    EXPECT_EQ(Stored(player).PartyProgress->LivesLeft, 3);

    // A race that is left costs a life, and without one there is no other.
    for (int lives = 2; lives >= 0; --lives) {
        RoomPeer& another = Search(player, party.Id);
        Wait(2);
        RoomPeer& racer = Join(player, GameOf(another)["Room"].AsText());
        Wait(LeagueRoom::secondsOfLineUp);
        racer.Leave();
        EXPECT_EQ(Stored(player).PartyProgress->LivesLeft, lives);
    }
    EXPECT_TRUE(Search(player, party.Id).IsClosed());
    EXPECT_FALSE(Search(player).IsClosed());
}

TEST_F(LeagueRules, RewardsFollowPlaceRivalsAndResults) {
    struct Case {
        int trophies;
        float difficulty;
        RaceOutcome outcome;
        int won;
        float newDifficulty;
    };
    const Case cases[] = {
        {0, 0, {0, 6, true}, 30, 0.15f},
        {0, 0.5f, {5, 6, true}, 0, 0.32f},
        {0, 0.5f, {5, 6, false}, 0, 0.5f},
        {0, 0.1f, {5, 6, true, {-400}}, 0, 0},
        {5500, 1, {2, 6, true}, 6, 0.97f},
        {5500, 0.5f, {7, 8, true}, -30, 0.32f},
        {5000, 1, {0, 6, true, {5400, 9000, 4800}}, 33, 1},
    };
    for (const Case& each : cases) {
        Account player = rules.world.newPlayer;
        player.SkillRating = each.trophies;
        player.BotDifficulty = each.difficulty;
        Transaction transaction(rules.world);
        EXPECT_EQ(RewardLeagueRace(transaction, player, each.outcome).trophies, each.won) << &each - cases;
        EXPECT_NEAR(player.BotDifficulty, each.newDifficulty, 0.001) << &each - cases;
    }
}
