#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/math/Vectors.h"

/// Takes the mouse's arrow out of a race's picture, until the mouse is moved again.
class MousePointer : public SingletonBehaviour<MousePointer> {
public:
    void OnLateFrame() override;

private:
    Vec2 lastPlace;
    double shownUntil = 0;
};
