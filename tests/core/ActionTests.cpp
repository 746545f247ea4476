/*
 * Runs chains of timed actions frame by frame and checks where they stand after each, along with
 * the easing curves and the spreading of work over frames. Every frame lasts an eighth of a
 * second, so durations such as 0.25 or 0.5 end exactly on a frame and the expected values can be
 * worked out by hand. Within a chain, a step starts once the one before it has ended, while
 * separate chains of a handler run side by side.
 */
#include "core/FrameDistributor.h"
#include "core/InvokeHelper.h"
#include "core/actions/ActionHandler.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "support/EngineTest.h"
#include "support/Near.h"

using namespace Tessaly;
using testing::ElementsAre;
using testing::FloatEq;

namespace {

struct Actions : EngineTest {
    // An eighth of a second is more than a frame may hold of game time, but adds up without rounding.
    Actions() : EngineTest({.step = 0.125}) { handler->UseUnscaledTime = true; }

    // Members are made after the EngineTest base, so the engine is already running when these are
    // created.
    Ref<ActionHandler> handler = Make<ActionHandler>();
    Ref<SceneObject> thing = SceneObject::CreateEmpty("Thing");
    int calls = 0;
};

} // namespace

TEST_F(Actions, AnInvokedCallComesOnePassAfterItsDelay) {
    handler->object->Add<InvokeHelper>();
    // Holds the number of the frame here, not a count. The delay of 0.5 takes four frames of
    // 0.125, and the call comes in the fifth.
    InvokeHelper::Invoke([&] { calls = Time::Frame(); }, 0.5f);
    Frames(8);
    EXPECT_EQ(calls, 5);
}

TEST_F(Actions, TimeLeftOverIsDroppedAndRepeatsAreCounted) {
    std::vector<float> progress;
    handler->Func(thing, [&](auto&) { ++calls; }, [&](auto&, float t) { progress.push_back(t); }, 0.2f)->Repeat(2);
    Frames(9);
    // The first frame gives 0.125 / 0.2 = 0.625. The second would give 1.25 and is held at 1; the
    // 0.05 seconds left over are lost, so the next round starts with 0.625 again.
    EXPECT_THAT(progress, ElementsAre(FloatEq(0.625f), 1, FloatEq(0.625f), 1));
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(handler->GetCount(), 0);
}

TEST_F(Actions, MoveToStartsWhereTheChainWasBuiltAndMoveByWhereItsTurnComes) {
    handler->MoveTo(thing, {8, 0, 0}, 0)->MoveTo(thing, {0, 2, 0}, 0.25f)->MoveBy(thing, {0, 0, 4}, 0.25f);
    Frames(2);
    // The first move takes one frame although it lasts no time, and the second is then half done.
    // Its start is the origin, where the chain was built; starting from {8, 0, 0} it would be at
    // {4, 1, 0}.
    EXPECT_THAT(thing->transform->Position(), IsNear({0, 1, 0}));
    Frames(2);
    // The third frame ends the second move at {0, 2, 0}, and the fourth does half of the move by
    // 4.
    EXPECT_THAT(thing->transform->Position(), IsNear({0, 2, 2}));
}

TEST_F(Actions, AJumpPeaksHalfWayAndLandsExactly) {
    handler->JumpTo(thing, {4, 0, 0}, 3, 0.25f);
    Frames();
    EXPECT_THAT(thing->transform->Position(), IsNear({2, 3, 0}));
    Frames();
    EXPECT_THAT(thing->transform->Position(), IsNear({4, 0, 0}));
}

TEST_F(Actions, ALabelRollsToItsNumberAndFadesWithinBounds) {
    const Ref<Text> label = SceneObject::CreateEmpty("Label", {}, TypeOf<RectTransform>())->Add<Text>();
    // A number that a float can't hold exactly; the nearest float is 123456792, so the last digits
    // show a loss of precision.
    handler->RollNumber(label->object, 0, 123'456'789, " m", 1);
    // The curve overshoots: at 0.2 it gives 1.25, which unchecked would mean an alpha of 0.2 + 0.4
    // × 1.25 = 0.7.
    handler->FadeTo(label->object, 0.2f, 0.6f, 1, EasingType::ELASTIC_OUT);
    for (int i = 0; i < 8; ++i) {
        Frames();
        EXPECT_THAT(label->GetColor().a, testing::AllOf(testing::Ge(0.2f), testing::Le(0.6001f)));
    }
    EXPECT_EQ(label->GetText(), "123456789 m");
}

TEST_F(Actions, AStepMayClearItsHandlerAndItsTargetMayGo) {
    const ActionLink older = handler->Func([&] { ++calls; });
    handler->Func([&] { handler->ClearActions(); });
    Frames();
    // Appends to a link of a chain that has been cleared, which must be harmless and run nothing.
    older->Func([&] { ++calls; });
    handler->Destroy(thing)->ScaleBy(thing, Vec3::one, 0.25f)->Func([&] { calls += 10; });
    Frames(5);
    // Exactly 10 means that neither call of the cleared chain ran, and that the new chain passed
    // over the scaling of a destroyed object to its last step.
    EXPECT_EQ(calls, 10);
}

TEST_F(Actions, AStepThatThrowsDoesNotBlockTheOthersForGood) {
    handler->Func([&] { ++calls; });
    handler->Func([] { throw std::runtime_error("broken"); })->Repeat();
    Frames(3);
    EXPECT_EQ(calls, 1);
    // One error in three frames: despite Repeat, the step that threw isn't run again.
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST(Easings, HaveTheirOwnShapes) {
    // EASE_OUT lies below the straight line half way, with 0.25. ELASTIC_INOUT misses both ends by
    // 0.00049, so a caller that needs the exact end can't rely on the curve for it.
    const std::tuple<EasingType, float, float> cases[] = {
        {EasingType::EASE_OUT, 0.5f, 0.25f},
        {EasingType::SINE_IN, 0.5f, 0.29289f},
        {EasingType::BOUNCE_OUT, 0.5f, 0.765625f},
        {EasingType::BOUNCE_OUT, 1, 1},
        {EasingType::ELASTIC_IN, 1, 1},
        {EasingType::ELASTIC_OUT, 0.2f, 1.25f},
        {EasingType::ELASTIC_INOUT, 0, -0.00049f},
        {EasingType::ELASTIC_INOUT, 1, 1.00049f},
    };
    for (const auto& [easing, t, expected] : cases)
        EXPECT_NEAR(Easing::Tick(t, easing), expected, 1e-5) << static_cast<int>(easing);
}

TEST_F(Actions, DistributedMethodsTakeTurns) {
    struct Worker : Linked {
        void Work() { frames.push_back(Time::Frame()); }
        std::vector<int> frames;
    } workers[3];
    const Ref<FrameDistributor> distributor = Make<FrameDistributor>();
    for (Worker& worker : workers)
        distributor->AddUpdateMethod(&worker, &Worker::Work, 3);
    Frames(3);
    // Which worker gets which frame is left open; what counts is that no two share one.
    EXPECT_THAT((std::array{workers[0].frames.at(0), workers[1].frames.at(0), workers[2].frames.at(0)}),
                testing::UnorderedElementsAre(1, 2, 3));
    distributor->RemoveUpdateMethod(&workers[0], &Worker::Work);
    Frames(3);
    // The removed worker stays at its single call, while the second has had its next turn.
    EXPECT_EQ(workers[0].frames.size(), 1);
    EXPECT_EQ(workers[1].frames.size(), 2);
}
