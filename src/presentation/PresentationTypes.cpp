/*
 * Registers the presentation side's types with `Types`: characters, kart cosmetics, effects,
 * emotes, kart visuals and the player names. `AddPresentationTypes` is a plain list that only
 * fills the registry it is given and keeps nothing itself. Two entries also ask for a place in the
 * late pass, where a lower number runs earlier: `WheelEffects2` at 100, then
 * `PlayerNameController` at 200. Both come before `SocketHelper`, which the transport types put at
 * 1000 in the same pass.
 */
#include "engine/describe/Types.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/cosmetics/KartTrail.h"
#include "presentation/effects/LightningBolt.h"
#include "presentation/effects/ParticleManager.h"
#include "presentation/effects/ParticleSettingSwitcher.h"
#include "presentation/effects/ParticleSystemUI.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityActionManager.h"
#include "presentation/karts/DriftParticleHelper.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartExhaustController.h"
#include "presentation/karts/KartMaterialController.h"
#include "presentation/karts/KartShaker.h"
#include "presentation/karts/KartVisibilityController.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "presentation/karts/SlipstreamEffectHelper.h"
#include "presentation/karts/SuspensionVisualController.h"
#include "presentation/karts/TireMaterialController.h"
#include "presentation/karts/TireVisualController.h"
#include "presentation/karts/WheelEffects2.h"
#include "social/PlayerNameController.h"

void AddPresentationTypes(Types& types) {
    types.Add<CharacterBuilder>();
    types.Add<CharacterDef>();
    // No header above bears the name of this type or of the three after it. CharacterBuilder.h
    // uses all four with CharacterDef.h as its only source for them.
    types.Add<CharacterPieceDef>();
    types.Add<AccessoryDef>();
    types.Add<CharacterSkinDef>();
    types.Add<CharacterHairColorDef>();
    types.Add<KartCharacterController>();
    types.Add<KartSkinDef>();
    types.Add<KartTrailDef>();
    types.Add<KartDecalDef>();
    types.Add<KartTrail>();
    types.Add<LightningBolt>();
    types.Add<ParticleManager>();
    types.Add<ParticleSettingSwitcher>();
    types.Add<ParticleSystemUI>();
    types.Add<EmoteDisplay>();
    types.Add<EmoteSelector>();
    types.Add<VanityAction>();
    types.Add<VanityActionManager>();
    types.Add<DriftParticleHelper>();
    types.Add<KartEffectsController>();
    types.Add<KartExhaustController>();
    types.Add<KartMaterialController>();
    types.Add<KartShaker>();
    types.Add<KartVisibilityController>();
    types.Add<KartVisualController>();
    types.Add<SimpleKartShadowController>();
    types.Add<SlipstreamEffectHelper>();
    types.Add<SuspensionVisualController>();
    types.Add<TireMaterialController>();
    // Up to here no type asks for an order. The two below do, because they read what others have
    // moved in the same frame.
    types.Add<TireVisualController>();
    // After the tyres have moved.
    types.Add<WheelEffects2>().Order(Pass::Late, 100);
    // After the karts and the camera have moved.
    types.Add<PlayerNameController>().Order(Pass::Late, 200);
}
