/*
 * Keeps received states sorted by time, next to a short list of predicted ones, and blends the two
 * states around a given moment. BeginPrediction hands out the predicted list to be filled;
 * GetDataWithTime then picks the list to answer from, and remembers the pair it used so that a
 * later prediction can't go backwards.
 */
#include "net/game/RemoteKartStates.h"

#include "engine/math/Math.h"

#include <algorithm>

namespace {

constexpr std::size_t statesKept = 100;
/// They are forgotten one a step; this holds for a device that floods, and for a kart that no longer steps.
constexpr std::size_t mostStates = 1000;

auto FirstAfter(const std::vector<MultiplayerData>& states, double time) {
    // The first state strictly later than the time, so one with an equal stamp is inserted behind
    // those already there.
    return std::ranges::upper_bound(states, time, {}, &MultiplayerData::timestamp);
}

MultiplayerData Between(const MultiplayerData& a, const MultiplayerData& b, double time) {
    const double span = b.timestamp - a.timestamp;
    // With stamps 10.0 and 10.1, time 10.05 gives 0.5. Two states of the same moment give 1, which
    // takes the second's pose and avoids dividing by zero.
    const auto share = static_cast<float>(span > 0 ? std::clamp((time - a.timestamp) / span, 0.0, 1.0) : 1);
    // What can't be blended, such as drifting and boosting, stays that of the earlier state.
    MultiplayerData state = a;
    state.position = Lerp(a.position, b.position, share);
    state.orientation = Slerp(a.orientation, b.orientation, share);
    state.velocity = Lerp(a.velocity, b.velocity, share);
    return state;
}

const MultiplayerData& Newer(const MultiplayerData& state, const std::optional<MultiplayerData>& previous) {
    return previous && state.timestamp < previous->timestamp ? *previous : state;
}

} // namespace

void RemoteKartStates::Add(const MultiplayerData& state) {
    // States may arrive out of order; the list must stay sorted for the search and for Newest.
    dataSamples.insert(FirstAfter(dataSamples, state.timestamp), state);
    if (dataSamples.size() > mostStates)
        ForgetOldest();
}

void RemoteKartStates::ForgetOldest() {
    if (dataSamples.size() > statesKept)
        dataSamples.erase(dataSamples.begin());
}

std::vector<MultiplayerData>* RemoteKartStates::BeginPrediction() {
    extrapolateSamples.clear();
    if (predictedFrom && Newest().timestamp <= *predictedFrom)
        return nullptr;
    predictedFrom = Newest().timestamp;
    return &extrapolateSamples;
}

std::optional<MultiplayerData> RemoteKartStates::GetDataWithTime(double time, bool extrapolate) {
    // Blending takes two predicted states. A single one falls through to the received states, and
    // an empty list gives nothing below.
    if (extrapolate && extrapolateSamples.size() >= 2)
        return Predicted(time);
    if (!extrapolate || !extrapolateSamples.empty())
        return Received(time);
    previousA = previousB = std::nullopt;
    return std::nullopt;
}

// A new prediction never takes the kart back to a moment before the one that was shown last.
std::optional<MultiplayerData> RemoteKartStates::Predicted(double time) {
    // Keeps a neighbour on both sides even when the time lies outside the list: with 5 states the
    // index stays within 1 to 4. Between then holds the share at 0 or 1.
    const auto after = std::clamp(FirstAfter(extrapolateSamples, time), extrapolateSamples.cbegin() + 1,
                                  extrapolateSamples.cend() - 1);
    previousA = Newer(*(after - 1), previousA);
    previousB = Newer(*after, previousB);
    return Between(*previousA, *previousB, time);
}

std::optional<MultiplayerData> RemoteKartStates::Received(double time) {
    const auto after = FirstAfter(dataSamples, time);
    previousA = after == dataSamples.begin() ? std::nullopt : std::optional(*(after - 1));
    previousB = after == dataSamples.end() ? std::nullopt : std::optional(*after);
    if (previousA && previousB)
        return Between(*previousA, *previousB, time);
    // Without a state on each side of the time, the newest one is shown as it is.
    return IsEmpty() ? std::nullopt : std::optional(Newest());
}
