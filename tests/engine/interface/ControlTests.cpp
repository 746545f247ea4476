#include "engine/input/InputFeed.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/Text.h"
#include "support/Allocations.h"
#include "support/InterfaceTest.h"

namespace {

class Controls : public InterfaceTest {
protected:
    Controls() {
        Show(R"({"use": "Ui/Toggle", "rect": {"anchor": [0, 0]}}, {"use": "Ui/Slider", "rect": {"anchor": [1, 0]}},
                {"use": "Ui/TextField", "rect": {"anchor": [0, 1]}},
                {"use": "Ui/List", "rect": {"sizeDelta": [500, 206]},
                 "children": [{"use": "Ui/Box", "size": [0, 1184]}]})");
        toggle = screen->InChildren<Toggle>();
        slider = screen->InChildren<Slider>();
        field = screen->InChildren<TextInput>();
        list = screen->InChildren<ScrollView>();
        Frames();
    }

    static void Strike(Key key) {
        Input::FeedKey(key, true);
        Input::FeedKey(key, false);
        Frames();
    }
    static void Write(std::string_view text) {
        Input::FeedText(text);
        Frames();
    }
    float Scrolled() const { return list->content->AnchoredPosition().y; }

    Ref<Toggle> toggle;
    Ref<Slider> slider;
    Ref<TextInput> field;
    Ref<ScrollView> list;
};

TEST_F(Controls, TellOfChangesUnlessTheyAreSetQuietly) {
    int notices = 0;
    const auto count = [&](const auto&) { ++notices; };
    toggle->changed.Add(count);
    slider->changed.Add(count);
    field->changed.Add(count);
    list->scrolled.Add(count);
    const struct {
        const char* what;
        Function<void()> set;
        int notices;
    } cases[] = {
        {"toggle", [&] { toggle->SetOn(true); }, 1},
        {"toggle again", [&] { toggle->SetOn(true); }, 0},
        {"toggle quietly", [&] { toggle->SetQuietly(false); }, 0},
        {"slider", [&] { slider->SetValue(3); }, 1},
        {"slider past its end again", [&] { slider->SetValue(2); }, 0},
        {"slider quietly", [&] { slider->SetQuietly(0.8f); }, 0},
        {"slider's range", [&] { slider->SetRange(0, 0.5f); }, 0},
        {"text", [&] { field->SetText("a"); }, 1},
        {"text again", [&] { field->SetText("a"); }, 0},
        {"text quietly", [&] { field->SetQuietly("b"); }, 0},
        {"list", [&] { list->SetPosition({0, 0.5f}); }, 1},
        {"list again", [&] { list->SetPosition({0, 0.5f}); }, 0},
        {"list quietly", [&] { list->SetQuietly({0, 0}); }, 0},
    };
    for (const auto& [what, set, expected] : cases) {
        notices = 0;
        set();
        EXPECT_EQ(notices, expected) << what;
        Frames();
        EXPECT_EQ(notices, expected) << what;
    }
    EXPECT_FALSE(toggle->IsOn());
    EXPECT_EQ(slider->Value(), 0.5f);
    EXPECT_EQ(field->GetText(), "b");
    EXPECT_EQ(Scrolled(), 1000);
}

TEST_F(Controls, InAGroupKeepOneOn) {
    const Ref<ToggleGroup> group = screen->Add<ToggleGroup>();
    const Ref<Toggle> other = CreateFrom(toggle, screen);
    other->GetRect().SetAnchoredPosition({100, 0});
    toggle->SetGroup(group);
    other->SetGroup(group);
    Frames();
    EXPECT_EQ(group->Chosen(), toggle);

    Finger().Tap(toggle->object);
    EXPECT_TRUE(toggle->IsOn());
    Finger().Tap(other->object);
    EXPECT_TRUE(other->IsOn());
    EXPECT_FALSE(toggle->IsOn());
    EXPECT_FALSE(toggle->object->Find("On")->ActiveSelf());
}

TEST_F(Controls, SlideUnderTheFinger) {
    slider->SetRange(10, 30);
    Finger finger = Finger().Press(slider->object);
    EXPECT_FLOAT_EQ(slider->Value(), 20);
    finger.MoveBy({-50, 300});
    EXPECT_FLOAT_EQ(slider->Value(), 15);
    EXPECT_THAT(Finger::On(slider->object->Find("Knob")), IsAbout(1110, 20));
}

TEST_F(Controls, TakeWhatIsTypedWhileTheyHaveTheFocus) {
    std::vector<std::string> endings;
    field->ended.Add([&](std::string text) { endings.push_back(std::move(text)); });
    field->characterLimit = 9;
    Write("lost");
    Finger().Tap(field->object);
    Write("Ёж快x");
    Strike(Key::Left);
    Strike(Key::Backspace);
    Write("<br>😀😀");
    EXPECT_EQ(field->GetText(), "Ёж<br>😀x");
    EXPECT_EQ(field->object->Find("Label")->Get<Text>()->Letters().size(), 8);

    Strike(Key::Home);
    Strike(Key::Delete);
    Strike(Key::Enter);
    Write("lost");
    EXPECT_THAT(endings, testing::ElementsAre("ж<br>😀x"));
    EXPECT_EQ(field->GetText(), endings.back());
}

TEST_F(Controls, GiveBackOnEscapeWhatWasThereBeforeTheTyping) {
    std::string ending;
    field->ended.Add([&](std::string text) { ending = std::move(text); });
    field->SetText("Ada");
    Finger().Tap(field->object);
    Write(" L");
    Strike(Key::Escape);
    EXPECT_EQ(field->GetText(), "Ada");
    EXPECT_EQ(ending, "Ada");
}

TEST_F(Controls, KeepTheCaretOfALongTextInSight) {
    Finger().Tap(field->object);
    Write(std::string(60, 'W'));
    const Ref<SceneObject> caret = field->object->Find("Caret");
    EXPECT_NEAR(Finger::On(caret).x, 303, 1);
    Frames(60);
    EXPECT_EQ(AllocationsDuring([] { Frames(10); }), 0) << "while it waits for more";
    Strike(Key::Home);
    EXPECT_NEAR(Finger::On(caret).x, 17, 1);
}

TEST_F(Controls, ScrollByDragFlingAndWheel) {
    EXPECT_THAT(list->Position(), IsAbout(0, 1));
    Finger finger = Finger().Press(list->object).MoveBy({30, 100}).Hold(30).Lift().Hold(10);
    EXPECT_THAT(list->content->AnchoredPosition(), IsAbout(0, 100));

    finger.Press(list->object).MoveBy({0, 20}).MoveBy({0, 20}).MoveBy({0, 20}).Lift().Hold(10);
    EXPECT_GT(Scrolled(), 250);
    finger.Press(list->object).Lift();
    const float caught = Scrolled();
    Frames(10);
    EXPECT_EQ(Scrolled(), caught);

    Input::FeedHover(Finger::On(list->object));
    Input::FeedWheel(100);
    Frames();
    EXPECT_EQ(Scrolled(), 0);
}

TEST_F(Controls, SpringBackFromBeyondTheEnd) {
    Finger finger = Finger().Press(list->object).MoveBy({0, -200});
    EXPECT_THAT(Scrolled(), testing::AllOf(testing::Lt(-20), testing::Gt(-100)));
    finger.Lift().Hold(50);
    EXPECT_EQ(Scrolled(), 0);
}

TEST_F(Controls, ScrollUnderTheLaterOfTwoFingers) {
    Finger first = Finger(1).Press(list->object).MoveBy({0, 50});
    Finger second = Finger(2).Press(Finger::On(list->object) - Vec2{0, 80}).MoveBy({0, 20});
    first.MoveBy({0, 5}).Lift();
    EXPECT_EQ(Scrolled(), 70);
    second.MoveBy({0, 20});
    EXPECT_EQ(Scrolled(), 90);
}

} // namespace
