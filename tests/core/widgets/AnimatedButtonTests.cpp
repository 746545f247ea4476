#include "core/widgets/AnimatedHoldButton.h"
#include "core/widgets/DynamicImage.h"
#include "core/widgets/WidgetTest.h"
#include "engine/time/Time.h"

namespace {

class AnimatedButtons : public WidgetTest {
protected:
    AnimatedButtons() {
        Show(
            R"({"name": "Plain", "use": "Ui/Button", "rect": {"anchor": [0, 0]}, "set": {"Label/Text.color": "#FF0000"}},
                {"name": "Other", "use": "Ui/Button", "rect": {"anchor": [1, 0]}},
                {"name": "Hold", "rect": {}, "components": [{"type": "Image", "kind": "Filled"},
                                                            {"type": "AnimatedHoldButton", "fillImage": "."}]})");
        plain = The<AnimatedButton>("Plain");
        other = The<AnimatedButton>("Other");
        hold = The<AnimatedHoldButton>("Hold");
        AnimatedButton::OnButtonClick.Add(this, [this] { events += "sound "; });
        for (const Ref<AnimatedButton>& button : screen->AllInChildren<AnimatedButton>())
            button->clicked.Add([this, button] { events += button->object->name + " "; });
        hold->onHoldPress.Add([this] { events += "held "; });
        Frames();
    }

    std::string TakeEvents() { return std::exchange(events, {}); }
    float Scale() const { return plain->transform->LocalScale().x; }

    Ref<AnimatedButton> plain, other;
    Ref<AnimatedHoldButton> hold;
    std::string events;
};

TEST_F(AnimatedButtons, ShrinkAndDarkenWhilePressedEvenInAPause) {
    Time::scale = 0;
    Finger finger = Finger().Press(plain->object).Hold(1);
    EXPECT_FLOAT_EQ(Scale(), 0.95f);
    EXPECT_EQ(Color32(The<Graphic>("Label")->GetColor()), Color32(166, 0, 0));
    finger.Lift().Hold(1);
    EXPECT_EQ(Scale(), 1);
    EXPECT_EQ(The<Graphic>("Label")->GetColor(), Color::red);
    EXPECT_EQ(TakeEvents(), "sound Plain ");
}

TEST_F(AnimatedButtons, CanTakeTheirNextColourAtOnce) {
    Finger().Press(plain->object);
    plain->ApplyColor();
    EXPECT_EQ(Color32(The<Graphic>("Label")->GetColor()), Color32(166, 0, 0));
}

TEST_F(AnimatedButtons, GrowBackFromThePressedLookAfterAShortTap) {
    Finger().Tap(plain->object);
    EXPECT_FLOAT_EQ(Scale(), Lerp(0.95f, 1, 0.02f / 0.025f));
}

TEST_F(AnimatedButtons, DoNotStayPressedWhenTheirClickHidesThem) {
    plain->clicked.Add([&] { screen->SetActive(false); });
    Finger().Press(plain->object).Hold(3).Lift();
    EXPECT_EQ(Scale(), 1);
}

TEST_F(AnimatedButtons, RunTheirOneTimeActionEvenWhenNotInteractable) {
    plain->SetInteractable(false);
    plain->AddOneTimeAction([&] { events += "once "; });
    Finger finger = Finger().Press(plain->object).Hold(3);
    EXPECT_EQ(Scale(), 1);
    finger.Lift().Tap(plain->object);
    EXPECT_EQ(TakeEvents(), "once ");
}

TEST_F(AnimatedButtons, LeaveThePointerToTheForcedOne) {
    other->SetAsForced();
    Finger finger = Finger().Press(plain->object).Hold(3);
    EXPECT_EQ(Scale(), 1);
    finger.Lift();
    EXPECT_EQ(TakeEvents(), "");

    plain->ignoreForcedButton = true;
    finger.Tap(plain->object);
    EXPECT_EQ(AnimatedButton::ForcedButton, other);
    finger.Tap(other->object);
    EXPECT_FALSE(AnimatedButton::ForcedButton);
    EXPECT_EQ(TakeEvents(), "sound Plain sound Other ");
}

TEST_F(AnimatedButtons, TellAHoldFromAClick) {
    const struct {
        int frames;
        Ref<AnimatedButton> forced;
        float fill;
        const char* events;
    } cases[] = {{30, {}, 0, "held "},
                 {15, {}, 0.56f, "sound Hold "},
                 {30, other, 0, ""},
                 {15, other, 0, ""},
                 {30, hold, 0, "sound Hold "}};
    for (const auto& [frames, forced, fill, expected] : cases) {
        AnimatedButton::ForcedButton = forced;
        Finger finger = Finger().Press(hold->object).Hold(frames - 1);
        EXPECT_NEAR(hold->fillImage->Fill(), fill, 0.001) << frames;
        finger.Lift();
        EXPECT_EQ(TakeEvents(), expected) << frames;
    }
}

TEST_F(AnimatedButtons, StopCountingAHoldThatLeavesOrIsHidden) {
    Finger().Press(hold->object).Hold(10).MoveBy({200, 0}).Hold(30).Lift();
    Finger finger = Finger().Press(hold->object).Hold(10);
    screen->SetActive(false);
    finger.Lift();
    screen->SetActive(true);
    Frames(30);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(AnimatedButtons, SwitchTheStyleOfTheirImage) {
    Show(R"({"name": "Styled", "rect": {}, "components": [{"type": "DynamicImage"},
        {"type": "DynamicImageAnimatedButton", "targetImage": ".", "selectedStyle": "Ui/Styles/Selected",
         "disabledStyle": "Ui/Styles/Disabled"}]})");
    const Ref<DynamicImage> image = The<DynamicImage>("Styled");
    EXPECT_EQ(image->ImageStyle->name, "Selected");
    The<Button>("Styled")->SetInteractable(false);
    EXPECT_EQ(image->ImageStyle->name, "Disabled");
    EXPECT_EQ(image->GetMaterial(), image->ImageStyle->ImageMaterial);
}

} // namespace
