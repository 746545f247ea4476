#pragma once

#include "engine/math/Vectors.h"

#include <vector>

class Json;

/// When a kart passed each checkpoint of a race, on the server's clock, and where it was then. The server knows no
/// track, but all karts pass the same checkpoints in the same order, so they can be compared by count.
class SplitTimes {
public:
    /// By a state of the kart.
    void MoveTo(Vec3 place, double now);
    /// Before `MoveTo`. False for a kart that keeps coming further than it says that it drives: its game could put it
    /// in somebody's way all race long.
    bool DrivesTo(Vec3 place, float speed, double now);
    /// Takes a time if the kart's client data tell of another checkpoint than before.
    void Follow(const Json& clientData, double now);
    void Finish(double now);

    int Count() const { return static_cast<int>(splits.size()); }
    double Last() const { return splits.back().time; }
    /// Whether this kart has been wherever the other one has passed a checkpoint.
    bool HasDrivenAsFarAs(const SplitTimes& other) const;
    /// How long after one that has finished this kart will, if it drives the rest as that one did.
    double GapBehind(const SplitTimes& finished, double now) const;

private:
    /// When it is put back on the road, or its line has stalled for four seconds: then all its states come at once.
    static constexpr float longestJump = 200;

    struct Split {
        double time = 0;
        /// Where the kart was last seen, and how far it can have come since.
        Vec3 place;
        float reach = 0;
    };

    void Pass(double now);

    std::vector<Split> splits;
    Vec3 lastPlace;
    double lastSeen = 0;
    float lastSpeed = 0;
    /// So many metres it may come further than by its speed.
    float spareWay = longestJump;
    double target = 0;
};
