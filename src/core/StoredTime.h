#pragma once

#include "engine/time/DateTime.h"

#include <string_view>

/// Moments among the stored settings.
namespace StoredTime {

/// The beginning of the calendar if there is none.
DateTime Get(std::string_view key);
/// `Settings::Save` still has to follow.
void Set(std::string_view key, DateTime moment);

} // namespace StoredTime
