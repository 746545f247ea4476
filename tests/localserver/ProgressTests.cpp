#include "backend/FindBy.h"
#include "localserver/progress/PartyRun.h"
#include "support/EconomyRulesTest.h"

#include <set>

namespace {

using namespace testing;

constexpr int hour = 3600, day = 24 * hour;
constexpr double season = 28.0 * day;

class Progress : public EconomyRulesTest {
protected:
    static QuestData::QuestSlot Quest(const std::string& id, int progress, int target, bool isExclusive = false) {
        return {.QuestId = id, .Progress = progress, .TargetProgress = target, .ZestPassExclusive = isExclusive};
    }

    void Post(const std::string& quest, int amount, GameMode mode,
              std::optional<std::vector<std::string>> params = {}) {
        Send("/user/quest", Write(QuestRequest{{{quest, amount, params, mode}}, {}}).Text());
    }

    bool Accepts(const std::string& path) { return rules->web.Answer(Signed(path)).status == 200; }
};

/// What a successful claim takes away for good, as it stood before the request: it must never be seen again.
std::string MarkOf(const std::string& path, const Account& before) {
    const HiddenRecord& hidden = before.hidden;
    const auto doneQuest = [&](int list) {
        const QuestData::QuestSlot& quest = before.QuestData.Quests[list].at(path.at(path.size() - 11) - '0');
        return quest.Claimed || quest.Progress < quest.TargetProgress ? "twice" : "";
    };
    if (path.starts_with("/economy/chest/zestpass") && !path.contains("bonus"))
        return path;
    if (path.starts_with("/economy/dailyreward/claim"))
        return path + hidden.loginWeekStart->Iso();
    if (path.starts_with("/economy/chest/party"))
        return before.PartyProgress->PartyId + std::to_string(before.PartyProgress->CurrentChallenge);
    if (path.starts_with("/user/quest/claim/main"))
        return path + hidden.dailyChestAt->Iso();
    if (path.starts_with("/user/quest/claim/zestpass"))
        return doneQuest(1);
    if (path.starts_with("/user/quest/claim"))
        return doneQuest(0);
    return path.starts_with("/economy/chest/season") && before.PendingSeasonChest.empty() ? "twice" : "";
}

} // namespace

TEST_F(Progress, WhatIsNotEarnedIsRefusedAndChangesNothing) {
    NewPlayer([](Account& player) {
        player.Balance("zestPassToken") = 70;
        player.Balance("zestPassFreeToken") = 0;
        player.Balance("questRerollToken") = 0;
        player.Balance("questTimerSkipToken") = 0;
        player.hidden.passClaims = {1};
        player.QuestData.Quests[0] = {Quest("X_LAPS", 8, 9), Quest("BEAT_X", 10, 10), Quest("X_WINS", 0, 2)};
        player.QuestData.Quests[1] = {Quest("WEEKLY_X_LAPS", 70, 70), Quest("WEEKLY_BEAT_X", 60, 60, true)};
    });
    Send("/user/quest/claim/1/KART_KART");
    Send("/user/quest/claim/main/KART_KART");
    Fetch("/economy/dailyreward/status");
    Send("/economy/dailyreward/claim/0");
    const std::pair<std::string, std::string> cases[] = {
        {"/user/quest/claim/0/KART_KART", "isn't finished"},
        {"/user/quest/claim/1/KART_KART", "has been claimed"},
        {"/user/quest/claim/3/KART_KART", "no such quest"},
        {"/user/quest/claim/-1/KART_KART", "no such quest"},
        {"/user/quest/claim/main/KART_KART", "isn't due"},
        {"/user/quest/claim/zestpass/0/KART_KART", "No tokens are left"},
        {"/user/quest/claim/zestpass/1/KART_KART", "Only the season pass"},
        {"/user/quest/reroll/1", "is finished"},
        {"/user/quest/reroll/2", "Not enough questRerollToken"},
        {"/user/quest/skiptimer/1/", "Not enough questTimerSkipToken"},
        {"/user/quest/skiptimer/2/", "No quest is awaited"},
        {"/economy/chest/zestpass/1/free/0/KART_KART", "has been claimed"},
        {"/economy/chest/zestpass/1/premium/0/KART_KART", "Only the season pass"},
        {"/economy/chest/zestpass/1/free/2/KART_KART", "hasn't been reached"},
        {"/economy/chest/zestpass/1/free/30/KART_KART", "no such tier"},
        {"/economy/chest/zestpass/1/free/-1/KART_KART", "no such tier"},
        {"/economy/chest/zestpass/2/free/1/KART_KART", "not running"},
        {"/economy/chest/zestpass/1/bonus/KART_KART", "hasn't been reached"},
        {"/economy/chest/party/KART_KART", "No party"},
        {"/economy/purchase/party/coins", "No party"},
        {"/economy/dailyreward/claim/0", "has been claimed"},
        {"/economy/dailyreward/claim/2", "hasn't come"},
        {"/economy/dailyreward/claim/7", "no such day"},
    };
    const Json before = Stored().Record();
    for (const auto& [path, reason] : cases) {
        const WebReply reply = rules->web.Answer(Signed(path));
        EXPECT_THAT(reply.status, AllOf(Ge(400), Lt(500))) << path;
        EXPECT_THAT(reply.body.substr(0, 80), HasSubstr(reason)) << path;
        EXPECT_TRUE(Stored().Record() == before) << path;
    }
}

