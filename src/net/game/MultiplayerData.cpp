/*
 * Turns a kart's state into its 58 bytes and back. Both directions walk the same list of floats,
 * followed by a byte of flags, the item byte and the time, and Parse refuses what isn't plausible
 * before anyone can use it.
 */
#include "net/game/MultiplayerData.h"

#include "net/transport/MultiplayerHelper.h"

#include <algorithm>
#include <array>

namespace {

// Drifting and boosting share a byte, so each must stay within 0 to 15.
constexpr int flagBits = 4;
constexpr int flagMask = (1 << flagBits) - 1;
/// Far beyond any track and any speed, and still small enough to be reckoned with.
constexpr float largestKartNumber = 1e5f;

/// In the order of the wire.
auto FloatsOf(auto& state) {
    // Writing and reading both use this list, so their order can't drift apart. A const state
    // yields pointers to const.
    return std::array{&state.position.x,    &state.position.y,    &state.position.z,    &state.orientation.x,
                      &state.orientation.y, &state.orientation.z, &state.orientation.w, &state.velocity.x,
                      &state.velocity.y,    &state.velocity.z,    &state.steering,      &state.friction};
}

} // namespace

Bytes MultiplayerData::GetBytes() const {
    Bytes bytes;
    bytes.reserve(size);
    for (const float* number : FloatsOf(*this))
        MultiplayerHelper::BufferAddFloat(bytes, *number);
    // Drifting 2 and boosting 3 give 2 * 16 + 3 = 35.
    MultiplayerHelper::BufferAddByte(bytes, static_cast<std::uint8_t>(boosting | drifting << flagBits));
    MultiplayerHelper::BufferAddByte(bytes, itemUsage);
    MultiplayerHelper::BufferAddDouble(bytes, timestamp);
    return bytes;
}

std::optional<MultiplayerData> MultiplayerData::Parse(std::span<const std::uint8_t> bytes, int offset) {
    // One check covers all the reads below, which move the offset on: 12 floats, 2 single bytes
    // and a double make 58.
    if (!MultiplayerHelper::Holds(bytes, offset, size))
        return std::nullopt;
    MultiplayerData state;
    for (float* number : FloatsOf(state))
        *number = MultiplayerHelper::BufferReadFloat(bytes, offset);
    const int flags = MultiplayerHelper::BufferReadByte(bytes, offset);
    state.drifting = flags >> flagBits;
    state.boosting = flags & flagMask;
    state.itemUsage = MultiplayerHelper::BufferReadByte(bytes, offset) & 1;
    state.timestamp = MultiplayerHelper::BufferReadDouble(bytes, offset);

    // NaN fails this comparison too, so it needs no test of its own.
    const auto isSound = [](const float* number) { return std::abs(*number) < largestKartNumber; };
    if (!std::ranges::all_of(FloatsOf(state), isSound) || !std::isfinite(state.timestamp))
        return std::nullopt;
    state.orientation = Normalise(state.orientation);
    return state;
}
