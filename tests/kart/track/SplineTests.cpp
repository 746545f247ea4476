/*
 * Tests sampled splines, the followers that move along them and the two Bezier curves. Most
 * expectations come from a circle of known radius, where the right place, direction and length for
 * any percentage can be calculated without the spline. A sampler gets its points and its loop flag
 * first and calculates its samples after that, and only then can it be evaluated or projected
 * onto.
 */
#include "engine/base/Random.h"
#include "kart/track/MySplineFollower.h"
#include "kart/track/Spline.h"
#include "kart/track/SplineSampler.h"
#include "support/EngineTest.h"

namespace {

constexpr float radius = 50;

// Percent 0 is (-50, 0, 0) and 0.5 is the opposite point (50, 0, 0). Another distance gives a
// point inside or outside the circle at the same percentage.
Vec3 OnCircle(float percent, float distance = radius) {
    return AngleAxis(360 * percent, Vec3::up) * Vec3::left * distance;
}

class Splines : public EngineTest {
protected:
    static Ref<SplineSampler> Through(std::vector<Vec3> points, bool loops = false) {
        const Ref<SplineSampler> sampler = Make<SplineSampler>();
        sampler->points = std::move(points);
        sampler->loops = loops;
        sampler->CalculateSamples();
        return sampler;
    }

    /// Runs clockwise, through points that are not evenly spaced.
    static Ref<SplineSampler> Circle() {
        std::vector<Vec3> points;
        // Every odd point is moved on by a tenth of a step, so the gaps are 1.1 and 0.9 steps in
        // turn. Percentages that counted points instead of length would miss the expected places.
        for (int point = 0; point < 48; ++point)
            points.push_back(OnCircle((point + point % 2 * 0.1f) / 48));
        return Through(points, true);
    }
};

} // namespace

TEST_F(Splines, ALoopIsSampledEvenlyAndHasNoSeam) {
    const Ref<SplineSampler> circle = Circle();
    EXPECT_NEAR(circle->SplineLength(), 2 * pi * radius, 0.05f);
    // The last two values are close to the seam, where the end has to lead into the start.
    for (const float percent : {0.0f, 0.13f, 0.5f, 0.9985f, 0.9999f}) {
        const MySplineResult place = circle->Evaluate(percent);
        EXPECT_LT(Distance(place.GetPosition(), OnCircle(percent)), 0.03f) << percent;
        // On a clockwise circle, right points to the centre, which is opposite to the place
        // itself.
        EXPECT_LT(Distance(place.GetRight(), -OnCircle(percent, 1)), 0.02f) << percent;
        EXPECT_NEAR(place.GetPercent(), percent, 1e-5f);
    }
    // Whole laps in either direction and NaN all come out at the start.
    for (const float percent : {1.0f, 7.0f, -1.0f, NAN})
        EXPECT_EQ(circle->Evaluate(percent).GetPosition(), circle->Evaluate(0).GetPosition()) << percent;
}

TEST_F(Splines, ProjectionFindsTheNearestPlaceAlsoInAWindowOverTheSeam) {
    const Ref<SplineSampler> circle = Circle();
    Random random(1);
    for (int round = 0; round < 500; ++round) {
        // The first hundred rounds stay within 0.01 of the seam; Repeat turns -0.004 into 0.996.
        const float percent = round < 100 ? Repeat(random.Float(-0.01f, 0.01f), 1) : random.Float();
        const Vec3 point = OnCircle(percent, random.Float(40, 60)) + Vec3::up;
        // The window is wrapped as well. For 0.02 it runs from 0.96 to 0.08, so a start greater
        // than the end means a window across the seam.
        for (const MySplineResult& found :
             {circle->Project(point), circle->Project(point, Repeat(percent - 0.06f, 1), Repeat(percent + 0.06f, 1))})
            ASSERT_LT(Distance(found.GetPosition(), OnCircle(percent)), 0.3f) << percent;
    }
    // The point's own place, 0.6, is outside the window from 0.9 to 0.1. Of the two ends 0.9 is
    // the nearer.
    EXPECT_NEAR(circle->Project(OnCircle(0.6f), 0.9f, 0.1f).GetPercent(), 0.9f, 0.03f) << "stays near its window";
}