TEST_F(Progress, RacesAdvanceOnlyTheQuestsThatTheyCountFor) {
    NewPlayer([](Account& player) {
        QuestData::QuestSlot onTrack = Quest("FINISH_X_RACES_TRACK", 0, 2);
        onTrack.Params = {"Moon_Base"};
        player.QuestData.Quests[0] = {Quest("HIT_X_PLAYERS", 0, 8), onTrack, Quest("X_WINS", 0, 2)};
    });
    const auto progress = [&] {
        std::vector<int> amounts;
        for (const QuestData::QuestSlot& quest : me.QuestData.Quests[0])
            amounts.push_back(quest.Progress);
        return amounts;
    };
    Post("HIT_X_PLAYERS", 5, GameMode::CAREER);
    Post("X_WINS", 1, GameMode::CAREER);
    Post("FINISH_X_RACES_TRACK", 1, GameMode::LEAGUE, std::vector<std::string>{"City_Speedway"});
    Post("SOMETHING_EXCHANGED", 3, GameMode::LEAGUE);
    Post("HIT_X_PLAYERS", -3, GameMode::LEAGUE);
    EXPECT_THAT(progress(), ElementsAre(5, 0, 0));
    Post("HIT_X_PLAYERS", INT_MAX, GameMode::LEAGUE);
    Post("X_WINS", 1, GameMode::LEAGUE);
    Post("FINISH_X_RACES_TRACK", 1, GameMode::LEAGUE, std::vector<std::string>{"Moon_Base"});
    EXPECT_THAT(progress(), ElementsAre(8, 1, 1));
}

TEST_F(Progress, ADailyQuestPaysAndMakesRoomForAnotherHoursLater) {
    NewPlayer([](Account& player) { player.QuestData.Quests[0] = {Quest("X_LAPS", 9, 9), Quest("X_WINS", 0, 2)}; });
    ASSERT_THAT(me.QuestData.Quests, ElementsAre(SizeIs(3), SizeIs(6), IsEmpty()));
    Send("/user/quest/claim/0/KART_KART");
    EXPECT_THAT(me.Rewards, Not(IsEmpty()));
    EXPECT_EQ(me.GetBalance("zestPassToken"), 20);
    EXPECT_EQ(me.GetBalance("zestPassFreeToken"), 280);
    EXPECT_THAT(me.QuestTimers, ElementsAre(8 * hour, 0, 0));
    Wait(8 * hour - 1);
    EXPECT_TRUE(Send("/user/quest/refresh").QuestData.Quests[0][0].Claimed);
    Wait(1);
    EXPECT_FALSE(Send("/user/quest/refresh").QuestData.Quests[0][0].Claimed);

    EXPECT_NE(Send("/user/quest/reroll/1").QuestData.Quests[0][1].QuestId, "X_WINS");
    Change([](Account& player) { player.QuestData.Quests[0][2] = Quest("BEAT_X", 10, 10); });
    Send("/user/quest/claim/2/KART_KART");
    EXPECT_FALSE(Send("/user/quest/skiptimer/2/").QuestData.Quests[0][2].Claimed);
    EXPECT_EQ(me.GetBalance("questRerollToken") + me.GetBalance("questTimerSkipToken"), 0);
    const std::vector<QuestData::QuestSlot>& quests = me.QuestData.Quests[0];
    EXPECT_EQ(std::set({quests[0].QuestId, quests[1].QuestId, quests[2].QuestId}).size(), 3);
}

