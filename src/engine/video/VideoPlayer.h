#pragma once

#include "engine/audio/Voice.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Texture;
class Video;
class VideoDecoder;

/// Plays a film in real time into a texture, which an image or a material shows.
class VideoPlayer : public Component {
public:
    /// Takes effect at the next `Play`.
    Ref<Video> clip;
    float volume = 1;
    Event<> ended;

    VideoPlayer();
    ~VideoPlayer() override;
    static void Describe(Description<VideoPlayer>& d);

    /// From the start.
    void Play();
    bool IsPlaying() const { return playing; }
    float Length() const;
    float Time() const { return time; }
    void SetTime(float seconds);
    /// Empty before the first `Play`; the same texture for as long as the films' size stays.
    const Ref<Texture>& Picture() const { return picture; }

    void OnFrame() override;
    void OnDisable() override { soundTrack.Hush(); }

private:
    void Rewind();
    void ShowFrameOfNow();

    Ref<Video> film;
    std::unique_ptr<VideoDecoder> decoder;
    int framesDecoded = 0;
    Ref<Texture> picture;
    Voice soundTrack;
    float time = 0;
    bool playing = false;
};
