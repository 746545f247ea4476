/*
 * Registers the sound components and assets with the given Types, one Add for each class.
 * SoundItem has no entry of its own here; it appears only as the element type of a field that
 * SoundManager describes.
 */
#include "engine/describe/Types.h"
#include "presentation/sound/AmbientSound.h"
#include "presentation/sound/EngineSound.h"
#include "presentation/sound/HapticsManager.h"
#include "presentation/sound/KartSoundController.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/sound/RaceTension.h"
#include "presentation/sound/SoundManager.h"

void AddSoundTypes(Types& types) {
    types.Add<AmbientSoundArea>();
    types.Add<AmbientSoundAreas>();
    types.Add<AmbientSoundController>();
    types.Add<EngineSound>();
    types.Add<EngineSoundDef>();
    types.Add<HapticsManager>();
    types.Add<KartSoundController>();
    types.Add<MusicDef>();
    types.Add<MusicManager>();
    types.Add<RaceTension>();
    types.Add<SoundManager>();
}
