#pragma once

#include "core/SingletonBehaviour.h"
#include "net/game/ExtrapolationAccuracy.h"
#include "net/game/MultiplayerData.h"

class KartPhysicsHelper;
class MultiplayerCar;

/// Predicts where a remote kart is by now. Its newest state is old when it arrives, so an unseen twin is put into that
/// state and driven on by the rules of all karts, without steering.
class ExtrapolateController : public SingletonBehaviour<ExtrapolateController> {
public:
    static void Describe(Description<ExtrapolateController>& d);

    /// All zeros when no category reaches that far.
    ExtrapolationAccuracy AccuracyAt(float distance) const;
    /// Appends states from one step after `state` until well after the present, which is `latency` milliseconds later.
    void Extrapolate(MultiplayerCar& car, const MultiplayerData& state, int latency,
                     std::vector<MultiplayerData>& predicted) const;

    Ref<SceneObject> twinTemplate;
    int minSamples = 2;
    /// Karts that are farther from the player's are shown as they were received.
    int MaxDistance = 250;
    /// From the nearest on.
    std::vector<ExtrapolationAccuracy> AccuracyCategories;
    // Only the developers' panel shows and changes these.
    int SampleCount = 2;
    float FixedStepMultiplier = 5;

private:
    void DoExtrapolation(KartPhysicsHelper& twin, const MultiplayerData& state, int latency,
                         std::vector<MultiplayerData>& predicted, const ExtrapolationAccuracy& accuracy) const;
};
