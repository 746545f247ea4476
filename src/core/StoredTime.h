#pragma once

#include "engine/time/DateTime.h"

#include <string_view>

/// Moments among the stored settings.
namespace StoredTime {

/// The beginning of the calendar if there is none. It is never set further ahead than `longest`: what lies there comes
/// from a clock that was wrong, and doesn't count.
DateTime Get(std::string_view key, TimeSpan longest);
/// `Settings::Save` still has to follow.
void Set(std::string_view key, DateTime moment);

} // namespace StoredTime
