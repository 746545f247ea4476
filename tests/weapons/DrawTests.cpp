#include "engine/base/Random.h"
#include "support/EngineTest.h"
#include "weapons/drops/WeaponDraw.h"

#include <map>

namespace {

using testing::ElementsAre;
using testing::StartsWith;

struct Draw : EngineTest {
    void Begin(const Json& roomData = Json::Object()) {
        draw.ParseWeapons(rules);
        draw.OnRaceStart(roomData);
    }

    std::string Next(WeaponDraw::Request request = {}) { return draw.GetRandomWeapon(request, now, random); }

    BackendWeaponManager rules{.itemDrops = {{{10, {{"ROCKET", 1000}, {"BOMB", 0}}}}}};
    WeaponDraw draw;
    DateTime now = DateTime::FromCalendar({.year = 2030});
    Random random{1};
};

TEST_F(Draw, PositionAndDistanceChooseTheArea) {
    rules.itemDrops = {{{50, {{"MINE", 1}}}, {100, {{"BOMB", 1}}}, {150, {{"TNT", 1}}}}, {{10, {{"EMP", 1}}}}};
    Begin();
    const std::tuple<int, float, const char*> cases[] = {{0, 0, "MINE"},  {0, 50, "BOMB"}, {0, 149.9f, "BOMB"},
                                                         {0, 900, "TNT"}, {7, 0, "EMP"},   {-1, 0, "MINE"}};
    for (const auto& [position, distance, weapon] : cases)
        EXPECT_EQ(Next({.position = position, .distanceToFirst = distance}), weapon) << position << " " << distance;
}

TEST_F(Draw, WeightsHoldAndWhatIsUnknownOrNegativeIsNeverGiven) {
    rules.itemDrops = {{{10, {{"HORN", -500}, {"ROCKET", 3}, {"ANVIL", 50}, {"BOMB", 1}}}}};
    Begin();
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i)
        ++drawn[Next()];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_NEAR(drawn["ROCKET"], 3000, 120);
}

TEST_F(Draw, BansAndLimitsLeaveTheOtherWeapon) {
    rules.itemDrops = {{{10, {{"EMP", 2'000'000'000}, {"BOMB", 1}}}}};
    Begin();
    draw.bannedWeaponsBots = {"EMP"};
    EXPECT_EQ(Next({.isBot = true}), "BOMB");
    EXPECT_EQ(Next(), "EMP");

    rules.maxConsecutiveWeaponCount = 2;
    Begin();
    EXPECT_THAT((std::array{Next(), Next(), Next({.memberID = 2}), Next(), Next()}),
                ElementsAre("EMP", "EMP", "EMP", "BOMB", "EMP"));

    rules.limits = {{"EMP", {.GlobalCooldown = 20}}};
    Begin();
    EXPECT_EQ(Next(), "EMP");
    now = now.AddSeconds(20);
    EXPECT_EQ(Next({.memberID = 2}), "BOMB");
    now = now.AddSeconds(1);
    EXPECT_EQ(Next({.memberID = 2}), "EMP");

    rules.limits = {{"EMP", {.LimitPerPlayer = 1}}};
    Begin();
    EXPECT_THAT((std::array{Next(), Next(), Next({.memberID = 2})}), ElementsAre("EMP", "BOMB", "EMP"));
}

TEST_F(Draw, ARoomsTableHoldsForItsRaceUnlessItIsBroken) {
    Begin(Json::Object({{"Weapons", GetJsonDef({{{10, {{"TNT", 1}}}}})}}));
    EXPECT_EQ(Next(), "TNT");
    Begin();
    EXPECT_EQ(Next(), "ROCKET");

    const std::string area = R"({"possibleItems": {"TNT": 1}})";
    const std::string broken[] = {"7", R"({"itemDrops": [7]})", R"({"itemDrops": [[{"length": 5}]]})",
                                  R"({"itemDrops": [[{"possibleItems": {"TNT": "many"}}]]})",
                                  fmt::format(R"({{"itemDrops": [[{0},{0},{0},{0},{0},{0},{0}]]}})", area)};
    for (const std::string& table : broken) {
        Begin(Json::Object({{"Weapons", Json::ParseOrThrow(table)}}));
        EXPECT_EQ(Next(), "ROCKET") << table;
        EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Failed to parse powerup balance"))) << table;
    }
}

TEST_F(Draw, WithNothingToGiveItGivesTheHarmlessWeapon) {
    for (const DropTable& table : {DropTable{}, DropTable(1), DropTable{{{10, {{"EMP", 0}}}}}}) {
        rules.itemDrops = table;
        Begin();
        EXPECT_EQ(Next(), "COIN");
        EXPECT_THAT(TakeErrors(), ElementsAre("GetRandomWeapon weapon null"));
    }
}

} // namespace
