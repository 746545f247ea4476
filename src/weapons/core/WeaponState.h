#pragma once

#include "engine/base/Bytes.h"
#include "engine/math/Quat.h"

#include <optional>
#include <span>

/// Where a weapon's object was at a moment of the server's clock, as its owner tells the other devices.
struct WeaponState {
    static constexpr std::size_t packetSize = 40;

    /// Nothing, and a line in the log, for a packet that is too short or whose numbers lie outside any world.
    static std::optional<WeaponState> Read(std::span<const std::uint8_t> bytes, int offset);
    Bytes Write() const;

    std::uint16_t spawnID = 0;
    /// The index in the catalogue.
    std::uint16_t weaponID = 0;
    Vec3 position;
    Quat rotation;
    double time = 0;
};
