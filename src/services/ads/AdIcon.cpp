#include "services/ads/AdIcon.h"

#include "backend/client/Backend.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "services/ads/AdManager.h"

void AdIcon::Describe(Description<AdIcon>& d) {
    d.Field("adsOnSprite", &AdIcon::adsOnSprite, Mark::Required);
    d.Field("adsOffSprite", &AdIcon::adsOffSprite, Mark::Required);
}

void AdIcon::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &AdIcon::Refresh);
    Refresh();
}

void AdIcon::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &AdIcon::Refresh);
}

void AdIcon::Refresh() {
    Get<Image>()->SetSprite(AdManager::IsEligibleToRemoveAllAds() ? adsOffSprite : adsOnSprite);
}
