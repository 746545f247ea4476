/*
 * Starts one of its clips on its own mixer and advances it once a frame while it is enabled and
 * playing. Disabling stops it, and enabling starts a clip from its beginning if playOnEnable is
 * set. Speed is read at every step, but loop is fixed when Play starts the clip.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void ClipPlayer::Describe(Description<ClipPlayer>& d) {
    d.Field("clips", &ClipPlayer::clips);
    d.Field("playOnEnable", &ClipPlayer::playOnEnable);
    d.Field("loop", &ClipPlayer::loop);
    d.Field("speed", &ClipPlayer::speed);
    d.Method("Play", &ClipPlayer::Play);
    d.Method("Stop", &ClipPlayer::Stop);
}

void ClipPlayer::StepAll() {
    Roster<ClipPlayer>::Walk([](ClipPlayer& each) { each.Guarded("Step", [&] { each.Step(); }); });
}

void ClipPlayer::Play(const std::string& clipName) {
    // Empty references are skipped, so without a name the first clip that is set plays.
    const auto found = std::ranges::find_if(
        clips, [&](const Ref<Clip>& clip) { return clip && (clipName.empty() || clip->name == clipName); });
    if (found == clips.end())
        return Log::Warning(fmt::format("The clip player of {} has no clip \"{}\"", object->Path(), clipName));
    mixer.Start(*object, {.clip = *found, .loop = loop});
    playing = true;
}

void ClipPlayer::OnEnable() {
    Roster<ClipPlayer>::Enter(this);
    if (playOnEnable && !clips.empty())
        Play();
}

void ClipPlayer::OnDisable() {
    Roster<ClipPlayer>::Leave(this);
    Stop();
}

void ClipPlayer::Step() {
    if (!playing)
        return;
    mixer.Advance(Time::Delta() * speed);
    // Past 1, not at 1: the mixer makes a call at the very end only when the time has gone beyond
    // it.
    if (!mixer.Current().loop && mixer.Current().time > 1)
        Stop();
}
