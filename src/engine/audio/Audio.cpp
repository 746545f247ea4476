/*
 * Keeps at most one OpenAL context in use, on the sound card or on a loopback device that mixes
 * into memory, and moves the sources on once a frame. Contexts change hands in Use, which carries
 * the listener's gain over and makes the names of the last device read as 0. Update lets the
 * sources set up their voices first, so that what begins in a frame is already in its mix. Then it
 * either mixes into heard or looks whether the card is still connected.
 */
#include "engine/audio/Audio.h"

#include "engine/audio/AudioName.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <future>

namespace {

ALCcontext* context = nullptr;
// Valid from the request for a new card until its result is taken, so no second request starts
// meanwhile.
std::future<ALCcontext*> successor;
double nextLook = 0;
bool listening = false;
// What rounding left over, in samples per channel. At 144 frames a second 333.33 are due: 333 are
// mixed and 0.33 stays for the next frame.
double samplesDue = 0;
std::vector<float> heard;

/// Null if the device isn't there or fails.
ALCcontext* Begin(ALCdevice* device, std::vector<ALCint> attributes = {}) {
    // A moment at which too much sounds at once is turned down instead of cut off.
    attributes.insert(attributes.end(), {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0});
    ALCcontext* begun = device ? alcCreateContext(device, attributes.data()) : nullptr;
    // Use finds a device only through its context, so one without a context has to be closed here.
    if (device && !begun)
        alcCloseDevice(device);
    return begun;
}

ALCcontext* BeginCard() {
    return Begin(alcOpenDevice(nullptr));
}

/// In place of the last one. What sounds goes on.
void Use(ALCcontext* next) {
    // Carried over so that a game muted by a gain of 0 stays mute on the next device.
    float loudness = 1;
    if (context)
        alGetListenerf(AL_GAIN, &loudness);
    // The next context, or null, becomes current first, because OpenAL doesn't let the current one
    // be destroyed.
    alcMakeContextCurrent(next);
    AudioName::ForgetAll();
    if (ALCcontext* last = std::exchange(context, next)) {
        // Asked for while the context still exists; the device can only be closed once its context
        // is gone.
        ALCdevice* device = alcGetContextsDevice(last);
        alcDestroyContext(last);
        alcCloseDevice(device);
    }
    if (!context)
        return;
    alListenerf(AL_GAIN, loudness);
    // Sources work out their own loudness.
    alDistanceModel(AL_NONE);
}

/// The device goes when the sound server is restarted, as by an update. A thread asks for the next one, since a server
/// that is still starting lets it wait.
void ReplaceLostDevice() {
    constexpr double pace = 2;
    if (successor.valid()) {
        if (successor.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
            return;
        // After a null result the lost context stays, and a later look starts another attempt.
        if (ALCcontext* next = successor.get())
            Use(next);
    }
    if (Time::RealNow() < nextLook)
        return;
    nextLook = Time::RealNow() + pace;
    // Stays true if the query writes nothing, so that only a clear answer counts as a loss.
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(alcGetContextsDevice(context), ALC_CONNECTED, 1, &isConnected);
    if (!isConnected)
        successor = std::async(std::launch::async, BeginCard);
}

void MixFrame() {
    samplesDue += double{Time::RealDelta()} * Audio::listeningRate;
    const int count = RoundToInt(samplesDue);
    samplesDue -= count;
    const std::size_t begin = heard.size();
    heard.resize(begin + static_cast<std::size_t>(count) * 2);
    alcRenderSamplesSOFT(alcGetContextsDevice(context), heard.data() + begin, count);
}

std::string WaveHeader(std::size_t soundSize) {
    constexpr std::uint16_t channels = 2, sampleSize = sizeof(float), floatingPoint = 3;
    std::string header;
    const auto add = [&header](std::string_view name, auto... values) {
        header += name;
        (header.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
    };
    // The format's fields take 2+2+4+4+2+2+2 = 18 bytes. The rest is "WAVE" (4), two chunk heads
    // (8 each) and those 18, so 38. One second of sound is 48000*2*4 = 384000 bytes, which gives a
    // RIFF size of 384038.
    constexpr std::uint32_t formatSize = 18, restOfHeader = 38;
    const auto size = static_cast<std::uint32_t>(soundSize);
    add("RIFF", restOfHeader + size);
    add("WAVEfmt ", formatSize, floatingPoint, channels, std::uint32_t{Audio::listeningRate},
        std::uint32_t{Audio::listeningRate * channels * sampleSize}, std::uint16_t{channels * sampleSize},
        std::uint16_t{sampleSize * 8}, std::uint16_t{0});
    add("data", size);
    return header;
}

} // namespace

void Audio::Open() {
    nextLook = 0;
    Use(BeginCard());
    if (!HasDevice())
        Log::Warning("There is no sound device, so the game is silent");
}

void Audio::Listen() {
    Use(Begin(alcLoopbackOpenDeviceSOFT(nullptr), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                                   ALC_FLOAT_SOFT, ALC_FREQUENCY, listeningRate}));
    listening = HasDevice();
    if (!listening)
        Log::Error("The sound library can't mix without a device");
}

void Audio::Close() {
    // Waits for a running attempt and takes over its device, so that it is closed below. A null
    // result already closes the last one, hence the second check.
    if (successor.valid())
        Use(successor.get());
    if (context)
        Use(nullptr);
    listening = false;
    heard.clear();
}

void Audio::Mute() {
    if (HasDevice())
        alListenerf(AL_GAIN, 0);
}

bool Audio::HasDevice() {
    return context != nullptr;
}

bool Audio::IsListening() {
    return listening;
}

void Audio::Update() {
    const Ref<Camera> ear = HasDevice() ? Camera::Main() : nullptr;
    AudioSource::UpdateAll(ear.Get());
    if (listening)
        MixFrame();
    else if (context)
        ReplaceLostDevice();
}

std::vector<float> Audio::TakeHeard() {
    return std::exchange(heard, {});
}

bool Audio::SaveHeard(const std::string& path) {
    // This empties heard, so the samples are gone even if the write fails.
    const std::vector<float> samples = TakeHeard();
    const std::string_view sound(reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(float));
    if (Files::Write(path, WaveHeader(sound.size()) + std::string(sound)))
        return true;
    Log::Error(fmt::format("{}: the sound can't be written", path));
    return false;
}
