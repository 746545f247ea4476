#include "localserver/rooms/SplitTimes.h"

#include "localserver/rooms/SharedDocument.h"

#include <algorithm>
#include <utility>

void SplitTimes::Follow(const Json& clientData, double now) {
    constexpr int mostSplits = 1000;
    const double told = SharedDocument::NumberIn(clientData, "TargetCheckPoint");
    if (std::exchange(target, told) == told)
        return;
    // The count begins at the starting line: what was told before may be left from another race.
    if (target == 1 && SharedDocument::NumberIn(clientData, "LapsCompleted") == 0)
        splits.clear();
    if (Count() < mostSplits)
        splits.push_back({now, here});
}

void SplitTimes::Finish(double now) {
    splits.push_back({now, here});
}

bool SplitTimes::HasDrivenAsFarAs(const SplitTimes& other) const {
    // A track's width, and the way since the last state of a slow line. The next checkpoint is further.
    constexpr float mostApart = 100;
    const auto isNear = [](const Split& a, const Split& b) { return Distance(a.place, b.place) < mostApart; };
    return std::ranges::mismatch(other.splits, splits, isNear).in1 == other.splits.end();
}

double SplitTimes::GapBehind(const SplitTimes& finished, double now) const {
    const int next = std::min(Count(), finished.Count() - 1);
    const double atLastCheckpoint = next > 0 ? splits[next - 1].time - finished.splits[next - 1].time : 0;
    // A kart that has been held up since then has lost more.
    return std::max(atLastCheckpoint, now - finished.splits.at(next).time);
}
