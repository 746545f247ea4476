#include "engine/base/Random.h"
#include "engine/math/Decimal.h"
#include "engine/math/Math.h"
#include "engine/time/DateTime.h"
#include "support/Near.h"

#include <set>

TEST(Axes, AreLeftHandedAndTurnRight) {
    EXPECT_THAT(Cross(Vec3::up, Vec3::forward), IsNear(Vec3::right));
    EXPECT_THAT(Quat::FromEuler(0, 90, 0) * Vec3::forward, IsNear(Vec3::right));
    EXPECT_THAT(Quat::FromEuler(90, 0, 0) * Vec3::forward, IsNear(Vec3::down));
    EXPECT_THAT(Quat::FromEuler(0, 0, 90) * Vec3::right, IsNear(Vec3::up));
    EXPECT_FLOAT_EQ(SignedAngle(Vec3::forward, Vec3::left, Vec3::up), -90);
}

TEST(EulerAngles, TurnAboutZThenXThenY) {
    // z takes right to up, x takes up to forward, y takes forward to right. Any other order ends elsewhere.
    const Quat turn = Quat::FromEuler(90, 90, 90);
    EXPECT_THAT(turn * Vec3::right, IsNear(Vec3::right));
    EXPECT_THAT(turn * Vec3::forward, IsNear(Vec3::down));
}

TEST(EulerAngles, ReadBackFromZeroToAFullTurn) {
    const std::pair<Vec3, Vec3> cases[] = {
        {{0, 0, 0}, {0, 0, 0}},      {{10, 20, 30}, {10, 20, 30}},  {{-10, -20, -30}, {350, 340, 330}},
        {{0, 360, 0}, {0, 0, 0}},    {{0, 725, 0}, {0, 5, 0}},      {{100, 0, 0}, {80, 180, 180}},
        {{90, 50, 20}, {90, 30, 0}}, {{-90, 50, 20}, {270, 70, 0}}, {{0, 180, 0}, {0, 180, 0}},
    };
    for (const auto& [given, expected] : cases)
        EXPECT_THAT(Quat::FromEuler(given).Euler(), IsNear(expected, 0.01f));
}

TEST(Rotations, AgreeWithEachOtherAndWithMatrices) {
    Random random(5);
    for (int i = 0; i < 500; ++i) {
        const Quat turn = AngleAxis(random.Float(0, 360), random.OnSphere());
        const Vec3 point = random.InSphere();
        EXPECT_LT(Angle(LookRotation(turn * Vec3::forward, turn * Vec3::up), turn), 0.01f);
        EXPECT_LT(Angle(Quat::FromEuler(turn.Euler()), turn), 0.1f);
        EXPECT_THAT(FromTo(point, turn * point) * point, IsNear(turn * point, 0.01f));

        const Matrix matrix = Matrix::From({1, 2, 3}, turn, {2, 3, 4});
        EXPECT_THAT(matrix.Point(point), IsNear(Vec3{1, 2, 3} + turn * Scale(point, {2, 3, 4})));
        EXPECT_THAT(Inverse(matrix).Point(matrix.Point(point)), IsNear(point));
    }
}

