#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class MultiplayerCar;
class Particles;

/// The streaks of wind round the player's kart while it follows in another's slipstream.
class SlipstreamEffectHelper : public Component {
public:
    static void Describe(Description<SlipstreamEffectHelper>& d);

    void OnStart() override;
    void OnDestroy() override;

    void Emit(float slipStreamTime, Ref<MultiplayerCar> car);

    /// Both by the seconds spent in the slipstream.
    Curve emitAmount;
    Gradient emitColor;

private:
    Ref<Particles> particles;
};
