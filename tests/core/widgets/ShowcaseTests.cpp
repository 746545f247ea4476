#include "core/widgets/WidgetTest.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"

namespace {

using Showcase = WidgetTest;

TEST_F(Showcase, WorksByItsBindingsAlone) {
    screen = CreateFromJson(R"({"use": "Ui/Showcase"})");
    Frames();
    Finger finger = Finger().Tap(Named("NameField"));
    Input::FeedText("Ада");
    finger.Hold(1).Press(Named("Times")).MoveBy({0, 300}).Lift().Hold(50);
    EXPECT_EQ(Named("Own")->Find("Name")->Get<Text>()->GetText(), "Ада");
    EXPECT_EQ(The<ScrollView>("Times")->Position().y, 0);

    finger.Tap(Named("RaceButton")).Tap(Named("CloseButton"));
    EXPECT_EQ(The<Text>("Words")->GetText(), "See you on the grid!");
    EXPECT_FALSE(Named("Board")->ActiveSelf());
}

} // namespace
