/*
 * Follows one sound by its own clock and keeps an OpenAL source in step while there is a device.
 * Advance ends or wraps the sound, hands the mix to Sing and then moves the position on.
 */
#include "engine/audio/Voice.h"

#include "engine/audio/Audio.h"
#include "engine/audio/Sound.h"
#include "engine/math/Scalars.h"

#include <AL/al.h>

Voice::Voice(Ref<Sound> sound, float position) : sound(std::move(sound)), position(position) {}

Voice& Voice::operator=(Voice&& other) noexcept {
    // Frees the source held so far; once its name is overwritten, nothing could stop it.
    Hush();
    sound = std::move(other.sound);
    position = other.position;
    source = std::exchange(other.source, {});
    return *this;
}

void Voice::Advance(float seconds, const Mix& mix) {
    if (sound && mix.loop)
        position = Repeat(position, sound->Length());
    // Becoming empty is what IsOver reports, and it also frees the source.
    if (!sound || position >= sound->Length()) {
        *this = Voice();
        return;
    }
    if (Audio::HasDevice())
        Sing(mix);
    position += seconds * std::max(mix.pitch, 0.0f);
}

void Voice::Hush() {
    if (const unsigned playing = source.Get())
        alDeleteSources(1, &playing);
    source = {};
}

void Voice::Sing(const Mix& mix) {
    constexpr float lowestPitch = 0.01f;
    const unsigned buffer = sound->Buffer();
    unsigned playing = source.Get();
    const bool begins = playing == 0;
    if (begins && buffer != 0)
        alGenSources(1, &playing);
    // Not decoded yet, or the device has no room for one more.
    if (playing == 0)
        return;

    alSourcef(playing, AL_GAIN, Clamp01(mix.volume));
    alSourcef(playing, AL_PITCH, std::max(mix.pitch, lowestPitch));
    // A point on the half circle in front of the listener: a pan of 0.6 gives (0.6, 0, -0.8),
    // always at distance 1.
    alSource3f(playing, AL_POSITION, mix.pan, 0, -std::sqrt(1 - Square(mix.pan)));
    alSourcei(playing, AL_LOOPING, mix.loop);
    if (begins) {
        alSourcei(playing, AL_BUFFER, static_cast<ALint>(buffer));
        // A voice that had to wait for decoding joins in at the time it has reached by now.
        alSourcef(playing, AL_SEC_OFFSET, position);
        alSourcePlay(playing);
        source = AudioName(playing);
    }
}
