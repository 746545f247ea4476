#include "engine/render/SceneScale.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

/// What the scale comes to on a display that shows 60 pictures a second, when a frame takes this long to draw.
float ScaleFor(const std::function<double(float)>& drawingTime, int height = 1080) {
    SceneScale scale;
    scale.BeginAnew(height);
    for (int frame = 0; frame < 600; ++frame) {
        const double hitch = frame % 10 == 0 ? 0.2 : 0;
        scale.Note(std::ceil(drawingTime(scale.Current()) * 60 - 0.01) / 60 + hitch, 60);
    }
    return scale.Current();
}

TEST(SceneScale, IsAsFineAsTheFrameRateAllows) {
    EXPECT_EQ(ScaleFor([](float) { return 0.01; }), 1) << "fast enough, but for some hitches";
    EXPECT_NEAR(ScaleFor([](float scale) { return 0.03 * scale * scale; }), 0.64, 0.001);
    EXPECT_EQ(ScaleFor([](float scale) { return 0.2 * scale * scale; }), 0.5f) << "the picture must stay one";
    EXPECT_EQ(ScaleFor([](float scale) { return 0.2 * scale * scale; }, 720), 0.75f);
    EXPECT_EQ(ScaleFor([](float) { return 0.03; }), 1) << "it isn't the drawing that takes the time";
}

TEST(SceneScale, TriesMoreAgainInAnotherScene) {
    SceneScale scale;
    scale.BeginAnew(1080);
    for (int frame = 0; frame < 30; ++frame)
        scale.Note(0.03, 60);
    EXPECT_FLOAT_EQ(scale.Current(), 0.8f);
    scale.BeginAnew(1080);
    EXPECT_EQ(scale.Current(), 1);
}

} // namespace
