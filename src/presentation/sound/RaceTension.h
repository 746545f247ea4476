#pragma once

#include "engine/scene/Component.h"

class KartBoostController;
class LapCheck;

/// On the player's kart: tells the music how much happens around it, so that it steps back behind engine and tyres
/// while the kart drives on alone.
class RaceTension : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

private:
    /// From 0 to 1, as of this frame.
    float Measure() const;
    /// From 0 to 1: how close the next rival behind is.
    float Pursuit() const;
    void OnOwnPositionChanged(int position, int placesGained);

    Ref<LapCheck> lapCheck;
    Ref<KartBoostController> boosts;
    double lastOvertaking = -1000;
    float tension = 1;
};
