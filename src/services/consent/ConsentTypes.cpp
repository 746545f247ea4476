#include "engine/describe/Types.h"
#include "services/consent/AppTrackingManager.h"
#include "services/consent/ConsentPopupHelper.h"
#include "services/consent/PersonalizedAdsPopupHelper.h"
#include "services/consent/PlatformDependentObjectEnabler.h"

void AddConsentTypes(Types& types) {
    types.Add<AppTrackingManager>();
    types.Add<ConsentPopupHelper>();
    types.Add<PersonalizedAdsPopupHelper>();
    types.Add<PlatformDependentObjectEnabler>();
}
