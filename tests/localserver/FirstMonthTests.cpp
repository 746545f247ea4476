#include "localserver/SimulatedPlayerTest.h"
#include "localserver/league/Leagues.h"

using FirstMonth = SimulatedPlayerTest;

TEST_F(FirstMonth, WhoPaysNothingGetsSomethingEveryDayAndReachesGold) {
    NewPlayer();
    PlayFirstCup();
    for (int day = 0; day < 30; ++day) {
        PlayDay(day);
        fmt::print(
            "day {:2}: {} chests, {:2} upgrades; {:4} trophies ({}), {} karts, the first at level {}, {} driver's "
            "items, {} coins, {} gems\n",
            day + 1, today.chests, today.upgrades, me.SkillRating, LeagueOf(Data(), me.SkillRating).FriendlyName,
            me.GetCars().size(), me.Cars[0].Level, me.CharacterPieces.size(), me.GetBalance("coins"),
            me.GetBalance("diamonds"));
        EXPECT_GT(std::exchange(today, {}).chests, 0);
        EXPECT_GT(me.GetCars().size(), 1);
    }
    EXPECT_GE(me.SkillRating, FindBy(Data().Leagues, &SharedLeague::ID, "GOLD_I")->StartRank);
    EXPECT_LT(me.GetCars().size(), me.Cars.size()) << "nothing is left to win";
}
