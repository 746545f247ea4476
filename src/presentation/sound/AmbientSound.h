#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class LapCheck;
class Sound;

/// A stretch of the lap in which a loop is heard and the music is turned down.
struct SoundArea {
    static void Describe(Description<SoundArea>& d);

    /// Shares of the lap. A start beyond the end runs across the finish line.
    float start = 0, end = 0;
    Ref<Sound> ambientSoundClip;
    float ambientSoundVolume = 1;
    float musicVolumeMultiplier = 1;
    float volumeLerpTime = 1;
};

/// A track's sound areas, on the object of its `SceneReferences`.
class AmbientSoundAreas : public Component {
public:
    static void Describe(Description<AmbientSoundAreas>& d);

    std::vector<SoundArea> areas;
};

/// An aid for whoever builds a track: a box from -1 to 1 that marks a place and its sound. Races go by `SoundArea`.
class AmbientSoundArea : public Component {
public:
    static void Describe(Description<AmbientSoundArea>& d);

    void OnDrawDebug() override;
    bool Contains(Vec3 point) const;

    Ref<Sound> ambientSoundClip;
    float ambientSoundVolume = 1;
    float musicVolumeMultiplier = 1;
    float volumeLerpTime = 1;
    bool drawGizmos = false;
};

/// On the player's kart: tells the music when the kart enters or leaves a sound area.
class AmbientSoundController : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

    void HandleAmbientSoundAreas(float percent);
    /// An area's bounds lie outside it.
    static bool CheckForArea(const SoundArea& area, float percent);
    /// The kart is in no area, or has left its own.
    bool CheckForAreaChange(float percent) const;

    /// The scene's, unless they are given before the start.
    std::vector<SoundArea> areas;

private:
    Ref<LapCheck> lapCheck;
    const SoundArea* currentArea = nullptr;
};
