/*
 * When a collider on the player layer enters the trigger, looks up its kart and sends damage to
 * all, with the kart's player as both shooter and victim.
 */
#include "kart/track/objects/TrackHazard.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "net/room/Player.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponManager.h"

void TrackHazard::Describe(Description<TrackHazard>& d) {
    d.Field("HazardId", &TrackHazard::HazardId);
}

void TrackHazard::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter || other->object->GetLayer() != Layer::Named("player"))
        return;
    // The collider may sit below the kart, so the search climbs its parents; without a kart or a
    // player there is no hit.
    const Ref<DamageController> kart = other->InParents<DamageController>();
    const std::shared_ptr<Player> player = kart ? kart->GetPlayer() : nullptr;
    if (!player || !player->IsLocal() || player->IsGhost)
        return;
    Log::Info("hit hazard");
    WeaponManager::Instance()->SendDamageToAll({.shooterID = player->ID,
                                                .weaponID = HazardId,
                                                .hitPlayers = {player->ID},
                                                .hitPosition = transform->Position()});
}
