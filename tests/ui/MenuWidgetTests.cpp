#include "engine/interface/RectTransform.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "ui/decoration/CountdownTimer.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/TabGroup.h"

namespace {

using MenuWidgets = GameTest;

TEST_F(MenuWidgets, AnAnimatedPieceComesToRestAndLeavesOnlyWithItsOwnScreen) {
    const Ref<SceneObject> piece = CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"name": "Piece", "rect": {"anchor": [1, 1], "anchoredPosition": [-40, -30]}, "components": [
            {"type": "RectAnimator", "menuState": "OWN", "entry": {"direction": [1, 0], "duration": 0.2, "delay": 0.1},
             "idle": {"positionOffset": [0, 50, 0], "duration": 0.4}, "exit": {"scale": [0, 0], "duration": 0.2}}]}]})")
                                       ->Find("Piece");
    const RectTransform& rect = *piece->Get<RectTransform>();
    Frames(2);
    EXPECT_GT(rect.AnchoredPosition().x, 500);
    EXPECT_TRUE(RunUntil([&] { return rect.AnchoredPosition().y > 19; }, 1));
    Frames(30);
    EXPECT_NEAR(rect.AnchoredPosition().x, -40, 0.01);
    EXPECT_NEAR(rect.AnchoredPosition().y, -30, 0.01);

    for (const auto& [closing, scale] : {std::pair{"OTHER", 1}, {"OWN", 0}}) {
        MenuStateController::OnBeforeMenuStateChanged.Raise("HOME", closing);
        Frames(15);
        EXPECT_EQ(rect.LocalScale().x, scale);
    }
}

TEST_F(MenuWidgets, ACountdownStopsAtZeroAndTellsOfEachTargetOnce) {
    const Ref<SceneObject> label = CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"name": "Clock", "use": "Ui/Label", "components": [{"type": "CountdownTimer"}]}]})")
                                       ->Find("Clock");
    CountdownTimer& timer = *label->Get<CountdownTimer>();
    int timesUp = 0;
    timer.OnTimeUp.Add(this, [&] { ++timesUp; });
    for (const int target : {1, 2}) {
        timer.SetTargetTime(Time::UtcNow().AddSeconds(4500));
        EXPECT_EQ(label->Get<Text>()->GetText(), "01:15:00");
        Time::SetUtcNow(Time::UtcNow().AddSeconds(4499));
        Frames(200);
        EXPECT_EQ(label->Get<Text>()->GetText(), "00:00:00");
        EXPECT_EQ(timesUp, target);
    }
}

TEST_F(MenuWidgets, AStripSelectsWhatIsPressedAndItsFirstTabWheneverItAppears) {
    const Ref<SceneObject> strip = CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"name": "Strip", "use": "Ui/Row", "components": [{"type": "TabGroup", "buttons": ["A", "B"]}], "children": [
            {"name": "A", "use": "Ui/Button", "components": [{"type": "TabButton", "selectedTabContainer": "Label"}]},
            {"name": "B", "use": "Ui/Button", "components": [{"type": "TabButton", "selectedTabContainer": "Label"}]}]}]})");
    const auto isSelected = [&](const char* tab) { return strip->Find(tab)->Find("Label")->ActiveSelf(); };
    Frames();
    Finger().Tap(strip->Find("B"));
    EXPECT_TRUE(isSelected("B") && !isSelected("A"));
    strip->SetActive(false);
    strip->SetActive(true);
    EXPECT_TRUE(isSelected("A") && !isSelected("B"));

    strip->InChildren<TabGroup>()->SetTabsInteractable(false);
    Finger().Tap(strip->Find("B"));
    EXPECT_TRUE(isSelected("A"));
}

} // namespace