TEST(Mathematics, KeepsTheEdgesThatCallersRelyOn) {
    EXPECT_EQ(Lerp(1, 3, 7), 3);
    EXPECT_EQ(InverseLerp(2, 2, 5), 0);
    EXPECT_EQ(Sign(0), 1);
    EXPECT_EQ(Repeat(-1, 360), 359);
    EXPECT_LT(Repeat(-1e-9f, 360), 360);
    EXPECT_EQ(MoveTowards(0, 1, 5), 1);
    EXPECT_EQ(Normalise(Vec3::zero), Vec3::zero);
    EXPECT_EQ(LookRotation(Vec3::zero), Quat::identity);
    EXPECT_THAT(LookRotation(Vec3::up) * Vec3::forward, IsNear(Vec3::up));
    EXPECT_THAT(FromTo(Vec3::right, Vec3::left) * Vec3::right, IsNear(Vec3::left));
    EXPECT_THAT(Slerp(Vec3::forward, Vec3::right * 3, 0.5f), IsNear(Normalise(Vec3{1, 0, 1}) * 2));
    EXPECT_THAT(TurnTowards(Vec3::forward, Vec3::right, 200), IsNear(Vec3::right));
    EXPECT_NEAR(Slerp(Quat::FromEuler(0, 350, 0), Quat::FromEuler(0, 30, 0), 0.5f).Euler().y, 10, 0.01f);
    for (const auto [value, nearest] : {std::pair{0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {-2.5f, -2}, {2.51f, 3}})
        EXPECT_EQ(RoundToInt(value), nearest) << value;
}

TEST(Curves, HoldTheirEndsAndFollowTheirSlopes) {
    const Curve straight{{{1, 10}, {3, 30}}};
    EXPECT_EQ(straight.At(-5), 10);
    EXPECT_EQ(straight.At(2), 20);
    EXPECT_EQ(straight.At(9), 30);
    const Curve eased{{{0, 0, 0, 0}, {2, 1, 0, 0}}};
    EXPECT_FLOAT_EQ(eased.At(0.5f), SmoothStep(0, 1, 0.25f));
}

TEST(Colours, AreParsedOrRefused) {
    EXPECT_EQ(Color::Parse("#ff8000")->Hex(), "FF8000FF");
    EXPECT_EQ(Color::Parse("#01020304")->Hex(), "01020304");
    EXPECT_EQ(Color::Parse("RED"), Color::red);
    for (const char* broken : {"", "#12345", "#12345G", "FF8000", "reddish", "#-12345"})
        EXPECT_FALSE(Color::Parse(broken)) << broken;
}

TEST(Decimals, AreExact) {
    EXPECT_EQ(*Decimal::Parse("0.1") + *Decimal::Parse("0.2"), Decimal::Parse("0.3"));
    EXPECT_EQ((*Decimal::FromDouble(4.99) * 3).Text(), "14.97");
    EXPECT_EQ((*Decimal::FromDouble(-1999.99) * *Decimal::FromDouble(2.5)).Text(), "-4999.975");
    EXPECT_EQ((Decimal(999'999'999) * 1000 / *Decimal::Parse("0.3")).Text(), "3333333330000");
    EXPECT_EQ((Decimal(100) - *Decimal::Parse("100.5")).Text(), "-0.5");
    EXPECT_EQ(Decimal(100).Text(), "100");
    for (const char* broken : {"", "1.", "1e5", "0.1234567", "9999999999999"})
        EXPECT_FALSE(Decimal::Parse(broken)) << broken;
}

TEST(Dates, AreReadAsUtcOrRefused) {
    EXPECT_EQ(DateTime::Parse("0001-01-01T00:00:00")->ticks, 0);
    EXPECT_EQ(DateTime::Parse("1970-01-01T00:00:01Z")->UnixMilliseconds(), 1000);
    EXPECT_EQ(DateTime::Parse("2024-03-01T01:30:00.25+02:00")->Iso(), "2024-02-29T23:30:00.25Z");
    EXPECT_EQ(DateTime::Parse("2030-12-20")->Iso(), "2030-12-20T00:00:00Z");
    EXPECT_EQ(DateTime::Parse("0001-01-01T00:00:00+02:00")->Iso(), "0001-01-01T00:00:00Z");
    EXPECT_EQ(DateTime::Parse("2030-12-20")->AddSeconds(1e18).Iso(), "9999-12-31T23:59:59Z");
    for (const char* broken : {"", "2023-02-29", "2024-13-01", "2024-01-01T25:00:00", "2024-01-01T10:00:00Zx"})
        EXPECT_FALSE(DateTime::Parse(broken)) << broken;
}

TEST(RandomNumbers, AreTheSameEverywhereAndKeepTheirBounds) {
    Random random(0);
    EXPECT_EQ(random.Next(), 0xE220A839);
    std::set<int> drawn;
    for (int i = 0; i < 200; ++i)
        drawn.insert(random.Int(-1, 3));
    EXPECT_EQ(drawn, (std::set{-1, 0, 1, 2}));
    EXPECT_EQ(random.Int(4, 4), 4);
}
