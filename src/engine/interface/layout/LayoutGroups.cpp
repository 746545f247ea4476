/*
 * Measures and places the children of rows, columns and grids. For each axis Measure adds up what
 * the children need and the padding, and PlaceChildren deals out the room that the group really
 * has. The vertical pass relies on the width being set already, as a grid derives its rows from
 * it. Both walk Members, whose span is refilled by each call, so other methods that call it have
 * to finish before a loop over it starts.
 */
#include "engine/interface/layout/LayoutGroups.h"

#include "engine/describe/Description.h"
#include "engine/interface/layout/Layout.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

void LayoutGroup::Describe(Description<LayoutGroup>& d) {
    d.Field("padding", &LayoutGroup::padding);
    d.Field("align", &LayoutGroup::align);
}

void LayoutGroup::SetAlign(Align where) {
    align = where;
    GetRect().MarkLayoutChanged();
}

void LayoutGroup::OnEnable() {
    GetRect().MarkLayoutChanged();
}

std::span<RectTransform* const> LayoutGroup::Members() {
    members.clear();
    for (const SceneObject* child : object->ChildView()) {
        RectTransform* rect = RectTransform::Of(*child);
        if (!rect || !child->ActiveSelf())
            continue;
        if (const LayoutItem* item = rect->GetParts().item; !item || !item->IsIgnored())
            members.push_back(rect);
    }
    return members;
}

float LayoutGroup::PaddingBefore(Axis axis) const {
    // Positions count from the left or the upper edge, and the upper padding is the last of the
    // four values.
    return axis == Axis::Horizontal ? padding.x : padding.w;
}

float LayoutGroup::PaddingAround(Axis axis) const {
    return axis == Axis::Horizontal ? padding.x + padding.z : padding.y + padding.w;
}

float LayoutGroup::Room(Axis axis) const {
    return GetRect().Size()[IndexOf(axis)] - PaddingAround(axis);
}

float LayoutGroup::AlignedStart(Axis axis, float length) const {
    // Padding 10, room 200 and length 50 with a share of 0.5 give 10 + 75 = 85.
    return PaddingBefore(axis) + (Room(axis) - length) * SharesOf(align)[IndexOf(axis)];
}

void LinearGroup::Describe(Description<LinearGroup>& d) {
    d.Base<LayoutGroup>();
    d.Field("spacing", &LinearGroup::spacing);
    d.Field("controlWidth", &LinearGroup::controlWidth);
    d.Field("controlHeight", &LinearGroup::controlHeight);
    d.Field("expandWidth", &LinearGroup::expandWidth);
    d.Field("expandHeight", &LinearGroup::expandHeight);
}

LayoutSize LinearGroup::Measure(Axis axis) {
    const LayoutSize all = WishOfAll(axis);
    return {all.least + PaddingAround(axis), all.preferred + PaddingAround(axis), all.flexible};
}

void LinearGroup::PlaceChildren(Axis axis) {
    if (axis == direction)
        PlaceAlong(axis);
    else
        PlaceAcross(axis);
}

LayoutSize LinearGroup::Wish(RectTransform& child, Axis axis) const {
    const bool horizontal = axis == Axis::Horizontal;
    if (horizontal ? controlWidth : controlHeight) {
        LayoutSize wish = Layout::Measure(child, axis);
        // Only a child whose size the group controls can expand; if it asks for less than one
        // share, it gets one.
        if (horizontal ? expandWidth : expandHeight)
            wish.flexible = std::max(wish.flexible, 1.0f);
        return wish;
    }
    const SizeFitter* fitter = child.GetParts().fitter;
    // The fitter sets its size only after this group has placed the child, so the fitted length
    // has to be reckoned with here already.
    const bool fitted = fitter && fitter->Fits(axis);
    const float length = fitted ? Layout::Measure(child, axis).preferred : child.SizeDelta()[IndexOf(axis)];
    return {length, length, 0};
}

LayoutSize LinearGroup::WishOfAll(Axis axis) {
    LayoutSize all;
    float gap = 0;
    for (RectTransform* child : Members()) {
        const LayoutSize wish = Wish(*child, axis);
        if (axis == direction) {
            // Preferred lengths of 30 and 50 with a spacing of 10 ask for 90 along the direction,
            // but for 50 across it.
            all = {all.least + gap + wish.least, all.preferred + gap + wish.preferred, all.flexible + wish.flexible};
            gap = spacing;
        } else {
            all = {std::max(all.least, wish.least), std::max(all.preferred, wish.preferred),
                   std::max(all.flexible, wish.flexible)};
        }
    }
    return all;
}

