/*
 * Plays the economy day by day as a typical player would, and counts in `today` what that player
 * gets. `PlayFirstCup` goes through the opening levels and `PlayDay` through the sittings of one
 * day, each made of races with menu visits between them. `Race` grants the reward and reports
 * quest progress, and `VisitMenu` opens, claims, starts and upgrades whatever the account in `me`
 * allows. Most steps are requests sent by path, and the next decision reads `me` again. Chance
 * comes from the one generator `places`, so a run can be repeated.
 */
#pragma once

#include "backend/FindBy.h"
#include "localserver/economy/ChestSlots.h"
#include "localserver/league/RaceRewards.h"
#include "support/EconomyRulesTest.h"

#include <map>

/// A player who ends a little behind the middle of the field.
class SimulatedPlayerTest : public EconomyRulesTest {
protected:
    struct Day {
        int chests = 0;
        int upgrades = 0;
        int quests = 0;
        /// Races after which no slot was free for a chest.
        int racesWithFullSlots = 0;
    };

    // Levels 0 to 3 each take the time of a race and are followed by the introductory chest of the
    // next number, 1 to 4.
    void PlayFirstCup() {
        for (int level = 0; level < 4; ++level) {
            Wait(secondsPerRace);
            Send(fmt::format("/economy/career/4/{}/1", level));
            Send(fmt::format("/economy/chest/ftue/{}", level + 1));
            VisitMenu(false);
        }
    }

    /// Three races in the evening, or ten: at noon, in the afternoon and in the evening.
    void PlayDay(int number) {
        // With the two earlier sittings of three, four races make the ten. A busy player skips the
        // sittings before hour 8 and has only these three.
        const int evening = isBusy ? 3 : 4;
        if (hasPocketMoney && number % daysOfSeason == 0)
            SpendPocketMoney();
        for (const auto [hours, races] : {std::pair(0.5, 3), {4.5, 3}, {8.5, evening}}) {
            if (isBusy && hours < 8)
                continue;
            // Counted from the first day and not from the last sitting, so the time spent racing
            // doesn't add up to a drift: on day 2 the sitting at 4.5 begins at hour 52.5. Days
            // must be played in rising order, since `Wait` gets the difference to the present
            // clock.
            const DateTime sitting = FirstDay().AddSeconds((24 * number + hours) * secondsPerHour);
            Wait((sitting - rules->world.clock.Now()).TotalSeconds());
            Send("/user/refresh");
            for (int race = 0; race < races; ++race) {
                VisitMenu(false);
                Race();
            }
            VisitMenu(true);
        }
    }

    // Nothing in this class resets it, so the counts go on growing over several days until a test
    // assigns a new `Day`.
    Day today;
    bool isBusy = false;
    /// For a season's pass and the second gem pack, every four weeks. Others never pay, and spend no gem.
    bool hasPocketMoney = false;
    /// Whether the player also does what quests, the season pass and the calendar ask, and claims it.
    bool doesQuests = false;
    // The fixed seed makes places and quest luck the same in each run.
    Random places{1};

private:
    static constexpr int secondsPerRace = 180, secondsPerHour = 3600, daysOfSeason = 28;

    void SpendPocketMoney() {
        constexpr const char* chest = "shopChestLarge";
        const auto goods = [&](const char* name) {
            return *FindBy(Data().PurchasableItems, &SharedPurchasableItem::Name, name);
        };
        // Writes the purchase straight into the account, without a shop request. The refresh comes
        // before the loop because the loop reads the balance from `me`.
        Change([&](Account& player) {
            player.ZestPassActive = true;
            player.Balance("diamonds") += goods("com.orvalis.vantor_gems2").rewards[0].min;
        });
        Send("/user/refresh");
        // Buys until less than one chest's price is left: with 750 gems and a price of 300, two
        // chests, and 150 stay. The loop ends only because each purchase lowers the balance in
        // `me`.
        while (me.GetBalance("diamonds") >= goods(chest).prices[0].amount)
            Do(fmt::format("/economy/purchase/{}/KART_KART", chest), today.chests);
    }

    void Race() {
        // Places count from 0, and each entry is one race in ten: one win, two second places and
        // so on. The mean is 2.7, a little behind the 2.5 that is the middle of six karts.
        constexpr int placeOfTenRaces[] = {0, 1, 1, 2, 2, 3, 4, 4, 5, 5};
        Wait(secondsPerRace);
        // Looked at before the reward is granted, so a chest won in this very race can't make the
        // slots count as full.
        today.racesWithFullSlots += std::ssize(me.Chests) == ChestSlots::count;
        const RaceOutcome outcome{placeOfTenRaces[places.Int(0, 10)], 6, true};
        RaceReward won;
        // The result goes to the server's world directly, since the outcome is decided here and
        // not driven. `won` is kept for the quests that count trophies.
        rules->world.Transact(
            [&](Transaction& transaction) { won = RewardLeagueRace(transaction, transaction.Player(me.Id), outcome); });
        Send("/user/progress", R"({"Kart":{"Id":"KART_KART","FINISH_RACE_ANY":1}})");
        if (!doesQuests)
            return;
        // Gathers the progress of every quest in every list into one request, after the reward,
        // because `GainFor` needs the trophies won.
        QuestRequest quests;
        for (const auto& list : me.QuestData.Quests)
            for (const QuestData::QuestSlot& quest : list)
                quests.PlayerProgresses.push_back(
                    {quest.QuestId, GainFor(quest.QuestId, outcome.place, won.trophies), quest.Params,
                     quest.QuestId.contains("TIME_TRIAL") ? GameMode::TIMETRIAL : GameMode::LEAGUE});
        Send("/user/quest", Write(quests).Text());
    }

