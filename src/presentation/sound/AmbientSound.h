#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class LapCheck;
class Sound;

/// A stretch of the lap in which a loop is heard and the music is turned down.
struct SoundArea {
    static void Describe(Description<SoundArea>& d);

    /// The bounds lie outside.
    bool Contains(float percent) const;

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

/// On the player's kart: tells the music when the kart enters or leaves a sound area.
class AmbientSoundController : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

    void HandleAmbientSoundAreas(float percent);

    /// The scene's, unless they are given before the start.
    std::vector<SoundArea> areas;

private:
    Ref<LapCheck> lapCheck;
    const SoundArea* currentArea = nullptr;
};
