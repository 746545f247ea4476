#pragma once

#include "engine/base/Bytes.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

struct PackedValue;
struct PackedMember;
using PackedList = std::vector<PackedValue>;
using PackedMap = std::vector<PackedMember>;

/// A value of a remote call, as it travels in MessagePack. A number keeps its type: it is always written in its full
/// width, so that the receiver can pick the method by the types of the arguments.
struct PackedValue : std::variant<std::monostate, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t,
                                  uint64_t, float, double, std::string, Bytes, PackedList, PackedMap> {
    using variant::variant;

    /// The value if it has exactly this type, else null.
    template<class T>
    const T* As() const {
        return std::get_if<T>(this);
    }
};

struct PackedMember {
    PackedValue key;
    PackedValue value;

    bool operator==(const PackedMember&) const = default;
};

Bytes Pack(const PackedValue& value);

/// The value at the start of the data. Data that is cut short, nested too deeply or of an unknown kind gives nothing
/// and a line in the log.
std::optional<PackedValue> Unpack(std::span<const uint8_t> data);
