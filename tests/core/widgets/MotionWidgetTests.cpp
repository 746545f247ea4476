#include "core/widgets/CircleGestureController.h"
#include "core/widgets/DragHelperImage.h"
#include "core/widgets/FloatAnimation.h"
#include "core/widgets/LerpValueHelper.h"
#include "core/widgets/TransferSequence.h"
#include "core/widgets/WidgetTest.h"
#include "engine/device/Screen.h"
#include "engine/interface/Image.h"
#include "engine/render/Particles.h"

namespace {

TEST(LerpValues, EaseAndSnap) {
    const struct {
        float from, target, seconds, expected;
    } cases[] = {
        {10, 0, 0.1f, 0}, {0, 10, 0.1f, 5}, {1e-6f, 0, 0, 0}, {1 - 5e-7f, 1, 0, 1}, {1 + 5e-7f, 1, 0, 1 + 5e-7f},
        {0, 900, 1, 100}};
    for (const auto& [from, target, seconds, expected] : cases) {
        LerpValueHelper value{.maxValue = 100};
        value.SetValue(from);
        value.Update(seconds, target);
        EXPECT_EQ(value.currentValue, expected) << from << " to " << target;
    }
}

using Animators = WidgetTest;

TEST_F(Animators, BobAndReturnWhenSwitchedOff) {
    Show(R"({"name": "Chest", "rect": {"anchoredPosition": [7, 10]},
             "components": [{"type": "FloatAnimation", "animationRoot": ".", "animationAmount": 20}]})");
    Frames(84);
    EXPECT_NEAR(RectOf("Chest")->AnchoredPosition().y, 30, 0.2);
    The<FloatAnimation>("Chest")->SetEnabled(false);
    EXPECT_THAT(RectOf("Chest")->AnchoredPosition(), IsAbout(7, 10));
    The<FloatAnimation>("Chest")->ResetPositions();
    EXPECT_EQ(RectOf("Chest")->LocalPosition().y, 10) << "only those of the list go to their origins";
    The<FloatAnimation>("Chest")->animations = {{RectOf("Chest")}};
    The<FloatAnimation>("Chest")->ResetPositions();
    EXPECT_EQ(RectOf("Chest")->LocalPosition(), Vec3::zero);
}

TEST_F(Animators, SpinByTheFrameAndCircleByTheSecond) {
    Show(R"({"name": "Spinner", "rect": {}, "components": [{"type": "UIAnimationHelper", "rotateAnglePerSecond": 2,
                "moveSpeed": 1.5708, "moveVector": [10, 0], "referenceTransform": "../Post"}]},
            {"name": "Post", "rect": {"anchoredPosition": [100, 5]}},
            {"name": "Moon", "position": [1, 1, 3], "components": [{"type": "UIAnimationHelper",
                "rotateAnglePerSecond": 90, "circleMove": true, "radius": 10}]})");
    Frames(50);
    EXPECT_NEAR(RectOf("Spinner")->LocalEuler().z, 260, 0.01);
    EXPECT_THAT(RectOf("Spinner")->AnchoredPosition(), IsAbout(110, 5));
    EXPECT_LT(Distance(Named("Moon")->transform->LocalPosition(), Vec3{1, 11, 3}), 0.01);
}

TEST_F(Animators, TellAuthoredListenersOfTheEndOfAClip) {
    Show(R"({"name": "Badge", "rect": {}, "components": [{"type": "Image"},
        {"type": "AnimationEndTrigger", "OnAnimationEnd": [{"to": ".", "call": "Image.SetFill", "with": 0}]},
        {"type": "ClipPlayer", "clips": [{"calls": [{"at": 0.5, "call": "AnimationEndTrigger.AnimationEnd"}]}]}]})");
    Frames(20);
    EXPECT_EQ(The<Image>("Badge")->Fill(), 1);
    Frames(10);
    EXPECT_EQ(The<Image>("Badge")->Fill(), 0);
}

TEST_F(Animators, RunABarThroughItsParent) {
    Show(R"({"rect": {"sizeDelta": [400, 20]}, "children": [
        {"name": "Bar", "rect": {"stretch": [0, 2, 0, 2]}, "components": [{"type": "LoopingBar"}]}]})");
    Frames(50);
    EXPECT_THAT(RectOf("Bar")->OffsetMin(), IsAbout(150, 2));
    EXPECT_THAT(RectOf("Bar")->Size(), IsAbout(100, 16));
    Frames(52);
    EXPECT_LE(RectOf("Bar")->OffsetMax().x, -389);
}

