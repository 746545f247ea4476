#include "engine/describe/Types.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/analytics/AnalyticsWrapper.h"

void AddAnalyticsTypes(Types& types) {
    types.Add<AnalyticsManager>();
    types.Add<AnalyticsWrapper>();
}
