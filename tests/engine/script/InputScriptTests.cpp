#include "engine/base/Files.h"
#include "engine/documents/Json.h"
#include "engine/interface/controls/Button.h"
#include "engine/script/InputScript.h"
#include "engine/time/Time.h"
#include "support/InterfaceTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Scripts : public InterfaceTest {
protected:
    static InputScript::State Play(std::string_view steps, const Function<void()>& afterFrame = [] {}) {
        InputScript script(Json::ParseOrThrow(steps));
        InputScript::State state{};
        while ((state = script.Advance()) == InputScript::State::Running) {
            Frames();
            afterFrame();
        }
        return state;
    }
};

TEST_F(Scripts, HoldKeysAndTouchesForTheirTime) {
    std::string frames;
    const auto note = [&] { frames += Input::Primary().held ? 'T' : Input::KeyHeld(Key::Left) ? 'k' : '.'; };
    EXPECT_EQ(
        Play(
            R"([{"at": 0.04, "key": "Left", "for": 0.16}, {"after": 0.06, "touch": [0.5, 0], "to": [1, 0], "for": 0.04}])",
            note),
        InputScript::State::Done);
    EXPECT_EQ(frames, "..kkkTTkkk.");
    EXPECT_THAT(Input::Primary().position, IsAbout(1280, 0));
}

TEST_F(Scripts, WaitUntilAButtonCanBeReached) {
    Show(R"({"name": "Go", "rect": {}, "components": [{"type": "Graphic"}, {"type": "Button"}]},
            {"name": "Cover", "rect": {}, "components": [{"type": "Graphic"}]})");
    std::vector<int> clicks;
    The<Button>("Go")->clicked.Add([&] { clicks.push_back(Time::Frame()); });
    Named("Cover")->DestroyAfter(1);
    EXPECT_EQ(Play(R"([{"press": "Go"}, {"press": "Go"}])"), InputScript::State::Done);
    EXPECT_THAT(clicks, ElementsAre(testing::Gt(50), testing::Gt(55)));
}

TEST_F(Scripts, PressAButtonOnlyWhenItRests) {
    Show(R"({"name": "Go", "rect": {"sizeDelta": [80, 40]}, "components": [{"type": "Graphic"}, {"type": "Button"}]})");
    const Ref<Button> button = The<Button>("Go");
    int clicks = 0;
    button->clicked.Add([&] { ++clicks; });
    // As a popup that opens in frames as long as the tap.
    const auto grow = [&, place = 300.0f]() mutable {
        place = std::max(0.0f, place - 60);
        button->Get<RectTransform>()->SetAnchoredPosition({0, place});
    };
    EXPECT_EQ(Play(R"([{"press": "Go"}])", grow), InputScript::State::Done);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Scripts, TapThroughWhatIsInTheWayAndTellTwinsApartByTheirPath) {
    Show(R"({"name": "Go", "rect": {"anchoredPosition": [200, 0]}, "components": [{"type": "Graphic"}]},
            {"name": "Gift", "rect": {}, "children": [{"name": "Row", "rect": {}, "children": [
             {"name": "Go", "rect": {}, "components": [{"type": "Graphic"}]}]}]},
            {"name": "Card", "rect": {}, "components": [{"type": "Graphic"}, {"type": "Button"}]})");
    int taps = 0;
    The<Button>("Card")->clicked.Add([&] { Named("Card")->SetActive(++taps < 3); });
    EXPECT_EQ(Play(R"([{"waitFor": "Gift/Go", "meanwhile": ["Missing", "Card"]}])"), InputScript::State::Done);
    EXPECT_EQ(taps, 3);
}

TEST_F(Scripts, FailWithOneLineThatNamesTheStep) {
    Show(R"({"active": false, "use": "Ui/Label", "set": {"Text.text": "Hidden"}})");
    EXPECT_EQ(Play(R"([{"key": "A"}, {"waitForText": "Hidden", "timeout": 0.1}])"), InputScript::State::Failed);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Step 2")));

    const std::pair<const char*, const char*> broken[] = {{R"([{}, {"pres": "Go"}])", "step 2: unknown field \"pres\""},
                                                          {R"([{"key": "Any"}])", "key"},
                                                          {"[{", "script.json"}};
    for (const auto& [text, complaint] : broken) {
        const std::string file = ScratchFolder() + "/script.json";
        Files::Write(file, text);
        EXPECT_FALSE(InputScript::Load(file));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(complaint)));
    }
}

} // namespace
