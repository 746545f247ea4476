#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/assets/Asset.h"

class AudioSource;
class LapCheck;
class Sound;
struct SoundArea;

/// A piece of music: an optional intro that fades into a loop. Its name is "mainmenu" or a track's id.
class MusicDef : public Asset {
public:
    static void Describe(Description<MusicDef>& d);

    Ref<Sound> introClip;
    Ref<Sound> loopClip;
    float crossfadeTime = 1;
};

/// Plays one piece of music for each scene, hurries it in the final lap, and fades to and from the loops of a track's
/// sound areas.
class MusicManager : public SingletonBehaviour<MusicManager> {
public:
    static void Describe(Description<MusicManager>& d);

    void OnAwake() override;
    void OnFrame() override;

    float GetVolume() const;
    void SetMusicVolume(float volume) { musicVolume = volume; }
    void OnVolumeChanged();
    /// How far the music steps back or comes forward, as a factor: 1 unless a race says otherwise.
    void SetPresence(float factor) { presence = factor; }

    /// Empty in a race scene that is no known track.
    std::string GetMusicDefID() const;
    /// Where `id` has no piece, that of another track plays.
    void LoadTrack(std::string id);
    void LoopTrack();
    /// Null: the kart has left all areas.
    void HandleNewAmbientSoundArea(const SoundArea* area);

    static inline Event<> OnMusicLoaded;

    Ref<AudioSource> intro, loop, ambient;
    Ref<MusicDef> currentMusic;

private:
    /// Runs from 0 to 1 in the length that each frame tells it.
    struct Fade {
        bool running = false;
        float timer = 0;

        void Begin() { *this = {true}; }
        float Advance(float length);
    };

    Routine LoadPiece(std::string id);
    void OnLevelLoaded();
    void OnFinishedLap(Ref<LapCheck> lapCheck);
    void HandOverToLoop();
    void FadeAmbience();
    void ApplyPresence();

    float musicVolume = 0.6f;
    float presence = 1;
    // At a presence of 1.
    float introVolume = 0, loopVolume = 0;
    /// The intro plays, and the loop waits for its end.
    bool startPlaying = false;
    Fade crossfade;

    Fade intoArea, outOfArea;
    float ambientLerpTime = 0;
    float ambientSoundVolume = 0;
    float musicVolumeMultiplier = 1;
    float loopLerpFrom = 0, ambientLerpFrom = 0;
};
