/*
 * Chooses, when an effect starts, whether its particles live in local or world space.
 */
#include "presentation/effects/ParticleSettingSwitcher.h"

#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"

void ParticleSettingSwitcher::Describe(Description<ParticleSettingSwitcher>& d) {
    d.Field("includeChildren", &ParticleSettingSwitcher::includeChildren);
}

void ParticleSettingSwitcher::OnStart() {
    const Ref<MultiplayerCar> car = InParents<MultiplayerCar>();
    // An effect that is under no car counts as somebody else's, so its particles stay in world
    // space.
    const bool isOwnKart = car && car->GetPlayer()->IsMe;
    for (const Ref<Particles>& particles : includeChildren ? AllInChildren<Particles>() : object->GetAll<Particles>())
        particles->localSpace = isOwnKart;
}
