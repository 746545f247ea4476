#include "localserver/league/Leagues.h"
#include "support/SimulatedPlayerTest.h"

class FirstMonth : public SimulatedPlayerTest {
protected:
    FirstMonth() { doesQuests = true; }
};

TEST_F(FirstMonth, WhoPaysNothingGetsSomethingEveryDayAndReachesGold) {
    NewPlayer();
    PlayFirstCup();
    for (int day = 0; day < 30; ++day) {
        PlayDay(day);
        fmt::print("day {:2}: {} chests, {} quests, {:2} upgrades; {:4} trophies ({}), {} pass tokens, {} karts, the "
                   "first at level {}, {} driver's items, {} coins, {} gems\n",
                   day + 1, today.chests, today.quests, today.upgrades, me.SkillRating,
                   LeagueOf(Data(), me.SkillRating).FriendlyName, me.GetBalance("zestPassToken"), me.GetCars().size(),
                   me.Cars[0].Level, me.CharacterPieces.size(), me.GetBalance("coins"), me.GetBalance("diamonds"));
        EXPECT_GT(std::exchange(today, {}).chests, 0);
        EXPECT_GT(me.GetCars().size(), 1);
    }
    EXPECT_GE(me.SkillRating, FindBy(Data().Leagues, &SharedLeague::ID, "GOLD_I")->StartRank);
    EXPECT_LT(me.GetCars().size(), me.Cars.size()) << "nothing is left to win";
}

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
