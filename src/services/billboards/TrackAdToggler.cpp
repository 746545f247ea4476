/*
 * Chooses once, at the start, between the boards of the two billboard services.
 */
#include "services/billboards/TrackAdToggler.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"

void TrackAdToggler::Describe(Description<TrackAdToggler>& d) {
    d.Field("altBillboardAds", &TrackAdToggler::altBillboardAds);
    d.Field("billboardAds", &TrackAdToggler::billboardAds);
    d.Field("placeholderAds", &TrackAdToggler::placeholderAds);
    d.Field("billboardColliders", &TrackAdToggler::billboardColliders);
}

void TrackAdToggler::OnStart() {
    // This setting alone decides. While it is off, `billboardAds` and `placeholderAds` become
    // active even if `EnableBillboardAds` is off too.
    const bool isAlt = Shared::sharedData().AdSettings.EnableAltBillboardAds;
    for (const Ref<SceneObject>& board : altBillboardAds)
        board->SetActive(isAlt);
    // Goes through pointers to the two lists, so neither is copied.
    for (const std::vector<Ref<SceneObject>>* boards : {&billboardAds, &placeholderAds})
        for (const Ref<SceneObject>& board : *boards)
            board->SetActive(!isAlt);
    if (billboardColliders)
        billboardColliders->SetActive(!isAlt);
}
