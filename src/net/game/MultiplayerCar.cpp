#include "net/game/MultiplayerCar.h"

#include "engine/base/Log.h"
#include "engine/physics/Body.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartResetController.h"
#include "net/game/MyInterpolateController.h"
#include "race/ai/KartAIController.h"

void MultiplayerCar::OnDestroy() {
    for (const Ref<SceneObject>& item : LinkedItems) {
        if (!item)
            continue;
        Log::Info("Destroy linked item " + item->name);
        item->Destroy();
    }
}

void MultiplayerCar::Init(std::shared_ptr<Player> member) {
    player = std::move(member);
    if (player->IsOtherOnlinePlayer())
        SwitchOffSimulation();
    if (player->IsMe)
        localPlayer = this;
}

void MultiplayerCar::SwitchOffSimulation() {
    Get<KartPhysicsController>()->SetEnabled(false);
    Get<KartInputController>()->SetEnabled(false);
    Get<KartAIController>()->SetEnabled(false);
    Get<KartResetController>()->SetEnabled(player->IsBot);
    Get<Body>()->kind = Body::Kind::Placed;
    InChildren<MyInterpolateController>()->SetEnabled(false);
}

void MultiplayerCar::DisableKart() {
    constexpr float outOfTheWay = 1000;
    object->SetActive(false);
    for (const Ref<SceneObject>& item : LinkedItems)
        if (item)
            item->SetActive(false);
    transform->SetPosition(transform->Position() + Vec3::up * outOfTheWay);
}
