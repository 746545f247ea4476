#include "progression/pass/ZestPassPopupController.h"

#include "backend/data/SharedData.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "progression/leagues/SeasonManager.h"
#include "progression/pass/ZestPassManager.h"

void ZestPassPopupController::Describe(Description<ZestPassPopupController>& d) {
    using Self = ZestPassPopupController;
    d.Base<PopupController>();
    d.Field("playerNameText", &Self::playerNameText, Mark::Required);
    d.Field("timeLeftText", &Self::timeLeftText, Mark::Required);
    d.Field("promoImage", &Self::promoImage, Mark::Required);
    d.Field("promoGlowImage", &Self::promoGlowImage, Mark::Required);
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("backgroundExtraImage", &Self::backgroundExtraImage, Mark::Required);
    d.Field("headerImage", &Self::headerImage, Mark::Required);
    d.Field("singleButton", &Self::singleButton, Mark::Required);
    d.Field("doubleButton", &Self::doubleButton, Mark::Required);
}

void ZestPassPopupController::OnEnable() {
    PopupController::OnEnable();
    const ZestPassManager& passes = *ZestPassManager::Instance();
    const SharedZestPassSeason* pass = passes.CurrentZestPass();
    if (!pass)
        return;
    playerNameText->SetText(User::Me()->Username);
    promoImage->SetSprite(passes.GetCurrentPromoSprite());
    promoGlowImage->SetColor(passes.GetCurrentGlowColor());
    headerImage->SetColor(passes.GetCurrentAccentColor());
    backgroundImage->SetSprite(ZestPassManager::GetPopupBackgroundSprite(pass->PopupBackgroundSprite));
    backgroundExtraImage->SetSprite(ZestPassManager::GetBackgroundExtraSprite(pass->PopupExtraSprite));
    EligibleForPlusTiers();
}

void ZestPassPopupController::OnFrame() {
    timeLeftText->SetText(SeasonManager::Instance()->GetLocalizedSeasonEnd());
}

/// Nobody pays for tiers that they don't get.
void ZestPassPopupController::EligibleForPlusTiers() const {
    constexpr int tiersForSale = 10;
    ZestPassManager& passes = *ZestPassManager::Instance();
    const int last = static_cast<int>(passes.CurrentZestPass()->Rewards.size()) - 1;
    const bool areEnoughLeft = last - passes.GetCurrentZestPassTier() >= tiersForSale;
    singleButton->SetActive(!areEnoughLeft);
    doubleButton->SetActive(areEnoughLeft);
}
