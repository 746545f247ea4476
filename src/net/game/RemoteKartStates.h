#pragma once

#include "net/game/MultiplayerData.h"

#include <vector>

/// The states that have come from a kart's device, and those that were predicted from the newest of them. It tells
/// where the kart is to be shown at any moment.
class RemoteKartStates {
public:
    void Add(const MultiplayerData& state);
    bool IsEmpty() const { return dataSamples.empty(); }
    /// There must be one.
    const MultiplayerData& Newest() const { return dataSamples.back(); }
    /// Once a fixed step.
    void ForgetOldest();

    /// Empties the list of predicted states, and gives it to be filled from the newest one. Null if that has been
    /// predicted from already.
    std::vector<MultiplayerData>* BeginPrediction();
    /// Between the predicted states or between the received ones; nothing if there are none.
    std::optional<MultiplayerData> GetDataWithTime(double time, bool extrapolate);

private:
    std::optional<MultiplayerData> Predicted(double time);
    std::optional<MultiplayerData> Received(double time);

    /// By their time.
    std::vector<MultiplayerData> dataSamples;
    std::vector<MultiplayerData> extrapolateSamples;
    std::optional<double> predictedFrom;
    /// The two that the last answer lay between.
    std::optional<MultiplayerData> previousA, previousB;
};