TEST_F(Progress, OnlyQuestsThatThePlayerCanMeetAreDealt) {
    for (int i = 0; i < 100; ++i) {
        NewPlayer([](Account& player) { player.SkillRating = 40; });
        for (const QuestData::QuestSlot& quest : me.QuestData.Quests[0]) {
            EXPECT_FALSE(quest.QuestId.starts_with("WEEKLY_") || quest.QuestId == "X_TIME_TRIAL_IMPROVEMENT");
            if (quest.Params)
                EXPECT_THAT(*quest.Params, ElementsAre(AnyOf("KART_KART", "City_Speedway", "Sunset_Canyon")));
        }
    }
}

TEST_F(Progress, ThreeDailyChestsComeOneAfterTheOther) {
    NewPlayer();
    // The chest whose turn it is stands where the times fall.
    EXPECT_THAT(me.DailyQuestTimers, Optional(ElementsAre(0, 8 * hour, 16 * hour)));
    for (const std::vector<int64_t>& timers : {std::vector<int64_t>{24 * hour, 8 * hour, 16 * hour},
                                               {16 * hour, 24 * hour, 8 * hour},
                                               {8 * hour, 16 * hour, 24 * hour}}) {
        EXPECT_EQ(Send("/user/quest/claim/main/KART_KART").DailyQuestTimers, timers);
        EXPECT_FALSE(Accepts("/user/quest/claim/main/KART_KART"));
        Wait(8 * hour);
    }
    // A clock that was a year ahead doesn't hold the chest up.
    Wait(365 * day);
    Send("/user/quest/claim/main/KART_KART");
    Wait(-365 * day);
    Send("/user/refresh");
    Wait(8 * hour);
    Send("/user/quest/claim/main/KART_KART");
}

TEST_F(Progress, ThePassPaysEachTierOnceAndTheBonusAgainAndAgain) {
    const SharedZestPassSeason pass = rules->world.PassOf(1);
    NewPlayer([&](Account& player) {
        player.ZestPassActive = true;
        player.Balance("zestPassToken") = pass.MaxTokens + 400;
    });
    EXPECT_THAT(Send("/economy/chest/zestpass/1/free/0/KART_KART").Rewards, Not(IsEmpty()));
    Send("/economy/chest/zestpass/1/free/2/KART_KART");
    Send("/economy/chest/zestpass/1/premium/2/KART_KART");
    EXPECT_EQ(Fetch("/economy/chest/zestpass/rewardstatus").Text(), R"({"0":1,"2":3})");
    EXPECT_EQ(Send("/economy/chest/zestpass/1/bonus/KART_KART").GetBalance("zestPassToken"), pass.MaxTokens);
    EXPECT_EQ(Send("/economy/chest/zestpass/1/bonus/KART_KART").GetBalance("zestPassToken"),
              pass.Rewards.back().TokensRequired);
    EXPECT_FALSE(Accepts("/economy/chest/zestpass/1/bonus/KART_KART"));
}

