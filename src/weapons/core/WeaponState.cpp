/*
 * Turns the state of a weapon's object into a packet of fixed size and back. Both directions keep
 * one order: spawn id, weapon index, position, rotation, time. That makes 2 + 2 + 12 + 16 + 8 = 40
 * bytes, which is packetSize.
 */
#include "weapons/core/WeaponState.h"

#include "engine/base/Log.h"
#include "engine/physics/Physics.h"
#include "net/transport/MultiplayerHelper.h"

std::optional<WeaponState> WeaponState::Read(std::span<const std::uint8_t> bytes, int offset) {
    if (!MultiplayerHelper::Holds(bytes, offset, packetSize)) {
        Log::Error("The state of a weapon is too short");
        return {};
    }
    const auto nextShort = [&] { return MultiplayerHelper::BufferReadShort(bytes, offset); };
    const auto nextFloat = [&] { return MultiplayerHelper::BufferReadFloat(bytes, offset); };
    // Braces evaluate their parts from left to right, so each read continues where the last one
    // stopped. Function arguments would not promise that order.
    WeaponState state{nextShort(),
                      nextShort(),
                      {nextFloat(), nextFloat(), nextFloat()},
                      {nextFloat(), nextFloat(), nextFloat(), nextFloat()},
                      MultiplayerHelper::BufferReadDouble(bytes, offset)};
    // A position that is not a number fails this comparison too.
    const bool isInWorld = Length(state.position) < Physics::endless;
    if (!isInWorld || !std::isfinite(Dot(state.rotation, state.rotation)) || !std::isfinite(state.time)) {
        Log::Error("The state of a weapon holds impossible numbers");
        return {};
    }
    state.rotation = Normalise(state.rotation);
    return state;
}

Bytes WeaponState::Write() const {
    Bytes packet;
    packet.reserve(packetSize);
    MultiplayerHelper::BufferAddShort(packet, spawnID);
    MultiplayerHelper::BufferAddShort(packet, weaponID);
    for (const float value : {position.x, position.y, position.z, rotation.x, rotation.y, rotation.z, rotation.w})
        MultiplayerHelper::BufferAddFloat(packet, value);
    MultiplayerHelper::BufferAddDouble(packet, time);
    return packet;
}
