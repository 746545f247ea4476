#include "engine/interface/CanvasMesh.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "support/InterfaceTest.h"

#include <fmt/core.h>

#include <set>

namespace {

using Images = InterfaceTest;

TEST_F(Images, FillInTheirDirection) {
    const struct {
        const char* direction;
        float fill;
        float area;
        Vec2 centre;
    } cases[] = {
        {"Right", 0.25f, 2500, {-37.5f, 0}},   {"Left", 0.25f, 2500, {37.5f, 0}},
        {"Up", 0.5f, 5000, {0, -25}},          {"Down", 7, 10000, {0, 0}},
        {"Clockwise", 0.125f, 1250, {25, 25}}, {"CounterClockwise", 0.25f, 2500, {-25, 25}},
        {"Clockwise", 0.875f, 8750, {0, 0}},
    };
    for (const auto& [direction, fill, area, centre] : cases) {
        Show(fmt::format(R"({{"name": "Bar", "rect": {{}}, "components": [
            {{"type": "Image", "kind": "Filled", "fillDirection": "{}", "fill": {}}}]}})",
                         direction, fill));
        const MeshBuilder& mesh = The<Image>("Bar")->Built();
        EXPECT_NEAR(AreaOf(mesh), area, 0.5) << direction;
        EXPECT_THAT(BoundsOf(mesh).Centre(), IsAbout(centre.x, centre.y)) << direction;
    }
}

struct FarAway : Graphic {
    int builds = 0;

    void Build(MeshBuilder& mesh) override {
        ++builds;
        mesh.AddQuad({-1000, 0, 10, 10}, GetColor());
    }
};

TEST_F(Images, AreMaskedByWhatTheyBuildAndBuiltOnlyAfterAChange) {
    Show(R"({"rect": {}, "components": [{"type": "Mask"}],
             "children": [{"name": "Far", "rect": {"anchoredPosition": [1000, 0]}}]})");
    const Ref<FarAway> graphic = Named("Far")->Add<FarAway>();
    const auto indexCount = [&] { return screen->Get<Canvas>()->UpdatedMesh().Indices().size(); };
    EXPECT_EQ(indexCount(), 6);
    graphic->GetRect().SetAnchoredPosition({});
    EXPECT_EQ(indexCount(), 0);
    EXPECT_EQ(graphic->builds, 1);
    graphic->GetRect().SetSizeDelta({5, 5});
    indexCount();
    EXPECT_EQ(graphic->builds, 2);
}

TEST_F(Images, LeaveTheCanvasWithTheCallThatDestroysThem) {
    for (void (Component::*destroy)() : {&Component::Destroy, &Component::DestroyNow}) {
        Show(R"({"use": "Ui/List", "set": {"View/Content.children": [{"use": "Ui/ListRow"}]}})");
        const Ref<Canvas> canvas = screen->Get<Canvas>();
        Frames();
        EXPECT_FALSE(canvas->UpdatedMesh().Indices().empty());
        for (const Ref<UiComponent>& component : Named("List")->AllInChildren<UiComponent>(Inactive::Include)) {
            (*component.*destroy)();
            canvas->UpdatedMesh();
        }
        EXPECT_TRUE(canvas->UpdatedMesh().Indices().empty());
        Frames(2);
    }
}

TEST_F(Images, GoWithTheirCanvasAndComeBackWhereTheyWere) {
    Show(R"({"name": "Inner", "rect": {"anchoredPosition": [200, 0]},
             "components": [{"type": "Canvas", "order": 1}, {"type": "Graphic"}]})");
    for (const Ref<Canvas>& canvas : {screen->Get<Canvas>(), The<Canvas>("Inner")}) {
        for (const bool on : {false, true}) {
            canvas->SetEnabled(on);
            Frames();
            EXPECT_EQ(static_cast<bool>(Ui::GraphicAt({840, 360})), on);
            EXPECT_THAT(RectOf("Inner")->Size(), IsAbout(100, 100));
        }
    }
}

class InterfacePictures : public InterfaceTest {
protected:
    InterfacePictures() : InterfaceTest(Drawn(640, 360)) {}

    static int CountOf(Color32 color) { return std::ranges::count(Render::LastPicture().pixels, color); }
};

