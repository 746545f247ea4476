#pragma once

#include "engine/interface/Align.h"
#include "engine/interface/RectTransform.h"

#include <span>

/// Places its active children, in their order. In content: {"padding": [left, bottom, right, top], "align"}.
class LayoutGroup : public UiComponent, public LayoutSource {
public:
    static void Describe(Description<LayoutGroup>& d);

    void SetAlign(Align where);

    virtual void PlaceChildren(Axis axis) = 0;

    void OnEnable() override;

protected:
    /// It holds until the next call.
    std::span<RectTransform* const> Members();
    float PaddingBefore(Axis axis) const;
    float PaddingAround(Axis axis) const;
    /// The length inside the padding.
    float Room(Axis axis) const;
    /// Where something of this length begins, from the left or the upper edge.
    float AlignedStart(Axis axis, float length) const;

private:
    Vec4 padding;
    Align align = Align::TopLeft;
    std::vector<RectTransform*> members;
};

/// What rows and columns share. Children keep their own size, unless "controlWidth" or "controlHeight" lets the group
/// give them what they ask for; with "expandWidth" or "expandHeight" they also share the spare room. "spacing" lies
/// between them.
class LinearGroup : public LayoutGroup {
public:
    static void Describe(Description<LinearGroup>& d);

    float Spacing() const { return spacing; }

    LayoutSize Measure(Axis axis) override;
    void PlaceChildren(Axis axis) override;

protected:
    explicit LinearGroup(Axis direction) : direction(direction) {}

private:
    LayoutSize Wish(RectTransform& child, Axis axis) const;
    LayoutSize WishOfAll(Axis axis);
    void PlaceAlong(Axis axis);
    void PlaceAcross(Axis axis);

    Axis direction;
    float spacing = 0;
    bool controlWidth = false;
    bool controlHeight = false;
    bool expandWidth = false;
    bool expandHeight = false;
};

/// From left to right.
class Row : public LinearGroup {
public:
    Row() : LinearGroup(Axis::Horizontal) {}
};

/// From top to bottom.
class Column : public LinearGroup {
public:
    Column() : LinearGroup(Axis::Vertical) {}
};

/// Cells of one size, row by row. In content: {"cellSize": [w, h], "spacing": [x, y], "columns"}; without "columns" as
/// many as fit.
class Grid : public LayoutGroup {
public:
    static void Describe(Description<Grid>& d);

    LayoutSize Measure(Axis axis) override;
    void PlaceChildren(Axis axis) override;

private:
    int ColumnCount() const;
    int UsedCells(Axis axis);
    float LengthOf(int cells, Axis axis) const;

    Vec2 cellSize{100, 100};
    Vec2 spacing;
    int columns = 0;
};
