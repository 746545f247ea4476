#pragma once

#include <span>

/// Switches off parts of a race one by one, to find out what costs time. The race must be loaded again to get most of
/// them back.
namespace GamePerformanceDebug {

struct Switch {
    const char* name;
    void (*press)();
};

std::span<const Switch> Switches();

} // namespace GamePerformanceDebug