TEST_F(InterfacePictures, ShowOrderMasksAndFading) {
    Show(R"({"rect": {"stretch": [0, 0, 0, 0]}, "components": [{"type": "Graphic", "color": "#000000"}]},
            {"name": "Window", "rect": {}, "components": [{"type": "Mask"}, {"type": "CanvasGroup"}], "children": [
                {"rect": {"sizeDelta": [900, 900]}, "components": [{"type": "Graphic", "color": "#FF0000"}]},
                {"name": "Top", "rect": {"anchoredPosition": [60, 0]}, "components": [{"type": "Graphic", "color": "#00FF00"}]}]})");
    Frames();
    EXPECT_EQ(CountOf({255, 0, 0}), 30 * 50);
    EXPECT_EQ(CountOf({0, 255, 0}), 20 * 50);

    Named("Top")->Destroy();
    The<CanvasGroup>("Window")->alpha = 0.2f;
    Frames();
    EXPECT_EQ(CountOf({51, 0, 0}), 50 * 50);
}

TEST_F(InterfacePictures, ShowThreeScriptsWithTheirOutline) {
    Show(
        R"({"name": "Title", "use": "Ui/Title", "fontSize": 200, "size": [300, 300],
            "set": {"Outline.color": "#FF0000", "Outline.width": 8}})");
    std::set<int> inks;
    // Characters that no face has would all be the same box.
    for (const char* letter : {"R", "Ж", "Я", "快", "赛"}) {
        The<Text>("Title")->SetText(letter);
        Frames();
        EXPECT_GT(CountOf({255, 255, 255}), 1500) << letter;
        EXPECT_GT(CountOf({255, 0, 0}), 500) << letter;
        inks.insert(CountOf({255, 255, 255}));
    }
    EXPECT_EQ(inks.size(), 5);
}

TEST_F(InterfacePictures, ShowACanvasInTheWorldBehindWhatIsNearer) {
    CreateFromJson(R"({"children": [{"components": [{"type": "Camera", "clear": "Color", "fieldOfView": 90}]},
        {"rect": {}, "position": [0, 0, 9], "scale": [0.01, 0.01, 0.01],
         "components": [{"type": "Canvas", "mode": "World"}, {"type": "Graphic", "color": "#00FF00"}]},
        {"rect": {}, "position": [0, 0, 18], "scale": [0.04, 0.04, 0.04],
         "components": [{"type": "Canvas", "mode": "World"}, {"type": "Graphic", "color": "#FF0000"}]}]})");
    Frames();
    EXPECT_NEAR(CountOf({0, 255, 0}), 20 * 20, 80);
    EXPECT_NEAR(CountOf({255, 0, 0}), 40 * 40 - 20 * 20, 240);
}

TEST_F(InterfacePictures, ShowAModelAmongTheGraphicsOfACameraWhileThatIsOn) {
    screen = CreateFromJson(R"({"children": [
        {"name": "Eye", "position": [50, 0, 0], "rotation": [0, 60, 0],
         "components": [{"type": "Camera", "orthographic": true, "clear": "Color"}]},
        {"rect": {}, "components": [{"type": "Canvas", "mode": "Camera", "camera": "../Eye"}], "children": [
            {"name": "Tile", "rect": {"sizeDelta": [200, 200]},
             "components": [{"type": "Graphic", "color": "#00FF00"}, {"type": "Mask"}], "children": [
                {"use": "Models/Karts/Kart.glb", "position": [0, -50, -300], "rotation": [0, 90, 0], "scale": [200, 200, 200]},
                {"rect": {"sizeDelta": [40, 40]}, "position": [0, 0, -600], "components": [{"type": "Graphic", "color": "#0000FF"}]}]}]}]})");
    Frames();
    EXPECT_EQ(CountOf({0, 0, 255}), 20 * 20);
    EXPECT_THAT(CountOf({0, 255, 0}), testing::AllOf(testing::Gt(1000), testing::Lt(8000)));
    EXPECT_GT(640 * 360 - CountOf({0, 0, 0}), 100 * 100 + 2000) << "the model reaches beyond the mask";

    EXPECT_EQ(Ui::GraphicAt({280, 220}), The<Graphic>("Tile"));
    The<Camera>("Eye")->SetEnabled(false);
    EXPECT_FALSE(Ui::GraphicAt({280, 220}));
}

} // namespace
