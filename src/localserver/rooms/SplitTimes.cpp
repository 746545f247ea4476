#include "localserver/rooms/SplitTimes.h"

#include "localserver/rooms/SharedDocument.h"

#include <algorithm>
#include <utility>

void SplitTimes::MoveTo(Vec3 place, double now) {
    lastPlace = place;
    lastSeen = now;
}

bool SplitTimes::DrivesTo(Vec3 place, float speed, double now) {
    constexpr float shoves = 5, mostOwed = 5;
    const float slower = std::min(speed, std::exchange(lastSpeed, speed));
    if (lastSeen > 0) {
        const float driven = (slower + shoves) * static_cast<float>(now - lastSeen);
        spareWay = std::clamp(spareWay + driven - Distance(lastPlace, place), -mostOwed, longestJump);
    }
    return spareWay >= 0;
}

void SplitTimes::Follow(const Json& clientData, double now) {
    constexpr int mostSplits = 1000;
    const double told = SharedDocument::NumberIn(clientData, "TargetCheckPoint");
    if (std::exchange(target, told) == told)
        return;
    // The count begins at the starting line: what was told before may be left from another race.
    if (target == 1 && SharedDocument::NumberIn(clientData, "LapsCompleted") == 0)
        splits.clear();
    if (Count() < mostSplits)
        Pass(now);
}

void SplitTimes::Finish(double now) {
    Pass(now);
}

// When a line stalls, the states of meanwhile are left out, and the last comes after the word of a checkpoint.
void SplitTimes::Pass(double now) {
    constexpr double fastestKart = 50, longestStall = 4;
    const double reach = fastestKart * std::min(now - lastSeen, longestStall);
    splits.push_back({now, lastPlace, static_cast<float>(reach)});
}

bool SplitTimes::HasDrivenAsFarAs(const SplitTimes& other) const {
    constexpr float widestTrack = 60;
    const auto isNear = [](const Split& a, const Split& b) {
        return Distance(a.place, b.place) < widestTrack + a.reach + b.reach;
    };
    // All begin on the grid, but some races do before each kart has told its place.
    const auto theirs = other.splits | std::views::drop(1), own = splits | std::views::drop(1);
    return std::ranges::mismatch(theirs, own, isNear).in1 == theirs.end();
}

double SplitTimes::GapBehind(const SplitTimes& finished, double now) const {
    const int next = std::min(Count(), finished.Count() - 1);
    const double atLastCheckpoint = next > 0 ? splits[next - 1].time - finished.splits[next - 1].time : 0;
    // A kart that has been held up since then has lost more.
    return std::max(atLastCheckpoint, now - finished.splits.at(next).time);
}