    /// What the middle of the field does in a league race.
    int GainFor(std::string id, int place, int trophies) {
        // Weekly quests gain as much per race as the others: `WEEKLY_X_LAPS` becomes `X_LAPS` and
        // gains 3. An id without the prefix stays whole.
        id.erase(0, id.starts_with("WEEKLY_") ? 7 : 0);
        // Gives 1 once in `count` calls on average, otherwise 0.
        const auto oneIn = [&](int count) { return int(places.Int(0, count) == 0); };
        // The whole table is built for each quest, so its draws are made whichever id is asked
        // for; only the last one is skipped off the podium. They share `places` with the finishing
        // places, so adding or moving a draw changes all later races. In a field of six, place 0
        // beats 5 others and place 5 beats none.
        const std::map<std::string, int> gains = {{"FINISH_X_RACES", 1},
                                                  {"FINISH_X_RACES_KART", 1},
                                                  {"HIT_X_PLAYERS", 3},
                                                  {"HIT_X_PLAYERS_KART", 3},
                                                  {"DRIVE_X_METERS", 3300},
                                                  {"DRIFT_X_METERS", 700},
                                                  {"COLLECT_X_LIGHTNINGS", 20},
                                                  {"X_DRIFT_BOOSTS", 9},
                                                  {"X_BOOST_PADS", 7},
                                                  {"X_LAPS", 3},
                                                  {"X_ITEMS_USED", 8},
                                                  {"X_JUMP_BOOSTS", 2},
                                                  {"X_BUMPS", 4},
                                                  {"X_ROCKET_USE", 1},
                                                  {"X_MINE_USE", 1},
                                                  {"X_EMOTE_USES", 1},
                                                  {"X_PURPLE_BOOSTS", 3},
                                                  {"X_ROCKET", oneIn(2)},
                                                  {"X_GRENADE", oneIn(3)},
                                                  {"X_TNT", oneIn(4)},
                                                  {"X_TESLA", oneIn(4)},
                                                  {"X_PERFECT_START_BOOSTS", oneIn(2)},
                                                  {"X_FASTEST_LAPS", oneIn(6)},
                                                  {"FINISH_X_RACES_TRACK", oneIn(3)},
                                                  {"BEAT_X", 5 - place},
                                                  {"EARN_X_TROPHIES", std::max(trophies, 0)},
                                                  {"X_TIME_TRIAL_IMPROVEMENT", oneIn(10)},
                                                  {"X_PODIUM", place < 3},
                                                  {"X_WINS", place == 0},
                                                  {"X_PODIUMS_WITHOUT_ITEMS", place < 3 && oneIn(4) == 1}};
        // An id that the table lacks makes no progress, so such a quest is never completed by
        // racing here.
        const auto gain = gains.find(id);
        return gain == gains.end() ? 0 : gain->second;
    }

    // The order matters: finished chests are opened first, then rewards claimed, then the next
    // chest started. Upgrades come last and only before leaving, when the coins from all that can
    // be spent.
    void VisitMenu(bool isLeaving) {
        // Goes over a copy, since opening a chest may change `me.Chests` during the loop.
        for (const BackendChest& chest : std::vector(me.Chests))
            if (chest.CanOpen)
                Do(fmt::format("/economy/chest/open/{}", chest.Id), today.chests);
        // Claims each step whose trophies are reached and whose item isn't among the claimed ones
        // yet. Steps without an item are passed over.
        for (const SharedLeagueReward& step : Data().LeagueRewards)
            if (step.TrophyCount <= me.SkillRating && !step.ItemID.empty() &&
                std::ranges::count(me.ClaimedChests, step.ItemID) == 0)
                Do("/economy/chest/onetime/" + step.ItemID + "/KART_KART/trophyroad", today.chests);
        if (doesQuests) {
            ClaimQuests();
            ClaimPass();
        }
        StartAChest(isLeaving);
        if (isLeaving)
            while (const std::optional<std::string> upgrade = CheapestUpgrade())
                Do(*upgrade, today.upgrades);
    }

