#include "presentation/karts/SlipstreamEffectHelper.h"

#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"
#include "kart/physics/KartSlipstreamController.h"
#include "net/game/MultiplayerCar.h"

void SlipstreamEffectHelper::Describe(Description<SlipstreamEffectHelper>& d) {
    d.Field("emitAmount", &SlipstreamEffectHelper::emitAmount);
    d.Field("emitColor", &SlipstreamEffectHelper::emitColor);
}

void SlipstreamEffectHelper::OnStart() {
    if (!InParents<MultiplayerCar>()->IsMe()) {
        Destroy();
        return;
    }
    particles = Get<Particles>();
    KartSlipstreamController::OnPlayerSlipStream.Add(this, &SlipstreamEffectHelper::Emit);
}

void SlipstreamEffectHelper::OnDestroy() {
    KartSlipstreamController::OnPlayerSlipStream.Remove(this, &SlipstreamEffectHelper::Emit);
}

void SlipstreamEffectHelper::Emit(float slipStreamTime, Ref<MultiplayerCar> /*car*/) {
    particles->Emit({.color = emitColor.At(slipStreamTime)}, RoundToInt(emitAmount.At(slipStreamTime)));
}