TEST_F(Animators, SendTwoShinesRoundARectangle) {
    Show(R"({"rect": {"sizeDelta": [100, 40]},
             "components": [{"type": "RectShineEffectController", "imageARect": "A", "imageBRect": "B", "offset": 10}],
             "children": [{"name": "A", "rect": {}, "components": [{"type": "Image"}]},
                          {"name": "B", "rect": {}, "components": [{"type": "Image"}]}]})");
    const Ref<RectTransform> shine = RectOf("A");
    Frames();
    ASSERT_TRUE(RunUntil([&] { return shine->AnchoredPosition().x >= 0; }));
    EXPECT_NEAR(shine->LocalScale().x, 1.5, 0.05);
    EXPECT_NEAR(The<Graphic>("B")->GetColor().a, 0.9, 0.03);
    ASSERT_TRUE(RunUntil([&] { return shine->AnchoredPosition().y <= 0; }));
    EXPECT_THAT(RectOf("B")->AnchoredPosition(), IsAbout(-60, -shine->AnchoredPosition().y));
    EXPECT_NEAR(shine->LocalScale().y, 1.5, 0.1);
    EXPECT_TRUE(RunUntil([&] { return shine->AnchoredPosition().x < -55; }));
}

using Gestures = WidgetTest;

TEST_F(Gestures, CountCirclesButNoZigzag) {
    const Ref<CircleGestureController> detector = Make<CircleGestureController>();
    int done = 0;
    detector->OnGestureDone.Add([&] { ++done; });
    const auto stroke = [&](int steps, float turn) {
        Finger finger = Finger().Press({600, 200});
        for (int i = 0; i < steps; ++i) {
            const float angle = static_cast<float>(i) * turn * degreesToRadians;
            finger.MoveBy(Vec2{std::cos(angle), std::sin(angle)} * 30);
            detector->UpdateGesture();
            detector->CheckIfDone();
        }
        finger.Lift();
        detector->UpdateGesture();
        return std::exchange(done, 0);
    };
    EXPECT_EQ(stroke(3 * 36, 10), 1);
    EXPECT_EQ(stroke(2 * 36, 10), 0);
    EXPECT_EQ(stroke(2 * 36, 10), 0);
    EXPECT_EQ(stroke(200, 170), 0);
}

TEST_F(Gestures, ReportDragsAsOnAScreenOf1280Pixels) {
    Screen::SetResolution(2560, 1080);
    Show(R"({"name": "Pad", "rect": {}, "components": [{"type": "DragHelperImage"}]})");
    std::vector<Vec2> drags;
    The<DragHelperImage>("Pad")->onDrag.Add([&](Vec2 way) { drags.push_back(way); });
    Finger().Press(Named("Pad")).MoveBy({100, -40}).Lift();
    EXPECT_THAT(drags, testing::ElementsAre(IsAbout(50, -20)));
}

class Rewards : public WidgetTest {
protected:
    Rewards() {
        Show(
            R"({"name": "Start", "rect": {}}, {"name": "Target", "rect": {"anchor": [1, 1]}}, {"name": "Coin", "rect": {}})");
    }

    RoutineHandle Send(int amount) {
        return Program::Start(TransferSequence::Play(
            {.Start = RectOf("Start"), .Target = RectOf("Target"), .Prefab = Named("Coin"), .AmountToSpawn = amount},
            0.1f));
    }
};

TEST_F(Rewards, FlyAsOneToTenIconsAndOutliveTheirRoutine) {
    for (const auto [amount, icons] : {std::pair{-3, 1}, {2, 2}, {25, 10}}) {
        const RoutineHandle routine = Send(amount);
        EXPECT_EQ(Named("Start")->ChildCount(), 0);
        Frames(24);
        EXPECT_FALSE(routine.Running());
        const std::vector<Ref<SceneObject>> copies = Named("Start")->Children();
        ASSERT_EQ(copies.size(), icons);
        for (const Ref<SceneObject>& copy : copies)
            EXPECT_NEAR(Distance(copy->transform->Position(), RectOf("Start")->Position()), 0.725, 0.28);

        Vec3 lastSeen;
        EXPECT_TRUE(RunUntil([&] {
            if (copies.back())
                lastSeen = copies.back()->transform->Position();
            return !copies.back();
        }));
        EXPECT_LT(Distance(lastSeen, RectOf("Target")->Position()), 3);
        EXPECT_EQ(Named("Start")->ChildCount(), 0);
    }
}

TEST_F(Rewards, PuffTwiceForEachIcon) {
    const Ref<Particles> puffs = Named("Start")->Add<Particles>();
    Program::Start(TransferSequence::Play({.Start = RectOf("Start"),
                                           .Target = RectOf("Target"),
                                           .Prefab = Named("Coin"),
                                           .AmountToSpawn = 3,
                                           .ParticleSystem = puffs},
                                          0));
    Frames(45);
    EXPECT_EQ(puffs->Count(), 6);
}

TEST_F(Rewards, EndQuietlyWhenTheirScreenGoes) {
    Send(10);
    Frames(10);
    screen->Destroy();
    Frames(150);
}

} // namespace
