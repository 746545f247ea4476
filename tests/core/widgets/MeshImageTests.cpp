#include "core/widgets/MyNineSliceImage.h"
#include "core/widgets/PlainShapes.h"
#include "core/widgets/WidgetTest.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Render.h"
#include "engine/render/Sprite.h"

#include <fmt/core.h>

namespace {

class MeshImages : public WidgetTest {
protected:
    const MeshBuilder& MeshOf(std::string_view component, Vec2 size) {
        Show(fmt::format(
            R"({{"name": "Image", "rect": {{"anchor": [0, 0], "sizeDelta": [{}, {}]}}, "components": [{}]}})", size.x,
            size.y, component));
        return The<Graphic>("Image")->Built();
    }
};

TEST_F(MeshImages, CoverWhatTheirShapeCovers) {
    const std::pair<const char*, float> cases[] = {
        {R"({"type": "StripeImage", "capSize": 0})", 100},
        {R"({"type": "StripeImage", "capSize": 1})", 100},
        {R"({"type": "BorderImage"})", 100 - 6 * 6},
        {R"({"type": "VertexImage"})", 100},
        {R"({"type": "FillImage"})", 100},
        {R"({"type": "DragHelperImage"})", 0},
    };
    for (const auto& [component, area] : cases)
        EXPECT_EQ(AreaOf(MeshOf(component, {10, 10})), area) << component;
}

TEST_F(MeshImages, MultiplyTheirColoursByTheTint) {
    const MeshBuilder& stripe =
        MeshOf(R"({"type": "StripeImage", "color": "#FFFF00", "capColor": "#FF00FF"})", {100, 10});
    EXPECT_EQ(stripe.colors[0], Color32(255, 0, 0));
    EXPECT_EQ(stripe.colors[2], Color32(255, 255, 0));
    EXPECT_EQ(stripe.positions[2].x, 25);

    const MeshBuilder& quad =
        MeshOf(R"({"type": "VertexImage", "color": "#FFFF00", "vertexBottomRight": {"color": "#00FFFF"}})", {100, 10});
    EXPECT_EQ(quad.colors[2], Color32(0, 255, 0));
    EXPECT_THAT(quad.positions[2].XY(), IsAbout(100, 0));
}

TEST_F(MeshImages, FindPlacesBetweenAndBeyondFourCorners) {
    const std::pair<Vec2, Vec2> cases[] = {
        {{0, 0}, {0, 0}}, {{1, 0}, {4, 0}}, {{0, 1}, {2, 2}}, {{0.5f, 0.5f}, {2.75f, 1}}, {{2, -1}, {8, -2}}};
    for (const auto& [share, place] : cases)
        EXPECT_THAT(VertexImage::BilinearInterpolate(share, {0, 0}, {4, 0}, {5, 2}, {2, 2}), IsAbout(place.x, place.y));
}

TEST_F(MeshImages, SkewAndPassTheirSizeToTheMaterial) {
    const MeshBuilder& mesh =
        MeshOf(R"({"type": "DynamicImage", "SkewX": 45, "SkewY": 45, "color": "#FF0000"})", {640, 180});
    EXPECT_THAT(mesh.colors, testing::Each(Color32(128, 64, 0, 3)));
    EXPECT_THAT(mesh.positions[1].XY(), IsAbout(180, 180));
    EXPECT_THAT(mesh.positions[3].XY(), IsAbout(640, 640));
}

TEST_F(MeshImages, CropTheirPictureEquallyOnBothSides) {
    const char* image = R"({"type": "FillImage", "sprite": "Ui/Icons/Coin.png"})";
    EXPECT_THAT(MeshOf(image, {200, 100}).uvs[0], IsAbout(0, 0.25));
    EXPECT_THAT(MeshOf(image, {25, 100}).uvs[2], IsAbout(0.625, 1));
}

TEST_F(MeshImages, ScaleTheirNineSlices) {
    const struct {
        const char* fields;
        const char* border;
        Vec2 size;
        Vec2 corner;
        int quads;
    } cases[] = {
        {R"("automaticBorderScale": true)", "20, 20, 20, 20", {200, 50}, {10, 10}, 9},
        {R"("automaticBorderScale": true)", "20, 0, 20, 0", {400, 200}, {40, 0}, 9},
        {R"("borderScale": 2)", "30, 10, 30, 10", {100, 200}, {50, 20}, 9},
        {R"("fillCenter": false)", "30, 10, 30, 10", {100, 200}, {30, 10}, 8},
        {R"("fillCenter": false)", "0, 0, 0, 0", {100, 200}, {100, 200}, 1},
    };
    for (const auto& [fields, border, size, corner, quads] : cases) {
        const MeshBuilder& mesh = MeshOf(fmt::format(R"({{"type": "MyNineSliceImage", "kind": "Sliced", {},
            "sprite": {{"texture": "Ui/Icons/Coin.png", "area": [0, 0, 100, 100], "border": [{}]}}}})",
                                                     fields, border),
                                         size);
        EXPECT_THAT(mesh.positions[2].XY(), IsAbout(corner.x, corner.y)) << fields;
        EXPECT_EQ(mesh.VertexCount(), 4 * quads) << fields;
    }
}

TEST_F(MeshImages, ShowAnotherSpriteForAsLongAsItIsSet) {
    MeshOf(R"({"type": "MyNineSliceImage", "kind": "Sliced", "sprite": "Ui/Icons/Coin.png"})", {200, 200});
    MyNineSliceImage& image = *The<MyNineSliceImage>("Image");
    const Ref<Sprite> own = image.GetSprite(), framed = Sprite::Create(own->texture);
    framed->border = {10, 10, 10, 10};
    const auto countQuads = [&] { return image.Built().VertexCount() / 4; };
    EXPECT_EQ(countQuads(), 1);

    image.SetOverrideSprite(framed);
    EXPECT_EQ(countQuads(), 9);
    EXPECT_EQ(image.GetSprite(), own);
    image.SetFillCenter(false);
    EXPECT_EQ(countQuads(), 8);
    image.SetType(MyNineSliceImage::Type::Simple);
    EXPECT_EQ(countQuads(), 1);

    image.SetType(MyNineSliceImage::Type::Sliced);
    image.SetOverrideSprite({});
    EXPECT_EQ(countQuads(), 1);
}

class SizedPlates : public WidgetTest {
protected:
    SizedPlates() : WidgetTest(Drawn(640, 360)) {}

