#pragma once

#include "engine/math/Vectors.h"

#include <cstdint>
#include <iterator>
#include <utility>

/// A generator that gives the same numbers for the same seed on every machine.
class Random {
public:
    /// For all that changes a race.
    static Random rules;
    /// For looks and sound, so that a race is the same drawn or unseen.
    static Random looks;

    explicit Random(std::uint64_t seed);

    std::uint32_t Next();
    /// Includes both ends.
    float Float(float from = 0, float to = 1);
    /// Excludes `to`; gives `from` when the range is empty.
    int Int(int from, int to);
    Vec2 InCircle();
    Vec3 InSphere();
    Vec3 OnSphere();

    template<class List>
    void Shuffle(List& list) {
        for (int i = static_cast<int>(std::size(list)) - 1; i > 0; --i)
            std::swap(list[i], list[Int(0, i + 1)]);
    }

private:
    std::uint64_t state = 0;
};
