/*
 * Sets the collider's radius once, at the start; a later change of normalRadius doesn't reach it
 * by itself.
 */
#include "weapons/pickups/CoinCollectController.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "kart/physics/PartHelper.h"
#include "net/game/MultiplayerCar.h"

void CoinCollectController::Describe(Description<CoinCollectController>& d) {
    d.Field("normalRadius", &CoinCollectController::normalRadius);
    d.Field("UsePartModifier", &CoinCollectController::UsePartModifier);
}

void CoinCollectController::OnStart() {
    Get<SphereCollider>()->SetRadius(normalRadiusWithPart());
}

float CoinCollectController::normalRadiusWithPart() const {
    // The parent is looked up only when the flag is set. Karts of other players keep a factor of
    // 1; a range of 2 would make 1.5 into 3.
    const bool feelsParts = UsePartModifier && InParents<MultiplayerCar>()->IsMe();
    return normalRadius * (feelsParts ? PartHelper::Effects().CoinCollectRange : 1);
}
