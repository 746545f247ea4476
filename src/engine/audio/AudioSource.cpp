/*
 * Turns a component's settings and its place relative to the camera into a mix for each of its
 * voices. Enabled sources stand in a shared list, which UpdateAll walks once a frame with the ear.
 * Each source works out one mix, advances its main voice and its one-shots with it, and drops the
 * one-shots that have ended.
 */
#include "engine/audio/AudioSource.h"

#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"

namespace {

// Raw pointers, which hold from OnEnable to OnDisable. Update mustn't enable or disable a source,
// since that would change the list while it is walked.
std::vector<AudioSource*> runningSources;

} // namespace

void AudioSource::Describe(Description<AudioSource>& d) {
    d.Field("clip", &AudioSource::clip);
    d.Field("volume", &AudioSource::volume);
    d.Field("pitch", &AudioSource::pitch);
    d.Field("loop", &AudioSource::loop);
    d.Field("playOnEnable", &AudioSource::playOnEnable);
    d.Field("blend", &AudioSource::blend);
    d.Field("minDistance", &AudioSource::minDistance);
    d.Field("maxDistance", &AudioSource::maxDistance);
    d.Method("Play", &AudioSource::Play);
    d.Method("Stop", &AudioSource::Stop);
}

void AudioSource::UpdateAll(const Camera* ear) {
    for (AudioSource* source : runningSources)
        source->Update(ear);
}

void AudioSource::Play() {
    // Only a paused voice that still has the same clip is kept; otherwise a new one begins at 0.
    if (!std::exchange(paused, false) || voice.GetSound() != clip)
        voice = Voice(clip);
}

void AudioSource::PlayOnce(const Ref<Sound>& sound, float loudness, float pitch) {
    if (sound && IsActiveAndEnabled())
        oneShots.push_back({Voice(sound), loudness, pitch});
}

void AudioSource::Pause() {
    paused = true;
    voice.Hush();
}

void AudioSource::Stop() {
    paused = false;
    voice = Voice();
    oneShots.clear();
}

void AudioSource::SetTime(float seconds) {
    // Read before the voice is replaced. A source that isn't playing is left paused at the new
    // time, so SetTime(3) and then Play begins at 3 seconds.
    paused = !IsPlaying();
    voice = Voice(clip, std::max(seconds, 0.0f));
}

void AudioSource::OnEnable() {
    constexpr std::size_t usualOneShots = 8;
    oneShots.reserve(usualOneShots);
    runningSources.push_back(this);
    // A loop keeps its voice while disabled, so it goes on from where it was instead of starting
    // again.
    if (playOnEnable && voice.IsOver())
        Play();
}

void AudioSource::OnDisable() {
    std::erase(runningSources, this);
    oneShots.clear();
    if (loop)
        voice.Hush();
    else
        Stop();
}

void AudioSource::Update(const Camera* ear) {
    if (!IsPlaying() && oneShots.empty())
        return;
    Voice::Mix mix = MixAt(ear);
    if (IsPlaying())
        voice.Advance(Time::RealDelta(), mix);
    // The loop flag is left at false, so a one-shot ends even on a looping source.
    for (OneShot& shot : oneShots)
        shot.voice.Advance(Time::RealDelta(), {mix.volume * shot.loudness, mix.pitch * shot.pitch, mix.pan});
    std::erase_if(oneShots, [](const OneShot& shot) { return shot.voice.IsOver(); });
}

Voice::Mix AudioSource::MixAt(const Camera* ear) const {
    Voice::Mix mix{volume, pitch, 0, loop};
    if (!ear || blend <= 0)
        return mix;
    const Vec3 offset = transform->Position() - ear->transform->Position();
    const float distance = Length(offset);
    const float nearness = distance >= maxDistance ? 0 : 1 - InverseLerp(minDistance, maxDistance, distance);
    // With distances 1 to 100, a sound 50.5 away has a nearness of 0.5; a blend of 0.5 then gives
    // 0.75 of the volume.
    mix.volume *= Lerp(1.0f, nearness, blend);
    // A sound comes from the side on which it is seen, also in a mirrored picture.
    const Vec3 right = ear->transform->Right() * Sign(ear->Projection().columns[0].x);
    // The clamp also catches rounding, as Voice takes the root of 1 - pan².
    mix.pan = Clamp(Dot(Normalise(offset), right) * blend, -1.0f, 1.0f);
    return mix;
}
