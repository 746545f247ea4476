#pragma once

#include "engine/math/Color.h"

#include <optional>
#include <vector>

/// A number that depends on another. It holds its ends, and is 0 without keys.
/// In content: [[x, y], ...] with straight pieces between, or [x, y, slopeIn, slopeOut] for a rounded key.
struct Curve {
    struct Key {
        float x = 0, y = 0;
        std::optional<float> slopeIn{}, slopeOut{};
    };

    std::vector<Key> keys;

    float At(float x) const;
};

/// A colour that depends on a number. It holds its ends, and is white without keys. In content: [[x, colour], ...].
struct Gradient {
    struct Key {
        float x = 0;
        Color color;
    };

    std::vector<Key> keys;

    Color At(float x) const;
};
