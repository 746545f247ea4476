/*
 * Keeps moments in the settings as decimal tick counts, with one high bit set on writing and
 * cleared on reading, so a number without the mark loads just as well.
 */
#include "core/StoredTime.h"

#include "engine/base/Strings.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"

namespace {

/// Says in the stored number that the time is UTC.
constexpr std::int64_t utcMark = std::int64_t(1) << 62;

} // namespace

DateTime StoredTime::Get(std::string_view key, TimeSpan longest) {
    // Text that is no number counts as 0, as if nothing were stored.
    const DateTime moment{ParseNumber<std::int64_t>(Settings::Text(key)).value_or(0) & ~utcMark};
    return moment <= Time::UtcNow() + longest ? moment : DateTime();
}

void StoredTime::Set(std::string_view key, DateTime moment) {
    Settings::Set(key, std::to_string(moment.ticks | utcMark));
}