TEST_F(Progress, ASeasonsEndOwesWhatWasReachedAndBeginsThePassAnew) {
    NewPlayer([](Account& player) {
        player.ZestPassActive = true;
        player.SkillRating = 40;
        // Tiers 0 and 1; the quest's 40 tokens lead to tier 2.
        player.Balance("zestPassToken") = 100;
        player.hidden.passClaims = {3, 1};
        player.QuestData.Quests[1] = {Quest("WEEKLY_X_LAPS", 70, 70, true), Quest("WEEKLY_BEAT_X", 59, 60)};
    });
    Wait(3 * season);
    EXPECT_EQ(Login(), "seasonPass");
    EXPECT_EQ(Stored().hidden.passChestsOwed, std::vector<std::string>());
    EXPECT_EQ(me.PendingSeasonChest, "seasonChest0");
    EXPECT_FALSE(me.ZestPassActive);
    EXPECT_EQ(me.GetBalance("zestPassToken"), 0);
    EXPECT_EQ(Fetch("/economy/chest/zestpass/rewardstatus").Size(), 0);
    EXPECT_THAT(me.QuestData.Quests[1], AllOf(SizeIs(6), Each(Field(&QuestData::QuestSlot::Progress, 0))));

    // The long absence has a reward of its own.
    const int coins = me.GetBalance("coins");
    EXPECT_EQ(Login(), "welcomeBack");
    EXPECT_EQ(me.GetBalance("coins"), coins + 500);
    EXPECT_EQ(Login(), "");
}

TEST_F(Progress, EachWeekThePassPaysForWhatIsDoneAndAsksForSomethingElse) {
    NewPlayer([](Account& player) {
        player.QuestData.Quests[1] = {Quest("WEEKLY_X_LAPS", 70, 70), Quest("WEEKLY_BEAT_X", 60, 60),
                                      Quest("WEEKLY_X_PODIUM", 12, 12, true), Quest("WEEKLY_X_ITEMS_USED", 1, 150)};
    });
    Send("/user/quest/claim/zestpass/1/KART_KART");
    EXPECT_EQ(me.GetBalance("zestPassToken"), 40);
    Wait(7 * day);
    EXPECT_EQ(Send("/user/refresh").GetBalance("zestPassToken"), 80);
    EXPECT_THAT(me.QuestData.Quests[1], AllOf(SizeIs(6), Each(Field(&QuestData::QuestSlot::Claimed, false)),
                                              Each(Field(&QuestData::QuestSlot::Progress, 0))));
}

TEST_F(Progress, RacesPayByTheEventOfTheWeekend) {
    struct Weekend {
        const char* date;
        const char* event;
        int tokens, coins;
    };
    for (const Weekend& weekend : {Weekend{"2027-03-14T12:00:00Z", "FastChest", 20, 0},
                                   {"2027-03-20T12:00:00Z", "None", 20, 0},
                                   {"2027-03-26T00:00:00Z", "ExtraCoins", 20, 30},
                                   {"2027-04-09T00:00:00Z", "ExtraTokens", 40, 0},
                                   {"2027-04-12T00:00:00Z", "None", 20, 0}}) {
        SCOPED_TRACE(weekend.date);
        GoTo(weekend.date);
        NewPlayer([](Account& player) { GiveChest(player, "raceChestHuge"); });
        const Json event = Json::ParseOrThrow(rules->web.Answer({"GET", "/event/"}).body);
        EXPECT_EQ(event["CurrentEvent"].AsText(), weekend.event);
        EXPECT_THAT(event.Get<int>("SecondsToEnd"), AllOf(Ge(0), Le(3 * day)));
        EXPECT_GT(event.Get<int>("SecondsToSecondNextEventStart"), event.Get<int>("SecondsToNextEventStart"));
        const int coins = me.GetBalance("coins");
        Race(5, false);
        EXPECT_EQ(me.GetBalance("zestPassToken"), 0);
        Race(0);
        EXPECT_EQ(me.GetBalance("zestPassToken"), weekend.tokens);
        EXPECT_EQ(me.GetBalance("zestPassFreeToken"), 300 - weekend.tokens);
        EXPECT_EQ(me.GetBalance("coins"), coins + weekend.coins);
        const bool isFast = std::string_view(weekend.event) == "FastChest";
        EXPECT_EQ(Send("/economy/chest/start/1").Chests[0].SecondsLeft, isFast ? 1.5 * hour : 3 * hour);
    }
    // Without the pass the allowance ends, and so do an event's coins.
    GoTo("2027-03-26T00:00:00Z");
    NewPlayer();
    for (int race = 0; race < 20; ++race)
        Race(0);
    EXPECT_EQ(me.GetBalance("zestPassToken"), 300);
    EXPECT_EQ(me.GetBalance("leagueEventToken"), 0);
}

