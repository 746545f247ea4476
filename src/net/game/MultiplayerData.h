#pragma once

#include "engine/base/Bytes.h"
#include "engine/math/Quat.h"

#include <optional>

/// A kart's state at one moment, as its device sends it to the others.
struct MultiplayerData {
    static constexpr std::size_t size = 58;

    Bytes GetBytes() const;
    /// Nothing if the bytes are too few, or hold numbers that no kart can have.
    static std::optional<MultiplayerData> Parse(std::span<const std::uint8_t> bytes, int offset);

    Vec3 position;
    Quat orientation;
    Vec3 velocity;
    /// Degrees a second.
    float steering = 0;
    float friction = 0;
    /// The stage of the drift's sparks, from 1; 0 without any.
    int drifting = 0;
    /// A `BoostEffect`.
    int boosting = 0;
    /// A weapon was used since the last state.
    bool itemUsage = false;
    /// On the server's clock.
    double timestamp = 0;
};
