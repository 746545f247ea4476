#pragma once

#include "engine/audio/Sound.h"
#include "engine/audio/Voice.h"
#include "engine/scene/Component.h"

class Camera;

/// Plays a clip, and any number of one-shots beside it, in real time. It is silent while it is switched off.
/// In content: {"clip": "Sounds/X.ogg", "volume", "pitch", "loop", "playOnEnable", "blend", "minDistance", ...}.
class AudioSource : public Component {
public:
    /// Takes effect at the next `Play`.
    Ref<Sound> clip;
    float volume = 1;
    float pitch = 1;
    bool loop = false;
    bool playOnEnable = false;
    /// 0: heard the same everywhere. 1: placed, and fading from `minDistance` to silence at `maxDistance`.
    float blend = 0;
    float minDistance = 1;
    float maxDistance = 100;

    static void Describe(Description<AudioSource>& d);
    /// For the frame; `ear` may be null.
    static void UpdateAll(const Camera* ear);

    /// From the start, but on from where it was after `Pause`.
    void Play();
    /// `pitch` comes on top of the source's own.
    void PlayOnce(const Ref<Sound>& sound, float loudness = 1, float pitch = 1);
    void Pause();
    /// The one-shots, too.
    void Stop();
    bool IsPlaying() const { return !voice.IsOver() && !paused; }
    /// Seconds into the clip.
    float Time() const { return voice.Position(); }
    void SetTime(float seconds);

    void OnEnable() override;
    void OnDisable() override;

private:
    struct OneShot {
        Voice voice;
        float loudness, pitch;
    };

    void Update(const Camera* ear);
    Voice::Mix MixAt(const Camera* ear) const;

    Voice voice;
    std::vector<OneShot> oneShots;
    bool paused = false;
};
