#pragma once

#include "engine/base/Ref.h"

class SceneObject;

/// How the wide banners of a race's beginning and end come and go. Each has an action handler of its own.
namespace Stripes {

/// From the right.
void SlideIn(const Ref<SceneObject>& stripe);
/// To the left, if it is shown.
void SlideOut(const Ref<SceneObject>& stripe);

} // namespace Stripes
