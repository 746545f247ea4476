#include "engine/device/Screen.h"
#include "engine/interface/Ui.h"
#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "support/InterfaceTest.h"

#include <fmt/core.h>

namespace {

class Rectangles : public InterfaceTest {
protected:
    /// On the screen.
    Rect AreaOf(std::string_view name) const {
        const std::array<Vec3, 4> corners = RectOf(name)->WorldCorners();
        return Rect::Between(corners[0].XY(), corners[2].XY());
    }
};

TEST_F(Rectangles, StandWhereTheirAnchorsSay) {
    const std::pair<const char*, Rect> cases[] = {
        {R"({})", {590, 310, 100, 100}},
        {R"({"anchor": [1, 1], "anchoredPosition": [-10, -20], "sizeDelta": [200, 50]})", {1070, 650, 200, 50}},
        {R"({"stretch": [1, 2, 3, 4]})", {1, 2, 1276, 714}},
        {R"({"anchorMin": [0.5, 0], "anchorMax": [1, 0], "offsetMin": [10, 5], "offsetMax": [-10, 45]})",
         {650, 5, 620, 40}},
    };
    for (const auto& [rect, expected] : cases) {
        Show(fmt::format(R"({{"name": "Box", "rect": {}}})", rect));
        EXPECT_EQ(AreaOf("Box"), expected) << rect;
    }
}

TEST_F(Rectangles, FollowTheirParentAtOnce) {
    Show(R"({"name": "Outer", "rect": {}, "children": [{"name": "Inner", "rect": {"stretch": [10, 10, 10, 10]}}]})");
    RectOf("Outer")->SetSizeDelta({400, 200});
    EXPECT_THAT(RectOf("Inner")->Size(), IsAbout(380, 180));
    RectOf("Outer")->SetPivot({0, 0});
    EXPECT_EQ(AreaOf("Inner"), (Rect{650, 370, 380, 180}));

    RectOf("Inner")->SetSize(Axis::Horizontal, 100);
    EXPECT_THAT(RectOf("Inner")->SizeDelta(), IsAbout(-300, -20));
    RectOf("Inner")->SetPosition({840, 470, 0});
    EXPECT_THAT(RectOf("Inner")->AnchoredPosition(), IsAbout(0, 10));
}

TEST_F(Rectangles, KeepTheirAnchoredPlaceWhenCopiedAndTheirWorldPlaceWhenMoved) {
    Show(R"({"name": "Small", "rect": {}},
            {"name": "Box", "rect": {"anchor": [0, 0], "anchoredPosition": [5, 5], "sizeDelta": [10, 10]}})");
    SceneObject::Create(Named("Box"), Named("Small"))->name = "Copy";
    EXPECT_EQ(AreaOf("Copy"), (Rect{595, 315, 10, 10}));
    Named("Box")->SetParent(Named("Small"), Keep::World);
    EXPECT_EQ(AreaOf("Box"), (Rect{5, 5, 10, 10}));
    EXPECT_THAT(RectOf("Box")->AnchoredPosition(), IsAbout(-585, -305));
}

TEST_F(Rectangles, FillAPhonesScreenAndKeepToItsSafeArea) {
    Show(R"({"name": "Safe", "use": "Ui/SafeArea"})");
    Screen::SetResolution(2400, 1080);
    Frames();
    EXPECT_THAT(screen->Get<RectTransform>()->Size(), IsAbout(1440, 648));
    ASSERT_GT(Screen::SafeArea().x, 0);
    EXPECT_THAT(AreaOf("Safe").Min(), IsAbout(Screen::SafeArea().x, Screen::SafeArea().y));
    EXPECT_THAT(AreaOf("Safe").Size(), IsAbout(Screen::SafeArea().width, Screen::SafeArea().height));
}

TEST_F(Rectangles, FillTheViewOfTheirCamera) {
    screen = CreateFromJson(R"({"children": [
        {"name": "Eye", "position": [3, 4, 0], "components": [{"type": "Camera", "orthographic": true}]},
        {"name": "Menu", "rect": {}, "components": [{"type": "Canvas", "mode": "Camera", "camera": "../Eye"}],
         "children": [{"name": "Corner", "rect": {"anchor": [0, 0]}, "components": [{"type": "Graphic"}]}]}]})");
    Frames();
    EXPECT_THAT(AreaOf("Menu").Centre(), IsAbout(3, 4));
    EXPECT_FLOAT_EQ(AreaOf("Menu").height, 10);
    EXPECT_THAT(Finger::On(Named("Corner")), IsAbout(50, 50));
    EXPECT_EQ(Ui::GraphicAt({99, 99}), The<Graphic>("Corner"));
    EXPECT_FALSE(Ui::GraphicAt({101, 99}));
}

class Layouts : public Rectangles {};

