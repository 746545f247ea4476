#include "weapons/pickups/SceneItemManager.h"

#include "core/actions/ActionHandler.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "kart/physics/SurfaceData.h"
#include "race/core/GameManager.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/CoinController.h"

namespace {

template<class T>
void DestroyAllUnless(GameType type) {
    if (GameManager::gameType != type)
        for (const Ref<T>& each : Scenes::FindAll<T>())
            each->object->Destroy();
}

} // namespace

void SceneItemManager::OnCreate() {
    coins = Scenes::FindAll<CoinController>();
    for (const Ref<CoinController>& coin : coins)
        coin->SetActionHandler(Get<Tessaly::ActionHandler>());
    DestroyAllUnless<ClockItemController>(GameType::CHALLENGE);
    DestroyAllUnless<DriftChallengeSurface>(GameType::DRIFT_CHALLENGE);
}

void SceneItemManager::OnLateFrame() {
    for (const Ref<CoinController>& coin : coins)
        if (coin)
            coin->ManualUpdate(Time::Delta());
}
