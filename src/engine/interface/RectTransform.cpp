/*
 * Turns anchors, pivot, anchored position and size delta into a local position and a size. The
 * setters store their values and call `Resolve`, which goes down to the children when the size has
 * changed and then marks the layout. `OnMoved` goes the other way and works out the anchored
 * position from a move of the transform. `GetParts` caches the components that drawing and layout
 * ask for.
 */
#include "engine/interface/RectTransform.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/layout/Layout.h"
#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/scene/SceneObject.h"

namespace {

/// The first of its class is the one that counts.
template<class T>
void Note(T*& slot, Component* component) {
    if (!slot)
        slot = dynamic_cast<T*>(component);
}

} // namespace

void RectTransform::Describe(Description<RectTransform>& d) {
    d.Base<Transform>();
    d.Field("anchorMin", &RectTransform::anchorMin);
    d.Field("anchorMax", &RectTransform::anchorMax);
    d.Field("pivot", &RectTransform::pivot);
    d.Field("anchoredPosition", &RectTransform::anchoredPosition);
    d.Field("sizeDelta", &RectTransform::sizeDelta);
    d.Field("anchor", &RectTransform::givenAnchor, Mark::OmitUnset);
    d.Field("offsetMin", &RectTransform::givenOffsetMin, Mark::OmitUnset);
    d.Field("offsetMax", &RectTransform::givenOffsetMax, Mark::OmitUnset);
    d.Field("stretch", &RectTransform::givenStretch, Mark::OmitUnset);
}

RectTransform* RectTransform::Of(const SceneObject& object) {
    return dynamic_cast<RectTransform*>(object.transform.Get());
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
    anchorMin = min;
    anchorMax = max;
    Resolve();
}

void RectTransform::SetPivot(Vec2 share) {
    pivot = share;
    Resolve();
    // `Resolve` reaches the children only when the size changes, which a new pivot alone does not
    // do.
    ResolveChildren();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
    anchoredPosition = position;
    Resolve();
}

void RectTransform::SetSizeDelta(Vec2 delta) {
    sizeDelta = delta;
    Resolve();
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
    StoreOffsets(min, max);
    Resolve();
}

void RectTransform::SetSize(Axis axis, float length) {
    const int i = IndexOf(axis);
    // Takes off what the anchors already give: in a parent 200 wide, anchors from 0 to 1 and a
    // length of 150 store -50.
    sizeDelta[i] = length - ParentArea().Size()[i] * (anchorMax[i] - anchorMin[i]);
    Resolve();
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
    const Vec2 min = Local().Min();
    const Vec2 max = Local().Max();
    return {ToWorld({min.x, min.y}), ToWorld({min.x, max.y}), ToWorld({max.x, max.y}), ToWorld({max.x, min.y})};
}

RectTransform* RectTransform::ParentRect() const {
    return dynamic_cast<RectTransform*>(Parent());
}

const RectTransform::Parts& RectTransform::GetParts() const {
    if (partsKnown)
        return parts;
    parts = {};
    for (Component* component : object->ComponentView()) {
        // Noted even when it is disabled, since `GatherPlacements` has to see such a canvas to
        // skip its branch.
        Note(parts.canvas, component);
        if (component == this || !component->Enabled())
            continue;
        Note(parts.canvasGroup, component);
        Note(parts.control, component);
        Note(parts.graphic, component);
        Note(parts.group, component);
        Note(parts.item, component);
        Note(parts.mask, component);
        Note(parts.outline, component);
        Note(parts.shadow, component);
        Note(parts.fitter, component);
        if (auto* source = dynamic_cast<LayoutSource*>(component))
            parts.sources.push_back(source);
    }
    // The list holds until `OnFieldsRead` or `OnComponentsChanged` clears this flag.
    partsKnown = true;
    return parts;
}

void RectTransform::MarkLayoutChanged() {
    Layout::MarkChanged(*this);
}

// Measures `distance` from the left or the top edge of the parent. With a length of 40, a distance
// of 10 and a pivot of 0.5, the position is 30 across or -30 down. The anchors change on both axes
// but size and position on one, so the other needs a call of its own.
void RectTransform::Place(Axis axis, float distance, float length) {
    anchorMin = anchorMax = {0, 1};
    sizeDelta[IndexOf(axis)] = length;
    if (axis == Axis::Horizontal)
        anchoredPosition.x = distance + length * pivot.x;
    else
        anchoredPosition.y = -distance - length * (1 - pivot.y);
    Resolve();
}

