#include "core/widgets/WavyText.h"
#include "core/widgets/WidgetTest.h"
#include "engine/assets/Assets.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Font.h"
#include "engine/interface/text/Text.h"

namespace {

using testing::Each;
using testing::ElementsAre;

class TextEffects : public WidgetTest {
protected:
    Ref<WavyText> Wave(const std::string& words, float loopDelay) {
        Show(R"({"name": "Label", "use": "Ui/Label", "components": [{"type": "WavyText"}]})");
        label = The<Text>("Label");
        label->SetText(words);
        flat.assign(label->Vertices().begin(), label->Vertices().end());
        The<WavyText>("Label")->loopDelay = loopDelay;
        return The<WavyText>("Label");
    }
    std::vector<int> Lifts() {
        std::vector<int> lifts;
        for (const Text::Letter& letter : label->Letters())
            lifts.push_back(RoundToInt(label->Vertices()[letter.firstVertex].y - flat[letter.firstVertex].y));
        return lifts;
    }

    Ref<Text> label;
    std::vector<Vec3> flat;
};

TEST_F(TextEffects, WaveOnceAfterEachPause) {
    Wave("abcd fg", 0.09f);
    Frames(4);
    EXPECT_THAT(Lifts(), Each(0));
    Frames();
    EXPECT_THAT(Lifts(), ElementsAre(5, 10, 15, 0, 0, 0, 0));
    Frames(3);
    EXPECT_THAT(Lifts(), ElementsAre(5, 10, 15, 20, 0, 10, 0));
    Frames(3);
    EXPECT_THAT(Lifts(), Each(0));
}

TEST_F(TextEffects, WaveRoundTheTextWithoutAPause) {
    Wave("0123456789", 0);
    Frames();
    EXPECT_THAT(Lifts(), ElementsAre(20, 15, 10, 0, 0, 0, 0, 5, 10, 15));
}

TEST_F(TextEffects, SurviveTextsThatAreShortOrShrink) {
    for (const char* words : {"", "a", "a long one"}) {
        Wave(words, 0);
        Frames(3);
        label->SetText("b");
        Frames(12);
    }
}

TEST_F(TextEffects, TakeTheFontOfTheLanguage) {
    Texts::SetLanguage("ru");
    Wave("a", 0)->fontRU = Assets::Load<Font>("Fonts/Title");
    Frames();
    EXPECT_EQ(label->GetFont()->name, "Title");
}

TEST_F(TextEffects, TakeAStyleIfThereIsOne) {
    Show(R"({"name": "Bare", "use": "Ui/Label", "components": [{"type": "StyledText"}]},
            {"name": "Styled", "use": "Ui/Label", "components": [{"type": "StyledText", "textStyleDef":
                {"fontAsset": "Fonts/Title", "defaultFontSize": 50, "minFontSize": 9, "fontColor": "#FF0000"}}]})");
    EXPECT_EQ(The<Text>("Bare")->Size(), 22);
    label = The<Text>("Styled");
    EXPECT_THAT((std::array{label->Size(), label->MinSize(), label->MaxSize()}), ElementsAre(50, 9, 50));
    EXPECT_EQ(label->GetColor(), Color::red);
    EXPECT_EQ(label->GetFont()->name, "Title");
}

} // namespace
