#pragma once

#include "weapons/core/BaseSpawnable.h"

/// A boost with a game of timing: each further press while the dial's needle is in its window gives another boost and
/// a narrower window. A miss ends it.
class ExplosiveBoostController : public BaseSpawnable {
public:
    static void Describe(Description<ExplosiveBoostController>& d);

    void OnDestroy() override;
    void ActivatePhase2() override;
    bool IsOnTrack() const override { return false; }

    bool IsInWindow() const { return minOKTime < timer && timer < maxOKTime; }

    /// Seconds for one sweep of the needle.
    float TimerDuration = 3;
    float initialBoostLengthTime = 2.5f;
    /// For each window: the seconds of boost that it gives, and its share of the sweep.
    std::vector<float> phase2BoostLengthTimes{2, 2, 2};
    std::vector<float> phase2BoostAreaSizes{0.2f, 0.1f, 0.05f};
    /// A window begins at this share of the sweep, and by chance up to the second value later.
    float boostAreaStartAt = 0.5f;
    float boostAreaLocationMaxVariation = 0.25f;
    /// By chance a window is up to this share wider or narrower.
    float boostAreaSizeMaxVariation = 0.3f;

protected:
    void OnSpawn() override;
    void UpdateFixedLogic() override;

private:
    void SetupTimer();
    void Boost(float seconds) const;
    void End();

    float timer = 0;
    float minOKTime = 0;
    float maxOKTime = 0;
    std::size_t timesUsedInPhase2 = 0;
    bool showsDial = false;
};