void RectTransform::OnFieldsRead() {
    Transform::OnFieldsRead();
    partsKnown = false;
    ApplyShortForms();
    Resolve();
    // The content may have changed the pivot but not the size, and then `Resolve` stops short of
    // the children.
    ResolveChildren();
}

void RectTransform::OnMoved() {
    // Only a real move counts: the way back from the local position would round the anchored one at every scaling.
    const Vec2 position = LocalPosition().XY();
    if (position != resolvedPosition) {
        // Undoes the sum in `Resolve`: with the anchor point at 100, a move to 130 stores 30.
        anchoredPosition = position - AnchorPoint();
        resolvedPosition = position;
    }
}

void RectTransform::OnParentChanged() {
    Resolve();
}

void RectTransform::OnChildrenChanged() {
    // Children matter to the layout only where a group arranges them.
    if (GetParts().group)
        MarkLayoutChanged();
}

void RectTransform::OnComponentsChanged() {
    partsKnown = false;
    // An inactive object or a template asks for no layout and only drops what was measured.
    if (object->ActiveInHierarchy() && !object->IsTemplate())
        MarkLayoutChanged();
    else
        measured = {};
}

Rect RectTransform::ParentArea() const {
    const RectTransform* parentRect = ParentRect();
    return parentRect ? parentRect->Local() : Rect{};
}

Vec2 RectTransform::AnchorPoint() const {
    const Rect parentArea = ParentArea();
    // The pivot picks the point between the anchors. In a parent from -100 to 100, anchors 0 and 1
    // with a pivot of 0.25 give -50.
    return parentArea.Min() + Scale(parentArea.Size(), anchorMin + Scale(anchorMax - anchorMin, pivot));
}

// Offsets run from the anchors to the rectangle's own corners. With 10, -30 and a pivot of 0.5,
// the size delta is -40 and the position -10.
void RectTransform::StoreOffsets(Vec2 min, Vec2 max) {
    sizeDelta = max - min;
    anchoredPosition = min + Scale(sizeDelta, pivot);
}

// The order counts: the anchor also sets the pivot, which `StoreOffsets` then uses, and single
// offsets override those of a stretch.
void RectTransform::ApplyShortForms() {
    if (givenAnchor)
        anchorMin = anchorMax = pivot = *givenAnchor;
    if (givenStretch) {
        anchorMin = Vec2::zero;
        anchorMax = Vec2::one;
        // All four are insets, so the right and upper ones are negated: 30 at the right becomes an
        // offset of -30.
        StoreOffsets({givenStretch->x, givenStretch->y}, {-givenStretch->z, -givenStretch->w});
    }
    if (givenOffsetMin || givenOffsetMax)
        StoreOffsets(givenOffsetMin.value_or(OffsetMin()), givenOffsetMax.value_or(OffsetMax()));
    // Emptied once applied, so that the next reading of fields does not apply them again.
    givenAnchor = givenOffsetMin = givenOffsetMax = std::nullopt;
    givenStretch.reset();
}

void RectTransform::Resolve() {
    // Stored before the transform is placed, as `OnMoved` compares against it to tell a foreign
    // move from this one.
    resolvedPosition = AnchorPoint() + anchoredPosition;
    if (resolvedPosition != LocalPosition().XY())
        PlaceQuietly({resolvedPosition.x, resolvedPosition.y, LocalPosition().z});

    const Vec2 newSize = Scale(ParentArea().Size(), anchorMax - anchorMin) + sizeDelta;
    // This check ends the descent: a child whose size stays the same does not pass the change on.
    if (newSize != size) {
        size = newSize;
        ResolveChildren();
        MarkLayoutChanged();
    }
}

void RectTransform::ResolveChildren() {
    for (const SceneObject* child : object->ChildView())
        if (RectTransform* rect = Of(*child))
            rect->Resolve();
}

// Throws if the object's transform is not a `RectTransform`, so callers may use the reference
// without a check.
RectTransform& UiComponent::GetRect() const {
    RectTransform* rect = dynamic_cast<RectTransform*>(transform.Get());
    if (!rect)
        throw std::logic_error(Type().name + " needs an object with a \"rect\"");
    return *rect;
}
