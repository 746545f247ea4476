#include "garage/panels/GarageKartInfoHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/assets/Theme.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/karts/GarageMenuController.h"
#include "garage/panels/KartUnlockProgress.h"
#include "garage/panels/UpgradeKartPopupHelper.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "ui/popups/PopupManager.h"

namespace {

/// Its colour tells why the button beside it can't be pressed.
void ShowLevelPrice(Text& label, int price, const std::string& currency) {
    label.SetText(std::to_string(price));
    label.SetColor(Theme::ColorOf(User::Me()->GetBalance(currency) >= price ? "White" : "CoralLight"));
}

} // namespace

void GarageKartInfoHelper::Describe(Description<GarageKartInfoHelper>& d) {
    d.Field("kartDescriptionText", &GarageKartInfoHelper::kartDescriptionText, Mark::Required);
    d.Field("challengeText", &GarageKartInfoHelper::challengeText, Mark::Required);
    d.Field("challengeProgressText", &GarageKartInfoHelper::challengeProgressText, Mark::Required);
    d.Field("challengeProgressFillImage", &GarageKartInfoHelper::challengeProgressFillImage, Mark::Required);
    d.Field("upgradePartPriceText", &GarageKartInfoHelper::upgradePartPriceText, Mark::Required);
    d.Field("upgradeCurrencyPriceText", &GarageKartInfoHelper::upgradeCurrencyPriceText, Mark::Required);
    d.Field("upgradeButton", &GarageKartInfoHelper::upgradeButton, Mark::Required);
    d.Field("upgradeIndicator", &GarageKartInfoHelper::upgradeIndicator, Mark::Required);
    d.Field("normalUpgradeContainer", &GarageKartInfoHelper::normalUpgradeContainer, Mark::Required);
    d.Field("maxLevelContainer", &GarageKartInfoHelper::maxLevelContainer, Mark::Required);
    d.Field("kartCardRoot", &GarageKartInfoHelper::kartCardRoot, Mark::Required);
    d.Field("kartImage", &GarageKartInfoHelper::kartImage, Mark::Required);
    d.Method("OnUpgradePressed", &GarageKartInfoHelper::OnUpgradePressed);
    d.Method("OnUnlockButtonClick", &GarageKartInfoHelper::OnUnlockButtonClick);
}

void GarageKartInfoHelper::OnEnable() {
    GarageMenuController::OnSelectedKartChanged.Add(this, &GarageKartInfoHelper::OnKartChanged);
    UpgradeKartPopupHelper::OnKartUpgraded.Add(this, &GarageKartInfoHelper::OnKartUpgraded);
    Backend::OnBackendUpdate.Add(this, &GarageKartInfoHelper::Refresh);
    OnKartChanged(KartManager::Instance()->GetSelectedKart()->kartID);
}

void GarageKartInfoHelper::OnDisable() {
    GarageMenuController::OnSelectedKartChanged.Remove(this, &GarageKartInfoHelper::OnKartChanged);
    UpgradeKartPopupHelper::OnKartUpgraded.Remove(this, &GarageKartInfoHelper::OnKartUpgraded);
    Backend::OnBackendUpdate.Remove(this, &GarageKartInfoHelper::Refresh);
}

void GarageKartInfoHelper::OnKartChanged(const std::string& kartId) {
    currentKart = kartId;
    Refresh();
}

void GarageKartInfoHelper::Refresh() {
    const KartDef& kart = *KartManager::Instance()->GetKartDef(currentKart);
    const std::shared_ptr<User> me = User::Me();
    const BackendCar* car = me->GetBackendCar(currentKart);
    if (!car) {
        Log::Info("No car " + currentKart + " found in GarageKartInfoHelper!");
        return;
    }
    kartDescriptionText->SetText(kart.GetLocalizedDescription());
    maxLevelContainer->SetActive(kart.IsUnLocked() && car->IsMaxLevel());
    normalUpgradeContainer->SetActive(kart.IsUnLocked() && !car->IsMaxLevel());
    ShowNextLevel(*car);
    kartCardRoot->SetActive(KartUnlockProgress::Of(currentKart).IsLastBlueprintForSale());
    kartImage->SetSprite(kart.kartIcon);
}

void GarageKartInfoHelper::ShowNextLevel(const BackendCar& car) const {
    int done = 0, goal = 0;
    challengeProgressFillImage->SetFill(car.GetLevelProgress(done, goal));
    challengeProgressText->SetText(fmt::format("{}/{}", done, goal));
    challengeText->SetText(car.GetLevelProgressText());

    int coins = 0, points = 0;
    const bool canLevelUp = car.CanLevelUp(coins, points);
    upgradeButton->SetInteractable(canLevelUp);
    upgradeIndicator->SetActive(canLevelUp);
    ShowLevelPrice(*upgradeCurrencyPriceText, coins, Currency::coins);
    ShowLevelPrice(*upgradePartPriceText, points, Shared::sharedData().CarSettings.SkipCurrency);
}

void GarageKartInfoHelper::OnKartUpgraded() {
    Refresh();
    const KartManager& karts = *KartManager::Instance();
    UpgradeMenuController::Instance()->SpawnUpgradeEffect(karts.GetKartDef(currentKart)->GetLocalizedName(),
                                                          karts.GetKartLevel(currentKart));
}

void GarageKartInfoHelper::OnUpgradePressed() {
    PopupManager::Instance()->OpenPopup("UpgradeKartPopup");
}

void GarageKartInfoHelper::OnUnlockButtonClick() {
    GarageMenuController::ShowUnlockKartPopup(currentKart);
}
