#include "core/widgets/InfiniteScrollContent.h"
#include "core/widgets/WidgetTest.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/scene/Scenes.h"

#include <numeric>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct NumberRow : InfiniteScrollContainer<int> {
    int number = -1;

    void SetData(const int& item) override { number = item; }
};

class LongLists : public WidgetTest {
protected:
    static constexpr float rowHeight = 100;

    LongLists() {
        Show(R"({"name": "View", "rect": {"sizeDelta": [300, 1000]},
                 "components": [{"type": "Graphic"}, {"type": "ScrollView", "content": "Content"}],
                 "children": [{"name": "Content", "rect": {"anchor": [0, 1], "sizeDelta": [300, 0]}}]},
                {"name": "Row", "rect": {}, "components": [{"type": "LayoutItem", "preferred": [-1, 100]}]})");
        Named("Row")->Add<NumberRow>();
        list = Named("Content")->Add<InfiniteScrollContent<int>>();
        list->containerPrefab = Named("Row");
        list->containerCount = 5;
        list->viewport = RectOf("View");
    }

    void Fill(int count, bool reset = true) {
        std::vector<int> items(count);
        std::iota(items.begin(), items.end(), 0);
        list->UpdateData(items, reset);
        Frames(4);
    }
    void ScrollToRow(float row) { list->GetRect().SetAnchoredPosition({0, row * rowHeight}); }

    /// Whether each row of the viewport shows the item that belongs there.
    bool IsViewFilled() const {
        const int first = RoundToInt(list->GetRect().AnchoredPosition().y / rowHeight);
        return std::ranges::count_if(list->AllInChildren<NumberRow>(), [&](const Ref<NumberRow>& row) {
                   const bool inPlace =
                       row->GetRect().AnchoredPosition().y == -rowHeight * static_cast<float>(row->number);
                   return inPlace && row->number >= first && row->number < first + 10;
               }) == 10;
    }

    Ref<InfiniteScrollContent<int>> list;
};

TEST_F(LongLists, ScrollFiveHundredItemsThroughFourteenRows) {
    Fill(500);
    EXPECT_EQ(list->object->ChildCount(), 14);
    EXPECT_EQ(list->GetRect().Size().y, 500 * rowHeight);
    const int objects = Scenes::LiveObjectCount();
    int lastItemNotices = 0;
    list->LastItemReached.Add([&] { ++lastItemNotices; });

    for (int step = 0; step <= 140; ++step) {
        const int row = 7 * (70 - std::abs(70 - step));
        ScrollToRow(static_cast<float>(row));
        Frames();
        ASSERT_TRUE(IsViewFilled()) << row;
    }
    EXPECT_EQ(Scenes::LiveObjectCount(), objects);
    EXPECT_EQ(lastItemNotices, 1);
}

TEST_F(LongLists, CatchUpWithAFlingOfThirtyRowsInThreeFrames) {
    Fill(500);
    ScrollToRow(30);
    for (const int top : {10, 20, 28}) {
        EXPECT_FALSE(IsViewFilled());
        Frames();
        EXPECT_EQ(list->TopIndex(), top);
    }
    EXPECT_TRUE(IsViewFilled());

    Fill(600, false);
    EXPECT_EQ(list->TopIndex(), 28);
    Fill(600, true);
    EXPECT_EQ(list->TopIndex(), 0);
    EXPECT_TRUE(IsViewFilled());
}

TEST_F(LongLists, HideTheRowsThatHaveNoItem) {
    Fill(500);
    ScrollToRow(100);
    Frames(10);
    Fill(3, false);
    Frames(100);
    EXPECT_EQ(list->AllInChildren<NumberRow>().size(), 3);

    int notices = 0;
    list->LastItemReached.Add([&] { ++notices; });
    Fill(0);
    EXPECT_EQ(notices, 4);
    EXPECT_TRUE(list->AllInChildren<NumberRow>().empty());
}

TEST_F(LongLists, StillStartAfterBeingHiddenInTheirFirstFrames) {
    list->UpdateData({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}, true);
    Frames();
    screen->SetActive(false);
    screen->SetActive(true);
    Frames(4);
    EXPECT_EQ(list->GetRect().Size().y, 12 * rowHeight);
    EXPECT_TRUE(IsViewFilled());
}

TEST_F(LongLists, ComplainOfATemplateWithoutARow) {
    The<NumberRow>("Row")->DestroyNow();
    Fill(20);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Container doesn't have component")));
}

} // namespace
