/*
 * Times the layout, text and mesh work of an interface that is not drawn. Two benchmarks share the
 * Board, whose constructor builds a grid and runs one frame before the timed loop; they differ in
 * whether all texts and images change before each frame. The third changes a few texts and runs
 * engine frames without asking for a mesh.
 */
#include "engine/interface/Canvas.h"
#include "engine/interface/CanvasMesh.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "support/EngineTest.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

namespace {

/// 500 elements in four levels of layouts: 100 cells, each a row of an icon and a column of two texts.
class Board {
public:
    Board() {
        screen = engine.CreateFromJson(
            R"({"rect": {}, "components": [{"type": "Canvas"}, {"type": "Row", "controlWidth": true}]})");
        const Ref<SceneObject> column = engine.CreateFromJson(
            R"({"rect": {}, "components": [{"type": "Column", "controlWidth": true, "controlHeight": true}]})");
        const Ref<SceneObject> cell = engine.CreateFromJson(R"({"use": "Ui/Plate",
            "components": [{"type": "Row", "controlWidth": true, "controlHeight": true}], "children": [
            {"use": "Ui/Icon"},
            {"rect": {}, "components": [{"type": "Column", "controlWidth": true, "controlHeight": true}],
             "children": [{"use": "Ui/Label"}, {"use": "Ui/Title", "set": {"Text.size": 20}}]}]})");
        // The column is filled before it is copied, so ten cells times ten columns make 100. In
        // the other order the screen would get empty columns.
        for (int i = 0; i < 10; ++i)
            SceneObject::Create(cell, column);
        for (int i = 0; i < 10; ++i)
            SceneObject::Create(column, screen);
        texts = screen->AllInChildren<Text>();
        images = screen->AllInChildren<Image>();
        ChangeAll();
        // Takes the first layout and mesh out of the timing, so that a loop without changes starts
        // from a settled screen.
        Frame();
    }

    void ChangeTexts(std::size_t count) {
        // The count must not exceed the number of texts. With 200 texts, the first goes from "Lap
        // 1" to "Lap 201" in the next round, so each gets new content.
        for (const Ref<Text>& text : std::span(texts).first(count))
            text->SetText(fmt::format("Lap {}", ++changes % 1999));
    }
    void ChangeAll() {
        ChangeTexts(texts.size());
        // Alpha stays between 0.5 and 0.8. After 200 changes it is 0.5 + 4 / 20 = 0.7, after 400
        // it is 0.55.
        for (const Ref<Image>& image : images)
            image->SetAlpha(0.5f + static_cast<float>(changes % 7) / 20);
    }
    /// All that a drawn frame does before the graphics library takes over.
    void Frame() {
        TestEngine::Frames();
        benchmark::DoNotOptimize(screen->Get<Canvas>()->UpdatedMesh().Vertices().data());
    }

private:
    // Stands first, so that it is built before the references below and destroyed after them.
    TestEngine engine;
    Ref<SceneObject> screen;
    std::vector<Ref<Text>> texts;
    std::vector<Ref<Image>> images;
    int changes = 0;
};

void InterfaceWhereAllChanges(benchmark::State& state) {
    Board board;
    for (auto _ : state) {
        board.ChangeAll();
        board.Frame();
    }
}

void InterfaceWhereNothingChanges(benchmark::State& state) {
    Board board;
    for (auto _ : state)
        board.Frame();
}

/// The race display's load in a run that draws nothing.
void UnseenInterfaceWithFiveRunningTexts(benchmark::State& state) {
    TestEngine engine;
    const Ref<SceneObject> screen = engine.CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"use": "Ui/Title"}, {"use": "Ui/Title"}, {"use": "Ui/Title"}, {"use": "Ui/Title"}, {"use": "Ui/Title"}]})");
    const std::vector<Ref<Text>> texts = screen->AllInChildren<Text>();
    int ticks = 0;
    for (auto _ : state) {
        // The number grows with each text, so none is set to what it showed before.
        for (const Ref<Text>& text : texts)
            text->SetText(std::to_string(++ticks));
        TestEngine::Frames();
    }
}

} // namespace

BENCHMARK(InterfaceWhereAllChanges)->Unit(benchmark::kMillisecond);
BENCHMARK(InterfaceWhereNothingChanges)->Unit(benchmark::kMillisecond);
BENCHMARK(UnseenInterfaceWithFiveRunningTexts)->Unit(benchmark::kMicrosecond);
