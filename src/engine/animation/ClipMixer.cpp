/*
 * Samples the current clip, and during a fade the one before it, into a shared list of slots and
 * writes the blend to the objects. Start binds a clip to the root, notes where each slot stands
 * and marks the ones it moves; Advance moves the time, writes the pose and then makes the calls.
 * Bindings refer to slots by index, so slots aren't removed. Voices point to bindings, which live
 * in a deque because it doesn't move its elements when it grows at the end.
 */
#include "engine/animation/ClipMixer.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

/// Each name is looked for at any depth below the one before.
SceneObject& FindBelow(SceneObject& root, std::string_view path) {
    Ref<SceneObject> found = &root;
    for (const std::string_view name : Split(path, '/'))
        if (found && !name.empty() && name != ".")
            found = found->Find(name);
    if (!found)
        throw std::runtime_error(fmt::format("there is no \"{}\" below {}", path, root.Path()));
    return *found;
}

// Builds the Json of an event with one listener and reads it from the place of the call's object,
// so the event codec does the binding.
void BindCall(Event<>& event, SceneObject& root, const Clip& clip, const Clip::Call& call) {
    Json listener = Json::Object({{"to", "."}, {"call", call.call}});
    if (!call.with.IsNull())
        listener.Set("with", call.with);
    Reading reading("the clip " + clip.name);
    reading.object = reading.top = &FindBelow(root, call.object);
    Codec<Event<>>::Read(event, Json::List({listener}), reading);
}

/// A part of a clip that leads nowhere is left out; the rest still plays.
template<class F>
void LogFault(const Clip& clip, F&& bind) {
    try {
        bind();
    } catch (const std::runtime_error& error) {
        Log::Error(fmt::format("The clip {}: {}", clip.name, error.what()));
    }
}

} // namespace

void ClipMixer::Voice::Advance(float seconds) {
    // Without a length of its own a state counts in seconds.
    const float length = playback.clip && playback.clip->length > 0 ? playback.clip->length : 1;
    // Half a second at speed 2 in a clip of 4 seconds adds 0.25.
    playback.time += seconds * playback.speed / length;
}

template<class F>
void ClipMixer::Voice::Sample(std::vector<Slot>& slots, F&& take) const {
    if (!playback.clip)
        return;
    const Clip& clip = *playback.clip;
    // A looping time of 2.25 gives 0.25. Without a loop a time past 1 lands beyond the last key,
    // where At holds the last value.
    const double share = playback.loop ? playback.time - std::floor(playback.time) : playback.time;
    const float seconds = static_cast<float>(share) * clip.length;
    for (std::size_t i = 0; i < binding->slotOfTrack.size(); ++i) {
        if (binding->slotOfTrack[i] < 0)
            continue;
        Slot& slot = slots[binding->slotOfTrack[i]];
        const Clip::Track::Moment moment = clip.tracks[i].At(seconds);
        take(slot, slot.target.Mix(moment.from, moment.to, moment.weight));
    }
}

void ClipMixer::Start(SceneObject& root, const Playback& playback, float secondsOfFading) {
    // A fade that is cut short goes on from the pose that it had reached.
    previous = secondsOfFading > 0 && faded >= fadeSeconds ? current : Voice{};
    current = {playback, playback.clip ? Bind(root, playback.clip) : nullptr};
    fadeSeconds = secondsOfFading;
    faded = 0;
    // Bind may have added slots, so this comes after it. Slots that the old clip moved head for
    // their rest value unless the new clip takes them; `|=` keeps those still on their way back
    // from a fade cut short. If `previous` is empty it samples nothing, and `from` stays at the
    // pose noted here.
    for (Slot& slot : slots) {
        slot.from = slot.shown;
        slot.to = slot.rest;
        slot.leaving |= std::exchange(slot.inCurrent, false);
    }
    current.Sample(slots, [](Slot& slot, Vec4) { slot.inCurrent = true; });
}

void ClipMixer::Advance(float seconds) {
    const double before = current.playback.time;
    current.Advance(seconds);
    previous.Advance(seconds);
    // The fade runs by the seconds passed in, not by the clip's speed, and goes forward even when
    // they are negative.
    faded += std::abs(seconds);
    WritePose();
    if (current.playback.clip && !current.binding->calls.empty())
        MakeCalls(current, before);
}

const ClipMixer::Binding* ClipMixer::Bind(SceneObject& root, const Ref<Clip>& clip) {
    // The cache goes by the clip alone, so a mixer must keep to one root. Objects are looked up
    // when a clip is first started and not again.
    if (const auto known = std::ranges::find(bindings, clip, &Binding::clip); known != bindings.end())
        return &*known;

    Binding& binding = bindings.emplace_back(clip);
    for (const Clip::Track& track : clip->tracks) {
        int& slot = binding.slotOfTrack.emplace_back(-1);
        LogFault(*clip, [&] { slot = SlotFor(AnimatedValue(FindBelow(root, track.object), track.property)); });
    }
    // The event is added before the call is read, so a faulty call leaves an empty one and the
    // events still line up with clip.calls.
    for (const Clip::Call& call : clip->calls)
        LogFault(*clip, [&] { BindCall(binding.calls.emplace_back(), root, *clip, call); });
    return &binding;
}

int ClipMixer::SlotFor(const AnimatedValue& target) {
    const auto index = std::ranges::find(slots, target, &Slot::target) - slots.begin();
    // Clips that move the same property share a slot. Its rest value is read once, when the first
    // of them is bound.
    if (index == std::ssize(slots))
        slots.push_back({.target = target, .rest = target.Read(), .shown = target.Read()});
    return static_cast<int>(index);
}

void ClipMixer::WritePose() {
    const bool fading = faded < fadeSeconds;
    if (fading)
        previous.Sample(slots, [](Slot& slot, Vec4 value) { slot.from = value; });
    current.Sample(slots, [](Slot& slot, Vec4 value) { slot.to = value; });

    const float weight = fading ? SmoothStep(0, 1, faded / fadeSeconds) : 1;
    // By index: showing an object runs the game's code, which may start another clip.
    for (std::size_t i = 0; i < slots.size(); ++i) {
        Slot& slot = slots[i];
        if (!slot.inCurrent && !slot.leaving)
            continue;
        // Once the fade is over a leaving slot is written one last time, at its rest value, and
        // then left alone.
        slot.leaving &= fading;
        slot.shown = fading ? slot.target.Mix(slot.from, slot.to, weight) : slot.to;
        slot.target.Write(slot.shown);
    }
}

void ClipMixer::MakeCalls(Voice voice, double since) {
    const Playback& playback = voice.playback;
    const Clip& clip = *playback.clip;
    // However many loops a frame has passed, their calls are made twice at most.
    const double lastLoop = playback.loop ? std::floor(playback.time) : 0;
    // The loop before is tried too, since a frame can span the seam. With a length of 2 and a call
    // at 0.5, going from 1.9 to 2.3 tries 1.25 and 2.25 and makes the second. The span includes
    // its start but not its end, so two frames in a row don't both make a call that lies between
    // them.
    for (double loop = playback.loop ? lastLoop - 1 : 0; loop <= lastLoop; ++loop) {
        for (std::size_t i = 0; i < voice.binding->calls.size(); ++i) {
            const double at = loop + InverseLerp(0, clip.length, clip.calls[i].at);
            if (loop >= 0 && at >= since && at < playback.time)
                voice.binding->calls[i].Raise();
        }
    }
}
