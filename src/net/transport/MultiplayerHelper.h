#pragma once

#include "engine/base/Bytes.h"

#include <bit>
#include <cstring>
#include <stdexcept>

/// Writes and reads the little-endian numbers of binary packets: pings, item frames, and the states of karts and
/// weapons. Writers append; readers advance `position`, and throw rather than read past the end.
class MultiplayerHelper {
public:
    using Packet = std::span<const std::uint8_t>;

    static void BufferAddByte(Bytes& buffer, std::uint8_t value) { buffer.push_back(value); }
    static void BufferAddShort(Bytes& buffer, std::uint16_t value) { Add(buffer, value); }
    static void BufferAddUInt(Bytes& buffer, std::uint32_t value) { Add(buffer, value); }
    static void BufferAddLong(Bytes& buffer, std::int64_t value) { Add(buffer, value); }
    static void BufferAddFloat(Bytes& buffer, float value) { Add(buffer, value); }
    static void BufferAddDouble(Bytes& buffer, double value) { Add(buffer, value); }
    static void BufferAddBuffer(Bytes& buffer, Packet more) { buffer.insert(buffer.end(), more.begin(), more.end()); }

    static std::uint8_t BufferReadByte(Packet packet, int& position) { return Read<std::uint8_t>(packet, position); }
    static std::uint16_t BufferReadShort(Packet packet, int& position) { return Read<std::uint16_t>(packet, position); }
    static std::uint32_t BufferReadUInt(Packet packet, int& position) { return Read<std::uint32_t>(packet, position); }
    static std::int64_t BufferReadLong(Packet packet, int& position) { return Read<std::int64_t>(packet, position); }
    static float BufferReadFloat(Packet packet, int& position) { return Read<float>(packet, position); }
    static double BufferReadDouble(Packet packet, int& position) { return Read<double>(packet, position); }

    /// Whether `count` bytes can be read at `position`.
    static bool Holds(Packet packet, int position, std::size_t count) {
        return position >= 0 && static_cast<std::size_t>(position) + count <= packet.size();
    }

private:
    static_assert(std::endian::native == std::endian::little);

    template<class Number>
    static void Add(Bytes& buffer, Number value) {
        buffer.resize(buffer.size() + sizeof value);
        std::memcpy(buffer.data() + buffer.size() - sizeof value, &value, sizeof value);
    }

    template<class Number>
    static Number Read(Packet packet, int& position) {
        if (!Holds(packet, position, sizeof(Number)))
            throw std::out_of_range("A packet is too short");
        Number value;
        std::memcpy(&value, packet.data() + position, sizeof value);
        position += sizeof value;
        return value;
    }
};
