#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "race/ghosts/GhostData.h"
#include "race/ghosts/GhostLook.h"

class Body;
class DriftController;
class InterpolateData;
class KartBoostController;
class KartPhysicsController;

/// Moves a kart as a recording says, and lets its effects believe that it drives. When the recording runs out, the
/// kart's computer driver carries on.
class GhostPlayer : public Component {
public:
    void OnCreate() override;
    void OnFixedStep() override;
    void OnLateFrame() override;

    /// Takes the kart out of the physics and puts it where the recording begins.
    void AssignGhost(GhostData ghost);
    const GhostData& GetGhostData() const { return ghostData; }
    /// From now on the ghost is the fainter, the nearer the player comes, so as not to hide the road.
    void SetMaterials(GhostLook ghostLook);
    void EnableFade(bool on) { fade = on; }

    /// With the lap that begins; only while a ghost is watched.
    static inline Event<int> OnFinishedLap;

private:
    void StartRace();
    void EndRace();
    void StopReplay();
    void SetDriving(bool drives);
    void Replay(std::size_t index, float share);
    void ReplayBoosts(const GhostDataSample& sample);
    void CountLap();
    void RunOut();

    Ref<Body> rb;
    Ref<InterpolateData> interpolateData;
    Ref<KartPhysicsController> physicsController;
    Ref<DriftController> driftController;
    Ref<KartBoostController> boostController;

    GhostData ghostData;
    bool playback = false;
    double raceStartTime = 0;
    bool itemBoostOn = false, padBoostOn = false, landBoostOn = false;

    bool countingLaps = false;
    std::size_t lapCount = 0;
    /// When, by the race's clock, the ghost ends the lap that it is on.
    float laplimit = 0;

    GhostLook look;
    bool fade = false;
};
