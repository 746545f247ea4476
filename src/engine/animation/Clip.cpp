/*
 * Turns written keys and calls into a form that can be sampled by time. Reading a track splits its
 * keys into parallel lists of times and values; reading the clip drops empty tracks, orders the
 * calls and stretches the length. At relies on this, since it needs at least one key and times
 * that don't go down.
 */
#include "engine/animation/Clip.h"

#include "engine/assets/DescribedFile.h"
#include "engine/describe/Description.h"
#include "engine/models/ModelParts.h"

#include <algorithm>

void Clip::Track::Describe(Description<Track>& d) {
    d.Field("object", &Track::object);
    d.Field("property", &Track::property);
    d.Field("between", &Track::between);
    d.Field("keys", &Track::keys);
}

void Clip::Track::OnFieldsRead() {
    times.clear();
    values.clear();
    for (const std::vector<float>& key : keys) {
        if (key.size() < 2 || key.size() > 5 || (!times.empty() && key[0] < times.back()))
            throw JsonError("keys: each needs a time, not before the last one, and one to four numbers");
        // Missing numbers come from 0, 0, 0, 1: the key [0.2, 2, 2, 1] becomes time 0.2 and (2, 2,
        // 1, 1).
        std::array<float, 4> numbers{0, 0, 0, 1};
        std::copy(key.begin() + 1, key.end(), numbers.begin());
        times.push_back(key[0]);
        values.push_back(std::bit_cast<Vec4>(numbers));
    }
}

Clip::Track::Moment Clip::Track::At(float seconds) const {
    // Finds the first key later than `seconds`, so of two keys at one time the second holds from
    // there on, and InverseLerp gets two times that differ. With keys at 0 and 0.2, 0.05 gives
    // weight 0.25, or about 0.16 when smooth.
    const std::size_t next = std::ranges::upper_bound(times, seconds) - times.begin();
    if (next == 0 || next == times.size() || between == Between::Step) {
        const Vec4 held = values[next == 0 ? 0 : next - 1];
        return {held, held, 0};
    }
    const float weight = InverseLerp(times[next - 1], times[next], seconds);
    return {values[next - 1], values[next], between == Between::Smooth ? SmoothStep(0, 1, weight) : weight};
}

void Clip::Call::Describe(Description<Call>& d) {
    d.Field("at", &Call::at);
    d.Field("object", &Call::object);
    d.Field("call", &Call::call);
    d.Field("with", &Call::with);
}

void Clip::Describe(Description<Clip>& d) {
    d.Field("name", &Clip::name);
    d.Field("length", &Clip::length);
    d.Field("tracks", &Clip::tracks);
    d.Field("calls", &Clip::calls);
}

Ref<Clip> Clip::Import(const std::string& path) {
    if (const std::optional<ModelPart> part = ModelPart::Parse(path))
        return ImportClip(*part->File(), part->name);
    return ReadDescribedFile<Clip>(path);
}

void Clip::OnFieldsRead() {
    std::erase_if(tracks, [](const Track& track) { return track.times.empty(); });
    // Stable, so calls at the same time keep their written order.
    std::ranges::stable_sort(calls, {}, &Call::at);
    for (const Track& track : tracks)
        length = std::max(length, track.times.back());
    if (!calls.empty())
        length = std::max(length, calls.back().at);
}