TEST_F(Progress, APartyLeadsThroughItsChallengesAndEnds) {
    GoTo("2027-04-03T12:00:00Z");
    NewPlayer([](Account& player) { player.Balance("coins") = 200; });
    ASSERT_TRUE(me.PartyProgress);
    EXPECT_EQ(me.PartyProgress->PartyId, "ROCKET_RUSH_85");
    for (const auto& [quest, target] :
         {std::pair("PARTY_FINISH_X_RACES", 3), {"PARTY_X_PODIUM", 3}, {"PARTY_X_WINS", 1}}) {
        EXPECT_EQ(me.QuestData.Quests[2].at(0).QuestId, quest);
        Post(quest, target - 1, GameMode::PARTY);
        EXPECT_FALSE(Accepts("/economy/chest/party/KART_KART"));
        Post(quest, 1, GameMode::PARTY);
        EXPECT_THAT(Send("/economy/chest/party/KART_KART").Rewards, Not(IsEmpty()));
    }
    EXPECT_EQ(me.PartyProgress->CurrentChallenge, 3);
    EXPECT_FALSE(Accepts("/economy/chest/party/KART_KART"));

    EXPECT_FALSE(Accepts("/economy/purchase/party/coins"));
    Change([](Account& player) {
        player.PartyProgress->LivesLeft = 0;
        player.Balance("coins") = 200;
    });
    EXPECT_FALSE(Accepts("/economy/purchase/party/diamonds"));
    EXPECT_EQ(Send("/economy/purchase/party/coins").PartyProgress->LivesLeft, 3);
    EXPECT_EQ(me.GetBalance("coins"), 50);

    GoTo("2027-04-05T00:00:00Z");
    EXPECT_FALSE(Send("/user/refresh").PartyProgress || !me.QuestData.Quests[2].empty());
    GoTo("2027-04-17T00:00:00Z");
    EXPECT_EQ(Send("/user/refresh").PartyProgress->CurrentChallenge, 0);
}

TEST_F(Progress, AChallengeThatWasMetIsPaidWhenItsPartyIsOver) {
    for (const auto& [done, reward] : {std::pair(3, "party"), {2, ""}}) {
        GoTo("2027-04-03T12:00:00Z");
        NewPlayer();
        Post("PARTY_FINISH_X_RACES", done, GameMode::PARTY);
        GoTo("2027-04-06T12:00:00Z");
        const int coins = me.GetBalance("coins");
        EXPECT_EQ(Login(), reward);
        EXPECT_EQ(me.GetBalance("coins") > coins, done == 3);
        EXPECT_EQ(Login(), "");
    }
}

TEST_F(Progress, WhoWinsOneRaceInTenGetsAPartysChestsWithoutAGem) {
    constexpr int placeOfTenRaces[] = {0, 1, 1, 2, 2, 3, 4, 4, 5, 5};
    Random places(1);
    int complete = 0;
    for (int weekend = 0; weekend < 60; ++weekend) {
        GoTo(fmt::format("2027-04-{}T12:00:00Z", weekend % 2 == 0 ? "03" : "17").c_str());
        NewPlayer([](Account& player) { player.Balance("coins") = 600; });
        for (int race = 0; race < 30 && !me.QuestData.Quests[2].empty(); ++race) {
            if (me.PartyProgress->LivesLeft == 0 && !Accepts("/economy/purchase/party/coins"))
                break;
            const int place = placeOfTenRaces[places.Int(0, 10)];
            rules->world.Transact([&](Transaction& transaction) {
                PartyRun::SettleRace(transaction, transaction.Player(me.Id), me.PartyProgress->PartyId,
                                     {place, 6, true});
            });
            Send("/user/refresh");
            const std::string& quest = me.QuestData.Quests[2][0].QuestId;
            const bool counts = quest.ends_with("RACES") || (quest.ends_with("PODIUM") ? place < 3 : place == 0);
            Post(quest, counts, GameMode::PARTY);
            if (me.QuestData.Quests[2][0].Progress == me.QuestData.Quests[2][0].TargetProgress)
                Send("/economy/chest/party/KART_KART");
        }
        complete += me.QuestData.Quests[2].empty();
    }
    EXPECT_GE(complete, 48);
}

