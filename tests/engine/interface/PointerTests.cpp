#include "engine/input/InputFeed.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "support/InterfaceTest.h"

#include <fmt/core.h>

namespace {

std::string calls;

struct PressNotes : Component {
    void OnPointerDown(const Pointer&) override { calls += object->name + ".down "; }
    void OnPointerUp(const Pointer&) override { calls += object->name + ".up "; }
    void OnPointerClick(const Pointer&) override { calls += object->name + ".click "; }
    void OnPointerExit(const Pointer&) override { calls += object->name + ".exit "; }
};

struct DragNotes : Component {
    void OnPointerBeginDrag(const Pointer&) override { calls += "begin "; }
    void OnPointerDrag(const Pointer& pointer) override { calls += fmt::format("drag{} ", pointer.movement.x); }
    void OnPointerEndDrag(const Pointer&) override { calls += "end "; }
};

class Pointers : public InterfaceTest {
protected:
    Pointers() {
        Show(R"({"name": "List", "rect": {"sizeDelta": [600, 300]}, "components": [{"type": "Graphic"}], "children": [
            {"name": "A", "rect": {}, "children": [{"name": "Face", "rect": {}, "components": [{"type": "Graphic"}]}]},
            {"name": "B", "rect": {"anchoredPosition": [200, 0]}, "components": [{"type": "Graphic"}]}]},
            {"name": "Cover", "active": false, "rect": {},
             "components": [{"type": "Graphic"}, {"type": "CanvasGroup"}, {"type": "Canvas"}]})");
        for (const char* name : {"A", "B", "Cover"})
            Named(name)->Add<PressNotes>();
    }

    static std::string TakeCalls() { return std::exchange(calls, {}); }
};

TEST_F(Pointers, ComeInTheirOrder) {
    const Vec2 a = Finger::On(Named("A"));
    const struct {
        Function<void()> gesture;
        const char* expected;
    } cases[] = {
        {[&] { Finger().Press(a).Lift(); }, "A.down A.up A.click A.exit "},
        {[&] { Finger().Press(a).MoveBy({200, 0}).Lift(); }, "A.down A.exit A.up B.exit "},
        {[&] { Finger().Press(a).MoveBy({100, 0}).MoveBy({-100, 0}).Lift(); }, "A.down A.exit A.up A.click A.exit "},
        {[&] {
             Finger first = Finger(1).Press(a);
             Finger(2).Tap(Named("B"));
             first.Lift();
         },
         "A.down B.down B.up B.click B.exit A.up A.click A.exit "},
        {[&] { Named("List")->Add<DragNotes>(); }, ""},
        {[&] { Finger().Press(a).MoveBy({5, 0}).Lift(); }, "A.down A.up A.click A.exit "},
        {[&] { Finger().Press(a).MoveBy({20, 0}).MoveBy({3, 0}).Lift(); },
         "A.down begin A.up drag20 drag3 end A.exit "},
        {[&] { Named("A")->Add<DragNotes>(); }, ""},
        {[&] { Finger().Press(a).MoveBy({20, 0}).Lift(); }, "A.down begin drag20 A.up A.click end A.exit "},
        {[&] {
             Finger finger = Finger().Press(a);
             Named("A")->Destroy();
             finger.Hold(1).Lift();
         },
         "A.down "},
    };
    for (const auto& [gesture, expected] : cases) {
        gesture();
        EXPECT_EQ(TakeCalls(), expected);
    }
}

TEST_F(Pointers, StopAtTheTopmostGraphicThatTakesThem) {
    const struct {
        const char* what;
        Function<void()> change;
        const char* hit;
    } cases[] = {
        {"uncovered", [] {}, "Face"},
        {"covered", [&] { Named("Cover")->SetActive(true); }, "Cover"},
        {"invisible", [&] { The<CanvasGroup>("Cover")->alpha = 0; }, "Cover"},
        {"not blocking", [&] { The<CanvasGroup>("Cover")->blocksPointer = false; }, "Face"},
        {"group off", [&] { The<CanvasGroup>("Cover")->SetEnabled(false); }, "Cover"},
        {"lower order", [&] { The<Canvas>("Cover")->order = -1; }, "Face"},
        {"scaled to nothing", [&] { RectOf("A")->SetLocalScale({}); }, "List"},
        {"not taking", [&] { The<Graphic>("List")->takesPointer = false; }, "Cover"},
    };
    for (const auto& [what, change, hit] : cases) {
        change();
        EXPECT_EQ(Ui::GraphicAt({640, 360})->object->name, hit) << what;
    }
    EXPECT_FALSE(Ui::IsOver({.position = {5, 5}}));
}

TEST_F(Pointers, GoThroughWhatIsMaskedOrClear) {
    Show(R"({"rect": {"anchor": [0, 0]}, "components": [{"type": "Mask"}], "children": [
                {"rect": {"sizeDelta": [400, 100]}, "components": [{"type": "Graphic"}]}]},
            {"rect": {"anchor": [1, 0]},
             "components": [{"type": "Image", "sprite": "Ui/Kit/Ring.png", "alphaHitTestMinimumThreshold": 0.5}]})");
    EXPECT_TRUE(Ui::GraphicAt({90, 50}));
    EXPECT_FALSE(Ui::GraphicAt({110, 50}));
    EXPECT_TRUE(Ui::GraphicAt({1185, 50}));
    EXPECT_FALSE(Ui::GraphicAt({1230, 50}));
}

TEST_F(Pointers, TakeAButtonThroughItsStates) {
    const Ref<Button> button = Named("B")->Add<Button>();
    const Ref<CanvasGroup> group = screen->Add<CanvasGroup>();
    button->clicked.Add([] { calls += "clicked "; });

    Input::FeedHover(Finger::On(Named("B")));
    Frames();
    EXPECT_EQ(button->GetState(), Control::State::Highlighted);
    Finger finger = Finger().Press(Named("B"));
    EXPECT_EQ(button->GetState(), Control::State::Pressed);
    finger.Lift();
    EXPECT_EQ(button->GetState(), Control::State::Selected);
    EXPECT_EQ(TakeCalls(), "B.down B.up B.click clicked B.exit ");
    finger.Press({5, 5}).Lift();
    EXPECT_EQ(button->GetState(), Control::State::Normal);

    group->SetInteractable(false);
    EXPECT_EQ(button->GetState(), Control::State::Disabled);
    finger.Tap(Named("B"));
    EXPECT_EQ(TakeCalls(), "B.down B.up B.click B.exit ");
}

} // namespace
