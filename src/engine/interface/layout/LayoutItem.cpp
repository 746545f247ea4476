/*
 * Lets an object state its own layout sizes, or take on the preferred one. The setters and the
 * fitter's OnEnable mark the layout as changed, since sizes measured earlier are cached.
 */
#include "engine/interface/layout/LayoutItem.h"

#include "engine/describe/Description.h"

void LayoutItem::Describe(Description<LayoutItem>& d) {
    d.Field("least", &LayoutItem::least);
    d.Field("preferred", &LayoutItem::preferred);
    d.Field("flexible", &LayoutItem::flexible);
    d.Field("priority", &LayoutItem::priority);
    d.Field("ignore", &LayoutItem::ignore);
}

void LayoutItem::SetLeast(Vec2 size) {
    least = size;
    GetRect().MarkLayoutChanged();
}

void LayoutItem::SetPreferred(Vec2 size) {
    preferred = size;
    GetRect().MarkLayoutChanged();
}

void LayoutItem::SetIgnored(bool ignored) {
    ignore = ignored;
    GetRect().MarkLayoutChanged();
}

LayoutSize LayoutItem::Measure(Axis axis) {
    const int i = IndexOf(axis);
    // Negative values go out as they are; Layout passes over them when it weighs the sources.
    return {least[i], preferred[i], flexible[i]};
}

void SizeFitter::Describe(Description<SizeFitter>& d) {
    d.Field("width", &SizeFitter::width);
    d.Field("height", &SizeFitter::height);
}

void SizeFitter::OnEnable() {
    GetRect().MarkLayoutChanged();
}
