#include "localserver/league/Leagues.h"
#include "support/SimulatedPlayerTest.h"

#include <cstdlib>

class FirstMonth : public SimulatedPlayerTest {
protected:
    FirstMonth() { doesQuests = true; }

    /// Of the parts that could still be better: those for whose next step something is missing.
    struct Waiting {
        int forCopies = 0;
        int forCoins = 0;
    };

    Waiting PartsWaiting() const {
        Waiting waiting;
        for (const SharedCarPart& part : Data().Parts) {
            const BackendPart* own = me.GetPart(part.Name);
            const PartUpgradePrice* step = Data().Cars[0].GetNextPartPrice(part.Rarity, own ? own->UsedCount : 0);
            waiting.forCopies += step && step->parts > (own ? own->Count : 0);
            waiting.forCoins += step && step->coins > me.GetBalance("coins");
        }
        return waiting;
    }
};

/// For a quarter of a year: VANTOR_DAYS=90 build/game_tests --gtest_filter='*Economy.AlwaysLeaves*'
class Economy : public FirstMonth, public testing::WithParamInterface<std::pair<bool, bool>> {};

TEST_P(Economy, AlwaysLeavesSomethingToOpenToUpgradeAndToHopeFor) {
#ifdef VANTOR_SANITIZE
    GTEST_SKIP() << "it tells nothing more than the rules' own tests there";
#endif
    const char* wanted = std::getenv("VANTOR_DAYS");
    std::tie(isBusy, hasPocketMoney) = GetParam();
    if (hasPocketMoney && !wanted)
        GTEST_SKIP() << "only in the long form";
    NewPlayer();
    PlayFirstCup();
    int upgradesOfWeek = 0, races = 0, racesWithFullSlots = 0;
    for (int day = 0; day < (wanted ? std::stoi(wanted) : 30); ++day) {
        PlayDay(day);
        const Waiting waiting = PartsWaiting();
        fmt::print("day {:2}: {:2} chests, {} quests, {:2} upgrades; {:4} trophies ({}), {} pass tokens, {} karts, the "
                   "first at level {}, {} driver's items, {} coins, {} gems; {} parts wait for copies, {} for coins\n",
                   day + 1, today.chests, today.quests, today.upgrades, me.SkillRating,
                   LeagueOf(Data(), me.SkillRating).FriendlyName, me.GetBalance("zestPassToken"), me.GetCars().size(),
                   me.Cars[0].Level, me.CharacterPieces.size(), me.GetBalance("coins"), me.GetBalance("diamonds"),
                   waiting.forCopies, waiting.forCoins);
        EXPECT_GT(today.chests, 0) << day;
        EXPECT_GT(waiting.forCopies, 0) << day;
        races += isBusy ? 3 : 10;
        racesWithFullSlots += today.racesWithFullSlots;
        upgradesOfWeek += std::exchange(today, {}).upgrades;
        if (day % 7 == 6)
            EXPECT_GT(std::exchange(upgradesOfWeek, 0), 2) << day;
    }
    EXPECT_LT(racesWithFullSlots, races / 3);
    EXPECT_GT(me.GetCars().size(), 2);
    EXPECT_GE(me.SkillRating, FindBy(Data().Leagues, &SharedLeague::ID, isBusy ? "SILVER_I" : "GOLD_I")->StartRank);
    if (!wanted)
        EXPECT_LT(me.GetCars().size(), me.Cars.size()) << "nothing is left to win";
}

INSTANTIATE_TEST_SUITE_P(Players, Economy,
                         testing::Values(std::pair(false, false), std::pair(true, false), std::pair(false, true)),
                         [](const auto& info) {
                             return std::string(info.param.first ? "Busy" : "Eager") +
                                    (info.param.second ? "WithPocketMoney" : "");
                         });

TEST_F(FirstMonth, TheLastTierComesInTheSeasonsLastWeekWithThePassAndWithout) {
    for (const bool hasPass : {true, false}) {
        StartServer();
        NewPlayer([&](Account& player) { player.ZestPassActive = hasPass; });
        PlayFirstCup();
        const int lastTier = Data().ZestPassData.Passes.at(0).Rewards.back().TokensRequired;
        int day = 0;
        while (day < 28 && me.GetBalance("zestPassToken") < lastTier)
            PlayDay(day++);
        EXPECT_GE(me.GetBalance("zestPassToken"), lastTier) << hasPass;
        EXPECT_GE(day, 22) << hasPass;
    }
}
