/*
 * Adds the components of the offers to the given types: the cards and their rows, the popup and
 * both controllers. `BundleHelper` comes ahead of `KartSegmentBundleHelper`, which derives from
 * it.
 */
#include "economy/offers/BundleHelper.h"
#include "economy/offers/BundlePopupHelper.h"
#include "economy/offers/BundleReward.h"
#include "economy/offers/KartSegmentBundleHelper.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "economy/offers/OfferController.h"
#include "engine/describe/Types.h"

void AddOfferTypes(Types& types) {
    types.Add<BundleHelper>();
    types.Add<BundlePopupHelper>();
    types.Add<BundleReward>();
    types.Add<KartSegmentBundleHelper>();
    types.Add<KartSegmentOfferController>();
    types.Add<OfferController>();
}
