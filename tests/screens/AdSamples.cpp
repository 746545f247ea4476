#include "screens/SampleParts.h"

#include "backend/player/User.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "services/ads/AdManager.h"
#include "services/ads/AdPlayer.h"
#include "services/ads/AdSubject.h"
#include "support/EngineTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/TopLayer.h"

namespace {

bool AwaitAd() {
    return TestEngine::RunUntil([] { return AdManager::CanEarnReward(); }, 20);
}

void PlayAd() {
    TopLayer::Instance()->Open("AdPlayer")->Get<AdPlayer>()->Play(AdSubject::Next(true), {}, [](bool) {});
}

/// Offers gems, and an advertisement that is ready.
void PressUnlockingSlot() {
    ASSERT_TRUE(AwaitAd());
    Scenes::FindFirst<ChestSlotManager>()->OnSlotButtonPressed(1);
}

/// The row of a small chest, with one more for an advertisement.
void ShowVideoGift() {
    ASSERT_TRUE(AwaitAd());
    CurrencyAnimationController::Instance()->CacheCurrencyCount();
    User::Me()->Rewards = {{RewardType::CURRENCY, "coins", "", 120}, {RewardType::PART, "PART_ENGINE", "", 4}};
    ChestOpenMenuController::PrepareChest("raceChestSmall");
    ASSERT_TRUE(TestEngine::RunUntil([] { return !MenuStateController::Instance()->IsChanging(); }));
    ChestOpenMenuController& screen = *ChestOpenMenuController::Instance();
    screen.chestGiftChancePercentage = 100;
    ChestOpenMenuController::OnOpenChest(0);
    ASSERT_TRUE(TestEngine::RunUntil([landed = Time::Now() + 2.5] { return Time::Now() > landed; }));
    for (int tap = 0; tap < 4; ++tap)
        screen.ShowNextCard();
}

} // namespace

SamplesByName AdSamples() {
    return {
        {"AdPlayer", {PlayAd}},
        {"CHEST_OPEN_VideoGift", {ShowVideoGift, FillGarage}},
        {"ChestEarlyUnlockPopup", {PressUnlockingSlot, FillEverySlot}},
    };
}
