/*
 * Keeps the distance between this kart and the one being watched up to date. The watched kart is
 * looked up once, at the start, and FrameDistributor then calls the measurement.
 */
#include "presentation/karts/KartVisibilityController.h"

#include "core/FrameDistributor.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "race/ghosts/GhostPlayer.h"

namespace {

// The player's own kart comes first; without one, the root of a ghost is used, if there is any.
Ref<SceneObject> FindWatchedKart() {
    if (const Ref<GameHelper>& game = GameHelper::Instance())
        if (const std::shared_ptr<Player> player = game->GetPlayer(); player && player->Kart())
            return player->Kart();
    const Ref<GhostPlayer> ghost = Scenes::FindFirst<GhostPlayer>();
    return ghost ? ghost->object->Root() : nullptr;
}

} // namespace

void KartVisibilityController::OnStart() {
    physicsHelper = InParents<KartPhysicsHelper>();
    // Without these the distance stays 0, which counts as near, so the tyres keep their detail.
    if (!physicsHelper || !FrameDistributor::Instance())
        return;
    if (const Ref<SceneObject> watched = FindWatchedKart())
        localPlayerPhysicsHelper = watched->InChildren<KartPhysicsHelper>();
    FrameDistributor::Instance()->AddLateUpdateMethod(this, &KartVisibilityController::UpdateDistanceToPlayer, 2);
}

void KartVisibilityController::UpdateDistanceToPlayer() {
    if (localPlayerPhysicsHelper)
        playerDistance = Distance(localPlayerPhysicsHelper->kartPositionFrom, physicsHelper->kartPositionFrom);
}
