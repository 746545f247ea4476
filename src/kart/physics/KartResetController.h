#pragma once

#include "engine/math/Shapes.h"
#include "engine/scene/SceneObject.h"

#include <optional>

class KartPhysicsController;
class KartTrail;
class LapCheck;

/// Puts a kart back on the track when it has left the drive zone, hangs in the air, drives the wrong way or lingers
/// off the road.
class KartResetController : public Component {
public:
    static void Describe(Description<KartResetController>& d);

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    void ManualUpdate();
    /// The player's own kart is flown there by the race camera; any other is there at once.
    void ResetToTrack();

    /// How often this kart was put back.
    int ResetCount() const { return resetCount; }

    // All in seconds.
    float airborneResetThreshold = 3;
    float wrongDirectionResetThreshold = 5;
    float wrongDirectionNoticeThreshold = 1;
    float offroadResetThreshold = 4;
    float minTimeBetweenResets = 3;
    float offroadShortcutResetThreshold = 10;

    bool WrongDirectionNotified = false;

private:
    bool IsOwnKart() const;
    void CheckDriveZone();
    void CheckDirection(float frameTime);
    void CheckSurface(float frameTime);
    void CheckAirTime(float frameTime);
    void NotifyWrongDirection(bool wrong);
    void PlaceOnTrack();

    Ref<KartPhysicsController> kartPhysicsController;
    Ref<LapCheck> lapCheck;
    Ref<KartTrail> kartTrail;
    std::optional<Box> driveZoneBounds;
    float wrongDirectionTimer = 0;
    float offroadTimer = 0;
    float airborneTimer = 0;
    float resetTimer = 0;
    int resetCount = 0;
};