TEST_F(Progress, TheLoginCalendarGivesAChestADayAndKeepsMissedOnes) {
    NewPlayer();
    const auto claims = [&] { return Fetch("/economy/dailyreward/status").Get<int>("ClaimStatus"); };
    EXPECT_EQ(claims(), 0);
    for (const int number : {0, 2, 1, 6}) {
        GoTo(fmt::format("2027-03-{}T18:00:00Z", 10 + std::max(number, 2)).c_str());
        EXPECT_THAT(Send(fmt::format("/economy/dailyreward/claim/{}", number)).Rewards, Not(IsEmpty()));
    }
    EXPECT_EQ(claims(), 0b1000111);
    Wait(day);
    EXPECT_EQ(claims(), 0);
}

TEST_F(Progress, RequestsInAnyOrderPayNothingTwice) {
    NewPlayer([](Account& player) { player.SkillRating = 700; });
    Random dice(7);
    const auto any = [&](auto... choices) {
        return std::vector<std::string>{choices...}[dice.Int(0, sizeof...(choices))];
    };
    const auto goodsOf = [](const Account& player) {
        return std::tuple(Write(player.Balances).Text(), player.Parts.size(), player.CharacterPieces,
                          Write(player.QuestData).Text(), Write(player.hidden.passClaims).Text());
    };
    std::set<std::string> marks = {"twice"};
    std::vector<WebRequest> sent;
    int paid = 0;
    for (int step = 0; step < 4000; ++step) {
        if (dice.Int(0, 12) == 0)
            Wait(dice.Int(1, 2 * day));
        if (dice.Int(0, 3) == 0)
            rules->world.Transact([&](Transaction& transaction) {
                RewardLeagueRace(transaction, transaction.Player(me.Id), {dice.Int(0, 6), 6, true});
            });
        if (dice.Int(0, 200) == 0)
            Change([](Account& player) { player.ZestPassActive = true; });
        Send("/user/refresh");

        const int current = rules->world.CurrentSeason().number;
        const std::string number = std::to_string(dice.Int(0, 7));
        const std::string path =
            any("/user/quest/claim/" + number + "/KART_KART", "/user/quest/claim/zestpass/" + number + "/KART_KART",
                "/user/quest/claim/main/KART_KART", "/user/quest/reroll/" + number, "/user/quest/skiptimer/" + number,
                fmt::format("/economy/chest/zestpass/{}/free/{}/KART_KART", current, dice.Int(0, 30)),
                fmt::format("/economy/chest/zestpass/{}/premium/{}/KART_KART", current, dice.Int(0, 30)),
                fmt::format("/economy/chest/zestpass/{}/bonus/KART_KART", current), "/economy/chest/party/KART_KART",
                "/economy/purchase/party/coins", "/economy/dailyreward/status", "/economy/dailyreward/claim/" + number,
                "/economy/chest/season/", "/user/quest");
        std::string body;
        if (path == "/user/quest") {
            QuestRequest request;
            for (const auto& list : me.QuestData.Quests)
                for (const QuestData::QuestSlot& quest : list)
                    request.PlayerProgresses.push_back(
                        {quest.QuestId, dice.Int(0, 40), quest.Params,
                         quest.QuestId.starts_with("PARTY") ? GameMode::PARTY : GameMode::LEAGUE});
            body = Write(request).Text();
        }
        // A third of them comes again, at once or much later.
        const bool isRepeated = !sent.empty() && dice.Int(0, 3) == 0;
        const WebRequest request = isRepeated ? sent[dice.Int(0, int(sent.size()))] : Signed(path, body);
        const Account before = Stored();
        const WebReply reply = rules->web.Answer(request);
        const Account after = Stored();
        if (isRepeated || reply.status != 200) {
            EXPECT_EQ(goodsOf(after), goodsOf(before)) << request.path;
        } else if (const std::string mark = MarkOf(path, before); !mark.empty()) {
            EXPECT_TRUE(marks.insert(mark).second) << path << " paid again for " << mark;
            ++paid;
        }
        if (reply.status == 200 && !isRepeated)
            sent.push_back(request);
        for (const BackendBalance& balance : after.Balances)
            ASSERT_GE(balance.Amount, 0) << balance.Name << " after " << path;
    }
    EXPECT_GT(paid, 200);
}
