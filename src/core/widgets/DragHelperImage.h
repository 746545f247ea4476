#pragma once

#include "engine/base/Event.h"
#include "engine/interface/Graphic.h"

using EventDrag = Event<Vec2>;

/// An invisible surface that tells of drags, measured as on a screen that is 1280 pixels wide.
class DragHelperImage : public Graphic {
public:
    EventDrag onDrag;
    Event<> onEndDrag;
    Event<> onBeginDrag;

    static void Describe(Description<DragHelperImage>& d);

    void Build(MeshBuilder&) override {}
    void OnPointerBeginDrag(const Pointer&) override { onBeginDrag.Raise(); }
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerEndDrag(const Pointer&) override { onEndDrag.Raise(); }
};
