#pragma once

#include <vector>

class Json;

/// When a kart passed each checkpoint of a race, on the server's clock. The server knows no track, but all karts pass
/// the same checkpoints in the same order, so their times can be compared by count.
class SplitTimes {
public:
    /// Takes a time if the kart's client data tell of another checkpoint than before.
    void Follow(const Json& clientData, double now);
    void Finish(double now);

    int Count() const { return static_cast<int>(times.size()); }
    /// How long after one that has finished this kart will, if it drives the rest as that one did.
    double GapBehind(const SplitTimes& finished, double now) const;

private:
    std::vector<double> times;
    double target = 0;
};
