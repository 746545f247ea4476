#include "engine/documents/Texts.h"
#include "engine/interface/Effects.h"
#include "engine/interface/text/Font.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "support/InterfaceTest.h"

namespace {

class Labels : public InterfaceTest {
protected:
    Labels() {
        Show(R"({"name": "Label", "use": "Ui/Label", "rect": {"sizeDelta": [200, 100]}, "set": {"Text.size": 20}})");
        label = The<Text>("Label");
    }

    std::string Shown(std::string_view text) {
        label->SetText(text);
        std::u32string codes;
        for (const Text::Letter& letter : label->Letters())
            codes += letter.code;
        return Texts::ToUtf8(codes);
    }
    float WidthOf(std::string_view text) {
        label->SetText(text);
        return label->Preferred().x;
    }
    Color32 ColorOf(int letter) { return label->Built().colors[label->Letters()[letter].firstVertex]; }

    Ref<Text> label;
};

TEST_F(Labels, ShowWhatIsNoTagAsItIsWritten) {
    const std::pair<const char*, const char*> cases[] = {
        {"a<COLOR=Red>b</Color><size=50%>c</size></size>", "abc"},
        {"a<br>b\r\nc", "a\nb\nc"},
        {R"(1<sprite="coins" index=0>)", "1\uFFFC"},
        {"1 < 2 <b> <size=-1> <size=nan> <color=#12> <", "1 < 2 <b> <size=-1> <size=nan> <color=#12> <"},
        {R"(<sprite="coins" index=7><sprite="../Body">)", R"(<sprite="coins" index=7><sprite="../Body">)"},
        {"a\xFF\xE5", "a\uFFFD\uFFFD"},
    };
    for (const auto& [written, shown] : cases)
        EXPECT_EQ(Shown(written), shown);
    label->SetMarkup(false);
    label->SetUpperCase(true);
    EXPECT_EQ(Shown("<size=900>ёж"), "<SIZE=900>ЁЖ");
}

TEST_F(Labels, NestSizesAndColours) {
    const float digit = WidthOf("1");
    EXPECT_NEAR(WidthOf("8<size=60>1<size=50%>1</size>1</size>1"), digit * (1 + 3 + 0.5f + 3 + 1), 0.01);

    label->SetColor({0, 0, 1, 0.5f});
    label->SetText("a<color=#FF0000>b<color=#00FF0080>c</color>d</color>e");
    const Color32 expected[] = {
        {0, 0, 255, 128}, {255, 0, 0, 128}, {0, 255, 0, 64}, {255, 0, 0, 128}, {0, 0, 255, 128}};
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(ColorOf(i), expected[i]) << i;
}

TEST_F(Labels, WrapAtWordsAndBetweenChineseCharacters) {
    label->SetMinSize(0);
    label->SetWrap(true);
    label->SetAlign(Align::TopLeft);
    const std::pair<const char*, char32_t> firstOfSecondLine[] = {{"mmmm mmmm xmmm", U'x'},
                                                                  {"mmmmmmm-xmmmmm", U'x'},
                                                                  {"mmmmmmmmmmmWmm", U'W'},
                                                                  {"一二三四五六七八九十。一二三四", U'十'},
                                                                  // No word is left alone in the last line.
                                                                  {"mmm mmm wmmm m", U'w'}};
    for (const auto& [text, expected] : firstOfSecondLine) {
        label->SetText(text);
        const auto isLow = [&](Text::Letter letter) { return label->Vertices()[letter.firstVertex].y < 15; };
        const auto first = std::ranges::find_if(label->Letters(), isLow);
        ASSERT_NE(first, label->Letters().end()) << text;
        EXPECT_EQ(first->code, expected) << text;
    }
}

TEST_F(Labels, ShrinkToFitButNotBelowTheirLeastSize) {
    label->SetMinSize(10);
    label->SetText("Far too long for two hundred");
    EXPECT_NEAR(BoundsOf(label->Built()).width, 197, 6);
    const float atLeastSize = WidthOf(std::string(60, 'H')) / 2;
    EXPECT_NEAR(BoundsOf(label->Built()).width, atLeastSize, 3);
}

TEST_F(Labels, ShrinkRatherThanCutAWord) {
    label->SetWrap(true);
    label->SetMinSize(10);
    label->SetText("mmmmmmmmmmmmmm");
    EXPECT_LT(BoundsOf(label->Built()).height, 20);
}

TEST_F(Labels, KeepMovedVerticesWithTheirOutlineUntilRebuilt) {
    label->object->Add<Outline>();
    label->SetText("I");
    const Rect flat = BoundsOf(label->Decorated());
    for (Vec3& vertex : label->Vertices())
        vertex.y += 64;
    Frames();
    EXPECT_THAT(BoundsOf(label->Decorated()).Min(), IsAbout(flat.x, flat.y + 64));
    label->Rebuild();
    EXPECT_EQ(BoundsOf(label->Decorated()), flat);
}

TEST_F(Labels, FollowTheLanguageAlsoWhileHidden) {
    The<LocalizedText>("Label")->SetKey("SHOWCASE_NAME");
    EXPECT_EQ(label->GetText(), "Your name");
    screen->SetActive(false);
    Texts::SetLanguage("ru");
    EXPECT_EQ(label->GetText(), "Твоё имя");
}

TEST_F(Labels, FallBackWhenAFaceIsNotInstalled) {
    Show(R"({"name": "Label", "rect": {}, "components": [{"type": "Text", "text": "a",
             "font": {"faces": [{"file": "Nowhere.otf"}, {"file": "NotoSans-Bold.ttf"}]}}]})");
    EXPECT_FALSE(The<Text>("Label")->Built().indices.empty());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Nowhere.otf")));
}

} // namespace