void LinearGroup::PlaceAlong(Axis axis) {
    const LayoutSize all = WishOfAll(axis);
    const float room = Room(axis);
    // With 100 as the least, 200 preferred and a room of 150, each child gets half the way from
    // its least to its preferred length.
    const float granted = InverseLerp(all.least, all.preferred, room);
    const float spare = std::max(room - all.preferred, 0.0f);
    // A spare room of 60 over children with shares 1 and 2 gives them 20 and 40 more.
    const float spareForEachShare = all.flexible > 0 ? spare / all.flexible : 0;

    // The children are aligned as a block only if room is left that none of them takes. If they
    // overflow, they begin at the padding, not before it.
    float position = all.flexible > 0 || spare == 0 ? PaddingBefore(axis) : AlignedStart(axis, all.preferred);
    for (RectTransform* child : Members()) {
        const LayoutSize wish = Wish(*child, axis);
        const float length = Lerp(wish.least, wish.preferred, granted) + wish.flexible * spareForEachShare;
        child->Place(axis, position, length);
        position += length + spacing;
    }
}

void LinearGroup::PlaceAcross(Axis axis) {
    const float room = Room(axis);
    for (RectTransform* child : Members()) {
        const LayoutSize wish = Wish(*child, axis);
        // For a least of 20 and a preferred of 60, a room of 100 gives 60, or 100 if the child is
        // flexible; a room of 10 gives 20.
        const float length = Clamp(room, wish.least, wish.flexible > 0 ? infinity : wish.preferred);
        child->Place(axis, AlignedStart(axis, length), length);
    }
}

void Grid::Describe(Description<Grid>& d) {
    d.Base<LayoutGroup>();
    d.Field("cellSize", &Grid::cellSize);
    d.Field("spacing", &Grid::spacing);
    d.Field("columns", &Grid::columns);
}

LayoutSize Grid::Measure(Axis axis) {
    // Without a fixed number of columns the width decides about them, so it can't follow from them.
    const bool free = axis == Axis::Horizontal && columns <= 0;
    const int mostCells = free ? static_cast<int>(Members().size()) : UsedCells(axis);
    const int leastCells = free ? 1 : mostCells;
    return {LengthOf(leastCells, axis) + PaddingAround(axis), LengthOf(mostCells, axis) + PaddingAround(axis), 0};
}

void Grid::PlaceChildren(Axis axis) {
    const int i = IndexOf(axis);
    const int columnCount = ColumnCount();
    const float start = AlignedStart(axis, LengthOf(UsedCells(axis), axis));
    int number = 0;
    for (RectTransform* child : Members()) {
        // In three columns, number 4 goes to column 1 and row 1, both counted from 0.
        const int cell = axis == Axis::Horizontal ? number % columnCount : number / columnCount;
        child->Place(axis, start + static_cast<float>(cell) * (cellSize[i] + spacing[i]), cellSize[i]);
        ++number;
    }
}

int Grid::ColumnCount() const {
    if (columns > 0)
        return columns;
    constexpr float rounding = 0.001f;
    const float pitch = std::max(cellSize.x + spacing.x, 1.0f);
    // A row has one gap fewer than cells, so one spacing is added to the room: cells of 100 with a
    // spacing of 10 in 320 give 330 / 110 = 3. `rounding` keeps a width that is a hair too short
    // from losing a column, and the least of 1 lets callers divide by the result.
    return std::max(FloorToInt((Room(Axis::Horizontal) + spacing.x + rounding) / pitch), 1);
}

int Grid::UsedCells(Axis axis) {
    const int count = static_cast<int>(Members().size());
    const int columnCount = ColumnCount();
    // Seven cells in three columns take (7 + 2) / 3 = 3 rows, the last one partly filled.
    return axis == Axis::Horizontal ? std::min(count, columnCount) : (count + columnCount - 1) / columnCount;
}

float Grid::LengthOf(int cells, Axis axis) const {
    const int i = IndexOf(axis);
    return cells > 0 ? static_cast<float>(cells) * (cellSize[i] + spacing[i]) - spacing[i] : 0;
}
