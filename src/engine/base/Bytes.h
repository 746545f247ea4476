/*
 * Names the type for raw bytes and converts between it and text: ToBytes copies, while AsText only
 * gives a view, which needs the bytes to stay alive.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;

inline Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}

inline std::string_view AsText(std::span<const std::uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
