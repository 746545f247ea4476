/*
 * Registers the particle manager, the switcher of particle settings and the menu particle emitter
 * with the given registry.
 */
#include "engine/describe/Types.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/effects/ParticleSettingSwitcher.h"
#include "presentation/effects/ParticleSystemUI.h"

void AddEffectTypes(Types& types) {
    types.Add<ParticleManager>();
    types.Add<ParticleSettingSwitcher>();
    types.Add<ParticleSystemUI>();
}
