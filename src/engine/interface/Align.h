#pragma once

#include "engine/math/Vectors.h"

enum class Align { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };

/// The share of the spare room that lies to the left (x) and above (y).
constexpr Vec2 SharesOf(Align align) {
    const int column = static_cast<int>(align) % 3;
    const int row = static_cast<int>(align) / 3;
    return {static_cast<float>(column) / 2, static_cast<float>(row) / 2};
}
