#include "engine/animation/Tween.h"
#include "engine/describe/Enums.h"
#include "engine/time/Time.h"
#include "support/EngineTest.h"

namespace {

TEST(Eases, FollowTheStandardCurves) {
    const std::pair<Ease, float> atAQuarter[] = {
        {Ease::Linear, 0.25f},        {Ease::InSine, 0.0761f},      {Ease::OutQuad, 0.4375f},
        {Ease::InOutCubic, 0.0625f},  {Ease::OutBack, 0.8174f},     {Ease::InOutBack, -0.0997f},
        {Ease::OutElastic, 0.9116f},  {Ease::InOutElastic, 0.012f}, {Ease::OutBounce, 0.4727f},
        {Ease::InOutBounce, 0.1172f},
    };
    for (const auto& [ease, expected] : atAQuarter)
        EXPECT_NEAR(Eased(ease, 0.25f), expected, 0.0002) << EnumName(ease);
    for (const Ease ease : EnumValues<Ease>()) {
        EXPECT_NEAR(Eased(ease, 0.0001f), 0, 0.002) << EnumName(ease);
        EXPECT_NEAR(Eased(ease, 0.9999f), 1, 0.002) << EnumName(ease);
    }
}

class Tweens : public EngineTest {
protected:
    Vec3 Place() const { return object->transform->Position(); }
    Function<void()> Note(char mark) {
        return [this, mark] { marks += mark; };
    }

    Ref<SceneObject> object = SceneObject::CreateEmpty("Object");
    std::string marks;
};

TEST_F(Tweens, ReadTheirStartWhenTheyBegin) {
    const Tween::Id id = Tween::Sequence()
                             .Wait(0.1f)
                             .Then(Tween::Move(object, {20, 0, 0}, 0.2f))
                             .With(Tween::Rotate(object, {0, 0, 340}, 0.4f))
                             .Call(Note('a'))
                             .Run();
    Frames(2);
    object->transform->SetPosition({10, 0, 0});
    Frames(8);
    EXPECT_NEAR(Place().x, 15, 0.01);
    EXPECT_NEAR(object->transform->Euler().z, 355, 0.01);

    Time::scale = 0;
    Frames(50);
    EXPECT_EQ(marks, "");
    Time::scale = 1;
    Frames(16);
    EXPECT_EQ(Place().x, 20);
    EXPECT_EQ(marks, "a");
    EXPECT_FALSE(Tween::IsRunning(id));
}

TEST_F(Tweens, GoThereAndBackUntilTheirTargetIsGone) {
    const Tween::Id id = Tween::Sequence()
                             .Call(Note('a'))
                             .Then(Tween::MoveLocal(object, {1, 0, 0}, 0.1f))
                             .Then(Tween::MoveLocal(object, {3, 0, 0}, 0.1f))
                             .Run(Tween::Repeat::PingPong);
    for (const float expected : {0.8f, 2.2f, 2.2f, 0.8f, 0.0f, 0.8f}) {
        Frames(4);
        EXPECT_NEAR(Place().x, expected, 0.01);
    }
    EXPECT_EQ(marks, "aa");
    object->Destroy();
    Frames(2);
    EXPECT_FALSE(Tween::IsRunning(id));
}

TEST_F(Tweens, CompleteInOrderOverASnapshot) {
    const Ref<SceneObject> other = SceneObject::CreateEmpty("Other");
    Tween::Sequence()
        .Then(Tween::Scale(object, {2, 2, 2}, 5))
        .Call([] { throw std::runtime_error("broken"); })
        .Call([&] { Tween::Move(object, {9, 0, 0}, 5); })
        .Wait(5)
        .Call(Note('a'))
        .Run();
    Tween::Sequence().Call(Note('b')).Run();
    Tween::Sequence().Then(Tween::Move(other, {1, 0, 0}, 1)).Call(Note('x')).Run();
    Tween::Cancel(Tween::Sequence().Call(Note('y')).Run());
    Tween::CancelAll(other);

    Tween::CompleteAll();
    EXPECT_EQ(marks, "ab");
    EXPECT_EQ(object->transform->LocalScale().x, 2);
    EXPECT_EQ(Place().x, 0);
    EXPECT_EQ(TakeErrors().size(), 1);
    Frames();
    EXPECT_GT(Place().x, 0);
    EXPECT_EQ(marks, "ab");
}

TEST_F(Tweens, LoseNoCallWhenOneOfTheirOwnCompletesThem) {
    Tween::Sequence().Call(Note('a')).Call(Tween::CompleteAll).Call(Note('b')).Wait(5).Call(Note('c')).Run();
    Frames(2);
    EXPECT_EQ(marks, "abc");
}

} // namespace
