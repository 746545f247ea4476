#pragma once

#include "backend/FindBy.h"
#include "localserver/EconomyRulesTest.h"
#include "localserver/league/RaceRewards.h"

/// A player who never pays and spends no gem, and who ends a little behind the middle of the field.
class SimulatedPlayerTest : public EconomyRulesTest {
protected:
    struct Day {
        int chests = 0;
        int upgrades = 0;
    };

    void PlayFirstCup() {
        for (int level = 0; level < 4; ++level) {
            Wait(secondsPerRace);
            Send(fmt::format("/economy/career/4/{}/1", level));
            Send(fmt::format("/economy/chest/ftue/{}", level + 1));
            VisitMenu(false);
        }
    }

    /// Ten races: at noon, in the afternoon and in the evening.
    void PlayDay(int number) {
        for (const auto [hours, races] : {std::pair(0.5, 3), {4.5, 3}, {8.5, 4}}) {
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

    Day today;
    Random places{1};

private:
    static constexpr int secondsPerRace = 180, secondsPerHour = 3600;

    void Race() {
        constexpr int placeOfTenRaces[] = {0, 1, 1, 2, 2, 3, 4, 4, 5, 5};
        Wait(secondsPerRace);
        const RaceOutcome outcome{placeOfTenRaces[places.Int(0, 10)], 6, true};
        rules->world.Transact(
            [&](Transaction& transaction) { RewardLeagueRace(transaction, transaction.Player(me.Id), outcome); });
        Send("/user/progress", R"({"Kart":{"Id":"KART_KART","FINISH_RACE_ANY":1}})");
    }

    void VisitMenu(bool isLeaving) {
        for (const BackendChest& chest : std::vector(me.Chests))
            if (chest.CanOpen)
                Do(fmt::format("/economy/chest/open/{}", chest.Id), today.chests);
        for (const SharedLeagueReward& step : Data().LeagueRewards)
            if (step.TrophyCount <= me.SkillRating && !step.ItemID.empty() &&
                std::ranges::count(me.ClaimedChests, step.ItemID) == 0)
                Do("/economy/chest/onetime/" + step.ItemID + "/KART_KART/trophyroad", today.chests);
        StartAChest(isLeaving);
        if (isLeaving)
            while (const std::optional<std::string> upgrade = CheapestUpgrade())
                Do(*upgrade, today.upgrades);
    }

    /// The quickest while playing, the slowest before leaving.
    void StartAChest(bool isLeaving) {
        if (me.Chests.empty() || std::ranges::count(me.Chests, ChestState::OPENING, &BackendChest::State) > 0)
            return;
        const auto [quickest, slowest] = std::ranges::minmax(me.Chests, {}, [&](const BackendChest& chest) {
            return FindBy(Data().ChestTypes, &SharedChestType::Name, chest.Name)->WaitSeconds;
        });
        Send(fmt::format("/economy/chest/start/{}", (isLeaving ? slowest : quickest).Id));
    }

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
            const PartUpgradePrice* step = Data().Cars[0].GetNextPartPrice(rarity, part.UsedCount);
            if (step && step->parts <= part.Count)
                consider(step->coins, "/economy/upgrade/part/" + part.Name);
        }
        const auto level = me.Cars[0].NextLevelPrice(Data().Cars[0], Data().CarSettings);
        if (level && level->points <= me.GetBalance("powerpoints"))
            consider(level->coins, "/economy/kart/levelup/KART_KART");
        return path;
    }

    void Do(const std::string& path, int& count) {
        Send(path);
        ++count;
    }
};
