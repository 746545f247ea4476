#include "engine/describe/Types.h"
#include "services/ads/AdButton.h"
#include "services/ads/AdIcon.h"
#include "services/ads/AdManager.h"
#include "services/ads/AdPlayer.h"
#include "services/ads/AdShopButton.h"
#include "services/ads/BreakPopups.h"

void AddAdTypes(Types& types) {
    types.Add<AdManager>();
    types.Add<AdPlayer>();
    types.Add<AdButton>();
    types.Add<AdDailyRewardsButton>();
    types.Add<AdIcon>();
    types.Add<AdShopButton>();
    types.Add<RewardedInterstitialPopupHelper>();
    types.Add<InterstitialPopupHelper>();
    types.Add<NoAdsPopupHelper>();
}