    static std::vector<Color32> NextPicture() {
        Frames();
        return Render::LastPicture().pixels;
    }
};

TEST_F(SizedPlates, KeepTheirShapeUnderATintOrATurnedCameraAndFadeWithTheirGroup) {
    screen = CreateFromJson(R"({"children": [
        {"name": "Eye", "components": [{"type": "Camera", "orthographic": true, "clear": "Color"}]},
        {"rect": {}, "components": [{"type": "Canvas", "mode": "Camera", "camera": "../Eye"}], "children": [
            {"name": "Plate", "rect": {"sizeDelta": [400, 200]}, "components": [
                {"type": "DynamicImage", "ImageStyle": "Ui/Styles/Selected"}, {"type": "Button"}, {"type": "CanvasGroup"}]}]}]})");
    const std::vector<Color32> plain = NextPicture();
    The<Button>("Plate")->SetInteractable(false);
    Named("Eye")->transform->SetRotation(Quat::FromEuler({0, 80, 0}));
    const auto isAlike = [](Color32 a, Color32 b) { return std::abs(a.b - b.b) < 16; };
    EXPECT_TRUE(std::ranges::equal(NextPicture(), plain, isAlike));

    const int opaqueBlue = Render::LastPicture().At(320, 180).b;
    The<CanvasGroup>("Plate")->alpha = 0.25f;
    Frames();
    EXPECT_NEAR(Render::LastPicture().At(320, 180).b, opaqueBlue / 4, 2);
}

} // namespace