TEST_F(Splines, AnOpenSplineHoldsItsEnds) {
    const Ref<SplineSampler> line = Through({{0, 0, 0}, {0, 0, 30}});
    // On an open spline 1 is the far end, where a loop would be back at its start.
    EXPECT_EQ(line->Evaluate(1).GetPosition(), (Vec3{0, 0, 30}));
    EXPECT_EQ(line->Project({3, 0, -9}).GetPosition(), Vec3::zero);
    EXPECT_NEAR(line->Project({3, 0, 99}).GetPosition().z, 30, 1e-3f);
    EXPECT_NEAR(line->Project({3, 0, 12.4f}).GetPosition().z, 12.4f, 1e-3f);

    // No points at all give the origin, and a single one is the answer for any query.
    EXPECT_EQ(Through({})->Project(Vec3::one).GetPosition(), Vec3::zero);
    EXPECT_EQ(Through({{1, 2, 3}})->Project(Vec3::zero).GetPosition(), (Vec3{1, 2, 3}));

    // Straight up, the direction is parallel to the up axis and can't tell which way is right, so
    // a fixed right vector is expected.
    const MySplineResult upright = Through({{0, 0, 0}, {0, 9, 0}})->Evaluate(0.5f);
    EXPECT_EQ(upright.GetRight(), Vec3::right);
    EXPECT_LT(Distance(upright.GetRotation() * Vec3::forward, Vec3::up), 1e-4f);
}

TEST_F(Splines, AFollowerThatOvershootsGoesOnByItsMode) {
    using enum MySplineFollower::FollowMode;
    using enum MySplineFollower::Direction;
    // Each frame moves 0.8 of the lap from a start at 0.5. Loop forward reaches 1.3 and wraps to
    // 0.3, then 1.1 and wraps to 0.1. PingPong turns back at the end: 1.3 becomes 0.7, and from
    // there 0.7 - 0.8 = -0.1 becomes 0.1. Once stops at the end, or returns to its start when it
    // resets itself.
    const struct {
        MySplineFollower::FollowMode mode;
        MySplineFollower::Direction direction;
        bool autoReset;
        float afterOneFrame, afterTwo;
    } cases[] = {
        {Loop, Forward, false, 0.3f, 0.1f},     {Loop, Backward, false, 0.7f, 0.9f},
        {PingPong, Forward, false, 0.7f, 0.1f}, {PingPong, Backward, false, 0.3f, 0.9f},
        {Once, Forward, false, 1, 1},           {Once, Backward, true, 0.5f, 0.5f},
    };
    const Ref<SplineSampler> circle = Circle();
    for (const auto& [mode, direction, autoReset, afterOneFrame, afterTwo] : cases) {
        const Ref<MySplineFollower> follower = Make<MySplineFollower>();
        follower->splineSampler = circle;
        follower->currentFollowMode = mode;
        follower->direction = direction;
        follower->autoReset = autoReset;
        follower->startDistance = 0.5f;
        // One frame of 0.02 s at this speed covers 0.8 of the circle.
        follower->speed = 0.8f * circle->SplineLength() / 0.02f;
        for (const float expected : {afterOneFrame, afterTwo}) {
            Frames();
            EXPECT_NEAR(follower->Progress(), expected, 1e-4f);
            EXPECT_LT(Distance(follower->transform->Position(), OnCircle(expected)), 0.1f);
        }
    }
}

TEST_F(Splines, AFollowerOnASplineWithoutLengthStandsStill) {
    const Ref<MySplineFollower> follower = Make<MySplineFollower>();
    // One point makes a spline of length 0, so progress can't be found by dividing by the length;
    // the follower must still stand on the point.
    follower->splineSampler = Through({{1, 2, 3}}, true);
    Frames(2);
    EXPECT_EQ(follower->transform->Position(), (Vec3{1, 2, 3}));
}

TEST(BezierCurves, LeaveAndArriveAlongTheirControlPoints) {
    const QuadraticSpline lob({0, 0, 0}, {0, 4, 4}, {0, 0, 8});
    // Halfway, the weights are 1/4, 1/2 and 1/4, so y is 4 / 2 = 2 and z is 4 / 2 + 8 / 4 = 4.
    EXPECT_EQ(lob.GetPoint(0.5f), (Vec3{0, 2, 4}));
    // Values past 1 are held at the end point.
    EXPECT_EQ(lob.GetPoint(3), lob.p2);
    EXPECT_LT(Angle(lob.GetDirection(0), Vec3{0, 1, 1}), 0.2f);

    const CubicSpline arch({0, 0, 0}, {0, 4, 0}, {8, 4, 0}, {8, 0, 0});
    // The weights are 1/8, 3/8, 3/8 and 1/8: x is 3 + 1 = 4 and y is 1.5 + 1.5 = 3.
    EXPECT_EQ(arch.GetPoint(0.5f), (Vec3{4, 3, 0}));
    EXPECT_LT(Angle(arch.GetDirection(1), Vec3::down), 0.2f);
}
