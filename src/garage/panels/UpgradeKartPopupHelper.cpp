/*
 * Fills the popup for the selected kart's next level and sends the purchase. Refresh runs when the
 * popup is enabled and after each backend update, and leaves the two costs in fields. OnPress
 * charges those same fields, so the price paid is the one last shown. A successful purchase
 * republishes the kart and then raises OnKartUpgraded.
 */
#include "garage/panels/UpgradeKartPopupHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/Purchase.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "garage/karts/KartSelector.h"
#include "garage/panels/KartLevelPopupHelper.h"
#include "garage/panels/KartPanelController.h"
#include "garage/panels/StatsViewController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"

void UpgradeKartPopupHelper::Describe(Description<UpgradeKartPopupHelper>& d) {
    d.Field("kartIcon", &UpgradeKartPopupHelper::kartIcon, Mark::Required);
    d.Field("levelText", &UpgradeKartPopupHelper::levelText, Mark::Required);
    d.Field("coinCostText", &UpgradeKartPopupHelper::coinCostText, Mark::Required);
    d.Field("powerPointsCostText", &UpgradeKartPopupHelper::powerPointsCostText, Mark::Required);
    d.Field("stats", &UpgradeKartPopupHelper::stats, Mark::Required);
    d.Field("gains", &UpgradeKartPopupHelper::gains, Mark::Required);
    d.Method("OnPress", &UpgradeKartPopupHelper::OnPress);
}

void UpgradeKartPopupHelper::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &UpgradeKartPopupHelper::Refresh);
    // The event tells only of later updates, so the first fill has to be asked for here.
    Refresh();
}

void UpgradeKartPopupHelper::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &UpgradeKartPopupHelper::Refresh);
}

void UpgradeKartPopupHelper::Refresh() {
    const KartDef& kart = *KartManager::Instance()->GetSelectedKart();
    const int level = KartManager::Instance()->GetSelectedKartLevel();
    const std::shared_ptr<User> me = User::Me();
    // Set before the lookup, so a player without a record of this kart gets this value for both
    // costs and not those of the kart shown before.
    coinCost = pointCost = BackendCar::unaffordable;
    if (const BackendCar* car = me->GetBackendCar(kart.kartID))
        car->CanLevelUp(coinCost, pointCost);

    kartIcon->SetSprite(kart.kartIcon);
    levelText->SetText(KartInfoController::LevelText(level + 1));
    coinCostText->SetText(std::to_string(coinCost));
    powerPointsCostText->SetText(std::to_string(pointCost));
    // Instant, so the bars of the kart shown before do not glide into this one's.
    stats->UpdateData(kart.kartID, StatsViewController::storedLevel, true);
    gains->Set(kart.kartID, level, level + 1);
}

void UpgradeKartPopupHelper::OnPress() {
    const std::string& kartID = KartManager::Instance()->GetSelectedKart()->kartID;
    // Captures nothing of the popup, so it does not depend on the popup still being there when the
    // reply comes.
    const auto onEnd = [](bool bought) {
        if (!bought)
            return;
        KartSelector::PublishSelectedKart();
        OnKartUpgraded.Raise();
    };
    // The send callback holds its own copy of the kart's ID, so the request still names this kart
    // if another is selected in the meantime.
    Purchase{.owner = this,
             .prices = {{Currency::coins, coinCost}, {Shared::sharedData().CarSettings.SkipCurrency, pointCost}},
             .send = [kartID](HttpCallback reply) { Backend::Instance()->LevelUpKart(kartID, std::move(reply)); },
             .errorKey = "POPUP_TITLE_SERVER_ERROR",
             .onEnd = onEnd}
        .Start();
}
