/*
 * Checks an Ogg Vorbis file on import, keeps it encoded, and turns it into an OpenAL buffer when a
 * voice asks for one. Decoding runs on a worker thread, while the buffer is made by the caller of
 * Buffer. After a change of device the buffer's name reads as 0, and the kept bytes are decoded
 * again.
 */
#include "engine/audio/Sound.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/audio/Audio.h"

#include <AL/al.h>
#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

namespace {

using Decoder = std::unique_ptr<stb_vorbis, decltype(&stb_vorbis_close)>;

// The decoder reads from these bytes without copying them, so they must outlive it. It is null if
// they can't be opened.
Decoder OpenDecoder(const Bytes& encoded) {
    int error = 0;
    return {stb_vorbis_open_memory(encoded.data(), static_cast<int>(encoded.size()), &error, nullptr),
            &stb_vorbis_close};
}

std::vector<std::int16_t> Decode(const Bytes& encoded, int channels) {
    const Decoder decoder = OpenDecoder(encoded);
    // The length counts samples per channel: one second of stereo at 44100 needs 88200 values.
    std::vector<std::int16_t> samples(std::size_t{stb_vorbis_stream_length_in_samples(decoder.get())} * channels);
    stb_vorbis_get_samples_short_interleaved(decoder.get(), channels, samples.data(), static_cast<int>(samples.size()));
    return samples;
}

} // namespace

Ref<Sound> Sound::Import(const std::string& path) {
    const Ref<Sound> sound = Assets::Make<Sound>();
    sound->encoded = Content::ReadBytes(Content::Complete(path, {".ogg"}));
    const Decoder decoder = OpenDecoder(sound->encoded);
    if (!decoder)
        throw std::runtime_error("it is no Ogg Vorbis file");
    const stb_vorbis_info info = stb_vorbis_get_info(decoder.get());
    sound->channels = info.channels;
    sound->rate = static_cast<int>(info.sample_rate);
    sound->length = stb_vorbis_stream_length_in_seconds(decoder.get());
    if (info.channels > 2 || sound->length <= 0)
        throw std::runtime_error("a sound needs a length, and one or two channels");
    // A head start; without it, decoding begins at the first call of Buffer.
    if (Audio::HasDevice())
        sound->BeginDecoding();
    return sound;
}

Sound::~Sound() {
    if (const unsigned filled = buffer.Get())
        alDeleteBuffers(1, &filled);
}

void Sound::BeginDecoding() {
    // The worker refers to encoded. As decoded is declared after it, it is destroyed first, and
    // the future of std::async then waits for the worker.
    decoded = std::async(std::launch::async, Decode, std::cref(encoded), channels);
}

unsigned Sound::Buffer() {
    unsigned filled = buffer.Get();
    if (filled != 0)
        return filled;
    // Taking the result below leaves the future invalid, so a new device leads to a new decoding.
    if (!decoded.valid())
        BeginDecoding();
    // A frame doesn't wait for a piece of music, which joins in when it is ready; a test hears all from the start.
    if (!Audio::IsListening() && decoded.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return 0;
    const std::vector<std::int16_t> samples = decoded.get();
    alGenBuffers(1, &filled);
    alBufferData(filled, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), rate);
    buffer = AudioName(filled);
    return filled;
}
