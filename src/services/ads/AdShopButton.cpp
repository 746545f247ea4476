#include "services/ads/AdShopButton.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "progression/career/FtueCupController.h"
#include "services/ads/VideoChest.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"

namespace {

constexpr const char* videoChestName = "shopVideoChest";

bool IsOffered() {
    return FtueCupController::Instance()->IsFtueCupFinished() && !MenuStateController::Instance()->preventNav &&
           !CustomRaceHelper::IsCustomRace && VideoChest::TokensFor(videoChestName);
}

} // namespace

void AdShopButton::Describe(Description<AdShopButton>& d) {
    d.Field("toggleRoot", &AdShopButton::toggleRoot, Mark::Required);
    d.Field("adIcon", &AdShopButton::adIcon, Mark::Required);
    d.Field("freeChestText", &AdShopButton::freeChestText, Mark::Required);
    d.Field("adLoadingText", &AdShopButton::adLoadingText, Mark::Required);
    d.Field("timerText", &AdShopButton::timerText, Mark::Required);
    d.Field("tokenCounterText", &AdShopButton::tokenCounterText, Mark::Required);
    d.Field("chestIcon", &AdShopButton::chestIcon, Mark::Required);
    d.Field("lockMaterial", &AdShopButton::lockMaterial, Mark::Required);
    d.Method("OnFreeChestButton", &AdShopButton::OnFreeChestButton);
}

void AdShopButton::OnEnable() {
    toggleRoot->SetActive(IsOffered());
    Get<LayoutItem>()->SetIgnored(!IsOffered());
}

void AdShopButton::OnLateFrame() {
    using enum VideoChest::Offer;
    const BackendBalance* tokens = VideoChest::TokensFor(videoChestName);
    if (!toggleRoot->ActiveSelf() || !tokens)
        return;
    const VideoChest::Offer offer = VideoChest::CurrentOffer(videoChestName);
    const bool isFree = offer == AfterAd || offer == WithoutAd;
    chestIcon->SetMaterial(isFree ? nullptr : lockMaterial);
    freeChestText->object->SetActive(isFree);
    adLoadingText->object->SetActive(offer == Loading);
    adIcon->SetActive(offer != Empty && tokens->Amount < tokens->MaxAmount);
    timerText->object->SetActive(offer == Empty);
    if (offer == Empty)
        timerText->SetText(VideoChest::CountDown(videoChestName));
    tokenCounterText->SetText(fmt::format("{}/{}", tokens->Amount, tokens->MaxAmount));
}

void AdShopButton::OnFreeChestButton() {
    if (VideoChest::CurrentOffer(videoChestName) == VideoChest::Offer::Loading)
        InChildren<MenuLink>()->ActivateLink();
    else
        VideoChest::Open(videoChestName, "shop_free_chest_button");
}
