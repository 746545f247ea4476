#pragma once

#include "engine/audio/AudioName.h"
#include "engine/base/Ref.h"

class Sound;

/// One sound as it plays. It keeps its own time, so the game sees the same with or without a device.
class Voice {
public:
    /// How it sounds in this frame.
    struct Mix {
        float volume = 1;
        float pitch = 1;
        /// From -1, left, to 1.
        float pan = 0;
        bool loop = false;
    };

    Voice() = default;
    explicit Voice(Ref<Sound> sound, float position = 0);
    Voice(Voice&& other) noexcept { *this = std::move(other); }
    Voice& operator=(Voice&& other) noexcept;
    ~Voice() { Hush(); }

    bool IsOver() const { return !sound; }
    const Ref<Sound>& GetSound() const { return sound; }
    float Position() const { return position; }

    void Advance(float seconds, const Mix& mix);
    /// Silent until the next `Advance`, which goes on from here.
    void Hush();

private:
    void Sing(const Mix& mix);

    Ref<Sound> sound;
    float position = 0;
    AudioName source;
};