TEST_F(Layouts, GiveARowItsWidthAtTheEndOfTheFrame) {
    Show(R"({"name": "Row", "rect": {},
             "components": [{"type": "Row", "spacing": 5, "padding": [1, 0, 2, 0]}, {"type": "SizeFitter", "width": true}],
             "children": [{"name": "A", "rect": {"sizeDelta": [10, 10]}}, {"name": "B", "rect": {"sizeDelta": [20, 10]}},
                          {"name": "C", "rect": {"sizeDelta": [40, 10]}}]})");
    const struct {
        const char* what;
        Function<void()> change;
        float width;
    } cases[] = {
        {"made", [] {}, 83},
        {"child resized", [&] { RectOf("A")->SetSize(Axis::Horizontal, 30); }, 103},
        {"child hidden", [&] { Named("B")->SetActive(false); }, 78},
        {"child added", [&] { SceneObject::Create(Named("C"), Named("Row")); }, 123},
        {"child destroyed", [&] { Named("A")->Destroy(); }, 88},
        {"child moved out", [&] { Named("C")->SetParent(screen); }, 43},
    };
    for (const auto& [what, change, width] : cases) {
        float atOnce = 0;
        float atTheEnd = 0;
        const float before = RectOf("Row")->Size().x;
        RectOf("Row")->Start([&]() -> Routine {
            change();
            atOnce = RectOf("Row")->Size().x;
            co_await EndOfFrame();
            atTheEnd = RectOf("Row")->Size().x;
        });
        Frames();
        EXPECT_EQ(atOnce, before) << what;
        EXPECT_EQ(atTheEnd, width) << what;
    }
}

TEST_F(Layouts, ShareTheRoomOfARow) {
    const struct {
        float room;
        float flexible;
        Vec2 widths;
        float start;
    } cases[] = {{100, 0, {50, 100}, 0}, {225, 0, {75, 150}, 0}, {400, 0, {100, 200}, 50}, {400, 1, {200, 200}, 0}};
    for (const auto& [room, flexible, widths, start] : cases) {
        Show(fmt::format(R"({{"rect": {{"anchor": [0, 0], "sizeDelta": [{}, 100]}},
            "components": [{{"type": "Row", "controlWidth": true, "align": "Centre"}}], "children": [
            {{"name": "A", "rect": {{}}, "components": [{{"type": "LayoutItem", "least": [50, 0], "preferred": [100, 0],
                                                         "flexible": [{}, 0]}}]}},
            {{"rect": {{}}, "components": [{{"type": "LayoutItem", "least": [999, 0], "ignore": true}}]}},
            {{"name": "B", "rect": {{}}, "components": [{{"type": "LayoutItem", "least": [100, 0], "preferred": [200, 0]}}]}}]}})",
                         room, flexible));
        Ui::LayoutNow();
        EXPECT_EQ(AreaOf("A"), (Rect{start, 0, widths.x, 100})) << room;
        EXPECT_EQ(AreaOf("B"), (Rect{start + widths.x, 0, widths.y, 100})) << room;
    }
}

TEST_F(Layouts, GrowWithAWrappedTextDeepInside) {
    Show(R"({"name": "Outer", "rect": {"sizeDelta": [200, 0]},
             "components": [{"type": "Column", "controlWidth": true, "controlHeight": true}, {"type": "SizeFitter", "height": true}],
             "children": [{"rect": {}, "components": [{"type": "Row", "controlWidth": true, "controlHeight": true}],
                           "children": [{"name": "Words", "rect": {}, "components": [{"type": "Text", "text": "One", "wrap": true}]}]}]})");
    Frames();
    const float line = RectOf("Outer")->Size().y;
    EXPECT_GT(line, 24);
    The<Text>("Words")->SetText("Enough words for two lines");
    Frames();
    EXPECT_FLOAT_EQ(RectOf("Outer")->Size().y, 2 * line);
}

TEST_F(Layouts, FillAGridRowByRowAndAgainWhenSwitchedOn) {
    Show(R"({"name": "Grid", "rect": {"anchor": [0, 1], "sizeDelta": [110, 0]},
             "components": [{"type": "Grid", "cellSize": [50, 20], "spacing": [10, 5]}, {"type": "SizeFitter", "height": true}],
             "children": [{"rect": {}}, {"name": "Second", "rect": {}}, {"name": "Third", "rect": {}}]})");
    Frames();
    EXPECT_EQ(AreaOf("Second"), (Rect{60, 700, 50, 20}));
    EXPECT_EQ(RectOf("Grid")->Size().y, 45);

    RectOf("Third")->SetAnchoredPosition({500, 0});
    The<Grid>("Grid")->SetEnabled(false);
    The<Grid>("Grid")->SetEnabled(true);
    Frames();
    EXPECT_EQ(AreaOf("Third"), (Rect{0, 675, 50, 20}));
}

TEST_F(Layouts, CatchUpWithWhatChangedWhileHidden) {
    Show(
        R"({"name": "Row", "rect": {}, "components": [{"type": "Row", "controlWidth": true}, {"type": "SizeFitter", "width": true}],
             "children": [{"name": "Words", "rect": {}, "components": [{"type": "Text", "text": "1"}]}]})");
    Frames();
    const float digit = RectOf("Row")->Size().x;
    screen->SetActive(false);
    The<Text>("Words")->SetText("888");
    Frames();
    screen->SetActive(true);
    Frames();
    EXPECT_NEAR(RectOf("Row")->Size().x, 3 * digit, 0.01);
}

} // namespace
