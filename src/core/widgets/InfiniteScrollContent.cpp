/*
 * Keeps a window of consecutive items, topIndex to bottomIndex, on a fixed pool of rows. Start-up
 * measures the row height, creates the pool and then takes any data that came early; until both
 * init and containerInit are set, nothing scrolls. Afterwards each late frame shifts the window
 * step by step to follow the viewport. The content's height covers all items, so rows are placed
 * by index alone.
 */
#include "core/widgets/InfiniteScrollContent.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/Ui.h"
#include "engine/interface/layout/LayoutItem.h"

namespace {

constexpr int spareRows = 4;
// After a long jump the window catches up over several frames.
constexpr int mostMovesPerFrame = 10;

} // namespace

void InfiniteScrollBase::Describe(Description<InfiniteScrollBase>& d) {
    d.Field("containerPrefab", &InfiniteScrollBase::containerPrefab);
    d.Field("containerCount", &InfiniteScrollBase::containerCount);
    d.Field("viewport", &InfiniteScrollBase::viewport, Mark::Required);
}

void InfiniteScrollBase::OnEnable() {
    // Hiding the list ends its routines; one that is hidden in its first frames would stay empty for good.
    if (started && !init && !startUp.Running())
        OnStart();
}

void InfiniteScrollBase::OnStart() {
    started = true;
    if (!containerPrefab)
        Log::Error(fmt::format("{}: the list needs a row template in containerPrefab", object->Path()));
    else if (containerCount > 0)
        startUp = Start(Initialize());
}

void InfiniteScrollBase::OnLateFrame() {
    // Without rows, ContainerOf would divide by zero.
    if (!IsReady() || contentContainers.empty())
        return;
    for (int moves = 0; moves < mostMovesPerFrame; ++moves)
        if (!RecycleOne())
            break;
    // Not an equality, as bottomIndex can lie past the last item when there are fewer items than
    // rows.
    if (bottomIndex >= ItemCount() - 1)
        LastItemReached.Raise();
}

Routine InfiniteScrollBase::Initialize() {
    Ui::LayoutNow();
    co_await NextFrame();
    const RectTransform* parent = GetRect().ParentRect();
    // A parent 900 high with rows of 200 needs 4 + 4 = 8 rows; a larger containerCount is kept.
    if (const std::optional<float> rowHeight = PreferredRowHeight(); rowHeight && parent)
        containerCount = std::max(containerCount, static_cast<int>(parent->Size().y / *rowHeight) + spareRows);
    // Must finish before bottomIndex is set, since it may lower containerCount.
    co_await CreateContainers();
    init = true;
    topIndex = 0;
    bottomIndex = containerCount - 1;
    if (IsReady())
        TakeWaitingData();
}

// Without a reset the scroll position and the window stay. Neither way fills the rows:
// UpdateContainers has to follow.
void InfiniteScrollBase::ResizeContent(bool reset) {
    GetRect().SetSize(Axis::Vertical, childHeight * static_cast<float>(ItemCount()));
    if (!reset)
        return;
    GetRect().SetAnchoredPosition({});
    topIndex = 0;
    bottomIndex = containerCount - 1;
    for (int index = 0; index < containerCount; ++index)
        PlaceContainer(index);
}

void InfiniteScrollBase::UpdateContainers() {
    for (int index = topIndex; index <= bottomIndex; ++index)
        ShowItem(index);
}

Routine InfiniteScrollBase::CreateContainers() {
    co_await NextFrame();
    childHeight = PreferredRowHeight().value_or(containerPrefab->Get<RectTransform>()->Size().y);
    GetRect().SetSize(Axis::Vertical, childHeight * static_cast<float>(containerCount));
    // A row that fails ends the loop by cutting the count to the rows made, so the modulo in
    // ContainerOf stays within the pool.
    for (int index = 0; index < containerCount; ++index)
        if (!CreateContainer(index))
            containerCount = index;
    containerInit = true;
}

// A preferred height of 0 counts as none, which also keeps Initialize from dividing by it.
std::optional<float> InfiniteScrollBase::PreferredRowHeight() const {
    const Ref<LayoutItem> item = containerPrefab->Get<LayoutItem>();
    return item && item->Preferred().y > 0 ? std::optional(item->Preferred().y) : std::nullopt;
}

bool InfiniteScrollBase::CreateContainer(int index) {
    const Ref<SceneObject> row = SceneObject::Create(containerPrefab, object);
    row->name = fmt::format("Container{}", index);
    const Ref<RectTransform> rect = row->Get<RectTransform>();
    rect->SetAnchors({0, 1}, {1, 1});
    // With the pivot at the top, a row's position is its upper edge, which RecycleOne relies on.
    rect->SetPivot({0, 1});
    rect->SetSizeDelta({0, childHeight});

    const Ref<UiComponent> container = ContainerOn(*row);
    if (!container) {
        Log::Error("Container doesn't have component that is derived from InfiniteScrollContainer");
        return false;
    }
    contentContainers.push_back(container);
    PlaceContainer(index);
    // Hidden until ShowItem has an item for it.
    row->SetActive(false);
    return true;
}

// Any containerCount consecutive indices fall on different rows, so the window never uses one
// twice.
UiComponent& InfiniteScrollBase::ContainerOf(int index) const {
    return *contentContainers[index % containerCount];
}

// Downwards is negative: with a height of 100, item 3 sits at -300.
void InfiniteScrollBase::PlaceContainer(int index) {
    ContainerOf(index).GetRect().SetAnchoredPosition({0, -childHeight * static_cast<float>(index)});
}

void InfiniteScrollBase::ShowItem(int index) {
    // The list may have become shorter while it was scrolled down.
    const bool exists = index < ItemCount();
    if (exists)
        Bind(ContainerOf(index), index);
    ContainerOf(index).object->SetActive(exists);
}

// Moves the window by one item and returns false once it fits. Both ends shift together, so the
// entering item takes the row of the one that leaves: with 8 rows showing 0 to 7, item 8 gets row
// 8 % 8 = 0, which held item 0.
bool InfiniteScrollBase::RecycleOne() {
    // In the content's space, so that it also holds for a list that has slid or grown into place since its start.
    const RectTransform& content = GetRect();
    const std::array<Vec3, 4> corners = viewport->WorldCorners();
    const float viewBottom = content.ToLocal(corners[0]).y;
    const float viewTop = content.ToLocal(corners[1]).y;
    const auto topEdgeOf = [&](int index) { return ContainerOf(index).transform->LocalPosition().y; };

    int entering = 0;
    // A row enters above once the top row's upper edge is less than half a row above the view, and
    // below once the bottom row's upper edge is less than half a row under it.
    if (topIndex > 0 && topEdgeOf(topIndex) < viewTop + childHeight / 2) {
        entering = --topIndex;
        --bottomIndex;
    } else if (bottomIndex < ItemCount() - 1 && topEdgeOf(bottomIndex) > viewBottom - childHeight / 2) {
        entering = ++bottomIndex;
        ++topIndex;
    } else {
        return false;
    }
    PlaceContainer(entering);
    ShowItem(entering);
    return true;
}