    void ClaimQuests() {
        // The index is that of the quest list: the first path claims from list 0, the second from
        // list 1.
        constexpr const char* paths[] = {"/user/quest/claim/{}/KART_KART", "/user/quest/claim/zestpass/{}/KART_KART"};
        for (int list = 0; list < 2; ++list)
            for (int slot = 0; slot < std::ssize(me.QuestData.Quests[list]); ++slot) {
                const QuestData::QuestSlot& quest = me.QuestData.Quests[list][slot];
                // Claims a finished quest once. Without the active pass, it must not be exclusive
                // to the pass, and a free token must be left; the balance is read anew for each
                // slot, as a claim may use one up.
                if (!quest.Claimed && quest.Progress >= quest.TargetProgress &&
                    (me.ZestPassActive || (!quest.ZestPassExclusive && me.GetBalance("zestPassFreeToken") > 0)))
                    Do(fmt::format(fmt::runtime(paths[list]), slot), today.quests);
            }
        // One timer that has run out is enough. `value()` throws if the account has no timers.
        if (std::ranges::min(me.DailyQuestTimers.value()) <= 0)
            Do("/user/quest/claim/main/KART_KART", today.chests);
        const Json week = Json::ParseOrThrow(rules->web.Answer(Signed("/economy/dailyreward/status")).body);
        const int passed = int((rules->world.clock.Now() - *DateTime::Parse(week["StartDate"].AsText())).TotalDays());
        // Bit n of the status stands for day n, and the shift is done before the `&`. With status
        // 5, day 1 gives 5 >> 1 = 2, whose lowest bit is 0, so it is claimed; day 2 gives 1 and is
        // left alone.
        if ((week.Get<int>("ClaimStatus") >> passed & 1) == 0)
            Do(fmt::format("/economy/dailyreward/claim/{}", passed), today.chests);
    }

    void ClaimPass() {
        const SharedZestPassSeason& pass = Data().ZestPassData.Passes.at(0);
        const Json status = Json::ParseOrThrow(rules->web.Answer(Signed("/economy/chest/zestpass/rewardstatus")).body);
        for (int tier = 0; tier < std::ssize(pass.Rewards); ++tier) {
            // Stops at the first tier that is out of reach, which relies on the tiers being sorted
            // by the tokens they need.
            if (pass.Rewards[tier].TokensRequired > me.GetBalance("zestPassToken"))
                return;
            // Bit 1 marks the free side as claimed and bit 2 the premium side. A value of 1 leaves
            // just the premium reward, and that only with an active pass.
            const int claimed = status.Get<int>(std::to_string(tier));
            for (const auto& [bit, side] : {std::pair(1, "free"), {2, "premium"}})
                if ((claimed & bit) == 0 && (bit == 1 || me.ZestPassActive))
                    Do(fmt::format("/economy/chest/zestpass/{}/{}/{}/KART_KART", pass.Season, side, tier),
                       today.chests);
        }
    }

    /// The quickest while playing, the slowest before leaving.
    void StartAChest(bool isLeaving) {
        // Only one chest opens at a time. This also keeps an empty list from `minmax`, which needs
        // at least one element.
        if (me.Chests.empty() || std::ranges::count(me.Chests, ChestState::OPENING, &BackendChest::State) > 0)
            return;
        const auto [quickest, slowest] = std::ranges::minmax(me.Chests, {}, [&](const BackendChest& chest) {
            return FindBy(Data().ChestTypes, &SharedChestType::Name, chest.Name)->WaitSeconds;
        });
        Send(fmt::format("/economy/chest/start/{}", (isLeaving ? slowest : quickest).Id));
    }

    // Gives the request for the cheapest upgrade that can be paid, or nothing, which ends the loop
    // in `VisitMenu`. `limit` starts at the coins owned and falls with each better offer: with 500
    // coins, an offer of 400 is taken, 450 is then refused and 200 replaces it. At equal prices
    // the later one wins.
    std::optional<std::string> CheapestUpgrade() const {
        std::optional<std::string> path;
        int limit = me.GetBalance("coins");
        const auto consider = [&](int coins, const std::string& offer) {
            if (coins <= limit) {
                limit = coins;
                path = offer;
            }
        };
        for (const BackendPart& part : me.Parts) {
            const Rarity rarity = FindBy(Data().Parts, &SharedCarPart::Name, part.Name)->Rarity;
            // Null when there is no further step for this part. Otherwise the spare parts must
            // suffice before the coins are compared.
            const PartUpgradePrice* step = Data().Cars[0].GetNextPartPrice(rarity, part.UsedCount);
            if (step && step->parts <= part.Count)
                consider(step->coins, "/economy/upgrade/part/" + part.Name);
        }
        // One kart after the other.
        for (size_t kart = 0; kart < me.Cars.size(); ++kart) {
            // The same index is used for the player's karts and the game's data, so both lists
            // must have the same order.
            const auto level = me.Cars[kart].NextLevelPrice(Data().Cars[kart], Data().CarSettings);
            if (!level || !me.Cars[kart].IsUnlocked)
                continue;
            // The first unlocked kart with a level left is the only one considered. If its points
            // don't suffice, the loop still ends, and later karts wait.
            if (level->points <= me.GetBalance("powerpoints"))
                consider(level->coins, "/economy/kart/levelup/" + me.Cars[kart].Name);
            break;
        }
        return path;
    }

    void Do(const std::string& path, int& count) {
        Send(path);
        ++count;
    }
};
