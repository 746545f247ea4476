/*
 * Looks for a kart above the collider; without one, or while it has no player, the answer is
 * false.
 */
#include "race/tutorials/Lessons.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"

bool IsOfOwnKart(const Collider& collider) {
    const Ref<MultiplayerCar> kart = collider.InParents<MultiplayerCar>();
    return kart && kart->GetPlayer() && kart->GetPlayer()->IsMe;
}
