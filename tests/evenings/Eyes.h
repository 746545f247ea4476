#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

#include <string>
#include <string_view>
#include <vector>

class SceneObject;

/// A button as somebody sees it who knows nothing of how the game is made.
struct Sight {
    Ref<SceneObject> button;
    Vec2 pixel;
    /// All that is written on it, one text after the other, and the names of its other pieces.
    std::vector<std::string> words, pieces;
    /// It wears a red badge with "!", "New" or a number.
    bool isMarked = false;

    bool Says(std::string_view text) const;
    bool Has(std::string_view piece) const;
    /// Where it lies, for what a test tells.
    std::string Path() const;
};

namespace Eyes {

/// The buttons that are shown and switched on, and that a finger in their middle would reach.
std::vector<Sight> Look();

} // namespace Eyes
