/*
 * Passes pointer drags on as events, with movement scaled to the canvas's reference width.
 */
#include "core/widgets/DragHelperImage.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"

void DragHelperImage::Describe(Description<DragHelperImage>& d) {
    d.Base<Graphic>();
    d.Field("onDrag", &DragHelperImage::onDrag);
    d.Field("onEndDrag", &DragHelperImage::onEndDrag);
    d.Field("onBeginDrag", &DragHelperImage::onBeginDrag);
}

void DragHelperImage::OnPointerDrag(const Pointer& pointer) {
    // The width's ratio serves both axes: at twice the reference width, 10 pixels count as 5.
    onDrag.Raise(pointer.movement * (Canvas::referenceSize.x / Screen::Size().x));
}
