#include "social/parts/RequestCooldown.h"

#include "backend/data/Shared.h"
#include "engine/documents/Settings.h"
#include "net/game/SyncedTimeHelper.h"

namespace {

constexpr std::string_view lastRequestKey = "LastPartRequestTime";

} // namespace

void RequestCooldown::Begin(DateTime requestedAt) {
    Settings::Set(lastRequestKey, requestedAt.Iso());
    Settings::Save();
}

TimeSpan RequestCooldown::Left() {
    // The moment comes from the server's clock.
    const DateTime now = SyncedTimeHelper::GetSyncedUtcTime();
    const std::optional<DateTime> last = DateTime::Parse(Settings::Text(lastRequestKey));
    constexpr double inaccuracy = 60;
    // If it lies ahead, that clock was.
    if (!last || *last > now.AddSeconds(inaccuracy))
        return {};
    const TimeSpan wait = TimeSpan::FromSeconds(60.0 * Shared::sharedData().PartRequestSettings.RequestCooldownMinutes);
    return *last + wait - now;
}
