#pragma once

#include "engine/math/Color.h"

#include <span>
#include <vector>

/// Pixels in memory, row by row from the bottom: a decoded file, or a drawn frame.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<Color32> pixels;

    // For the bytes of a PNG or JPEG file; they throw if it is neither.
    static Picture Decode(std::span<const std::uint8_t> file);
    static std::pair<int, int> SizeOf(std::span<const std::uint8_t> file);

    Color32 At(int x, int y) const { return pixels.at(static_cast<std::size_t>(y) * width + x); }
    Picture Halved() const;
    /// Without alpha. False, with a line in the log, if it can't be written.
    bool SavePng(const std::string& path) const;
};
