#include "engine/interface/Effects.h"

#include "engine/describe/Description.h"
#include "engine/interface/Graphic.h"

void GraphicEffect::Describe(Description<GraphicEffect>& d) {
    d.Field("color", &GraphicEffect::color);
}

void GraphicEffect::SetColor(Color tint) {
    color = tint;
    Redraw();
}

void GraphicEffect::Redraw() {
    if (Graphic* graphic = GetRect().GetParts().graphic)
        graphic->MarkChanged();
}

void Outline::Describe(Description<Outline>& d) {
    d.Base<GraphicEffect>();
    d.Field("width", &Outline::width);
}

void Shadow::Describe(Description<Shadow>& d) {
    d.Base<GraphicEffect>();
    d.Field("offset", &Shadow::offset);
}

void Shadow::SetOffset(Vec2 units) {
    offset = units;
    Redraw();
}
