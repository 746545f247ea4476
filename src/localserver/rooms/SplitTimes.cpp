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
        times.clear();
    if (Count() < mostSplits)
        times.push_back(now);
}

void SplitTimes::Finish(double now) {
    times.push_back(now);
}

double SplitTimes::GapBehind(const SplitTimes& finished, double now) const {
    const int next = std::min(Count(), finished.Count() - 1);
    const double atLastCheckpoint = next > 0 ? times[next - 1] - finished.times[next - 1] : 0;
    // A kart that has been held up since then has lost more.
    return std::max(atLastCheckpoint, now - finished.times.at(next));
}
