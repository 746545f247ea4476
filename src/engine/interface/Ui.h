#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

#include <optional>

class Component;
class Graphic;
class RectTransform;
struct Touch;

/// What concerns the interface as a whole.
namespace Ui {

/// Does now the layouts that would be done at the end of the frame.
void LayoutNow();
/// The same, and that of `rect` whether it has changed or not.
void LayoutNow(const Ref<RectTransform>& rect);

/// Gives the keys to a control; an empty handle takes them from all.
void Focus(const Ref<Component>& component);
Ref<Component> Focused();

/// Whether a graphic takes this touch.
bool IsOver(const Touch& touch);
/// The topmost graphic that takes a pointer at this pixel.
Ref<Graphic> GraphicAt(Vec2 pixel);
/// A pixel of the screen in the rectangle's own space.
std::optional<Vec2> ScreenToLocal(const RectTransform& rect, Vec2 pixel);
/// The pixel of the screen at the rectangle's middle.
Vec2 ScreenCentre(const RectTransform& rect);

// For the program's frame.
void Begin();
void SendPointerEvents();
void End();

} // namespace Ui
