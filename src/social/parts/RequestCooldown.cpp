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
    const std::optional<DateTime> last = DateTime::Parse(Settings::Text(lastRequestKey));
    if (!last)
        return {};
    const TimeSpan wait = TimeSpan::FromSeconds(60.0 * Shared::sharedData().PartRequestSettings.RequestCooldownMinutes);
    // The moment comes from the server's clock.
    return *last + wait - SyncedTimeHelper::GetSyncedUtcTime();
}
