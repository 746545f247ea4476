/*
 * Collects the rectangles whose layout is out of date and arranges them from the top down.
 * MarkChanged drops the cached sizes on the way up to the topmost group and queues that root;
 * CatchUp works through the queue in rounds. Arrange gives widths to the whole tree before any
 * heights, and Measure asks the sources for sizes and keeps the answer until the next MarkChanged.
 */
#include "engine/interface/layout/Layout.h"

#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

/// A layout may resize the parent of another; a circle of those must not hold up the frame.
constexpr int mostRounds = 16;

std::vector<Ref<RectTransform>> waiting;
std::vector<Ref<RectTransform>> due;

/// One value of a `LayoutSize`, while its sources are heard.
struct Vote {
    float value = 0;
    int priority = std::numeric_limits<int>::min();

    void Hear(float wish, int rank) {
        // A source of priority 1 that wishes 50 beats one of priority 0 that wishes 80, while a
        // wish of -1 from it leaves the 80 in place.
        if (wish >= 0 && (rank > priority || (rank == priority && wish > value)))
            *this = {wish, rank};
    }
};

} // namespace

void Layout::MarkChanged(RectTransform& rect) {
    RectTransform* root = &rect;
    root->measured = {};
    for (RectTransform* above = root->ParentRect(); above && above->GetParts().group; above = root->ParentRect()) {
        root = above;
        root->measured = {};
    }
    const RectTransform::Parts& parts = root->GetParts();
    if ((parts.group || parts.fitter) && !root->awaitsLayout && !root->object->IsTemplate()) {
        root->awaitsLayout = true;
        waiting.emplace_back(root);
    }
}

void Layout::CatchUp() {
    for (int round = 0; round < mostRounds && !waiting.empty(); ++round) {
        // Roots marked during this round land in the emptied `waiting` and are done in the next
        // one; what is left after the last round stays for the next call.
        std::swap(waiting, due);
        for (const Ref<RectTransform>& root : due)
            if (root && root->awaitsLayout)
                Arrange(*root);
        due.clear();
    }
}

void Layout::Arrange(RectTransform& root) {
    // While the flag is up, the sizes that this layout gives don't ask for it again.
    root.awaitsLayout = true;
    if (root.object->ActiveInHierarchy() && !root.IsDestroyed()) {
        root.Guarded("layout", [&] {
            Arrange(root, Axis::Horizontal);
            Arrange(root, Axis::Vertical);
        });
    }
    root.awaitsLayout = false;
}

void Layout::Arrange(RectTransform& rect, Axis axis) {
    const RectTransform::Parts& parts = rect.GetParts();
    // The fitter comes first, because the group places its children in the size set here. The
    // children's own contents come last, when the children have their sizes.
    if (parts.fitter && parts.fitter->Fits(axis))
        rect.SetSize(axis, Measure(rect, axis).preferred);
    if (!parts.group)
        return;
    parts.group->PlaceChildren(axis);
    for (const SceneObject* child : rect.object->ChildView())
        if (RectTransform* childRect = RectTransform::Of(*child); childRect && child->ActiveSelf())
            Arrange(*childRect, axis);
}

LayoutSize Layout::Measure(RectTransform& rect, Axis axis) {
    std::optional<LayoutSize>& known = rect.measured[IndexOf(axis)];
    if (!known) {
        Vote least, preferred, flexible;
        for (LayoutSource* source : rect.GetParts().sources) {
            const LayoutSize wish = source->Measure(axis);
            const int rank = source->LayoutPriority();
            least.Hear(wish.least, rank);
            preferred.Hear(wish.preferred, rank);
            flexible.Hear(wish.flexible, rank);
        }
        // A least of 40 with a preferred of 30 gives a preferred of 40.
        known = {least.value, std::max(least.value, preferred.value), flexible.value};
    }
    return *known;
}

void Layout::Reset() {
    waiting.clear();
}
