#pragma once

#include "engine/time/DateTime.h"

#include <deque>

/// Values of the last seconds, and what they come to.
class StatCounter {
public:
    explicit StatCounter(float keepValuesSeconds) : keepValuesSeconds(keepValuesSeconds) {}

    void AddValue(double value);

    /// Least and most need a value to speak of.
    double Min();
    double Max();
    double Average();
    double Sum();
    int Count();
    double CountPerSecond() { return Count() / keepValuesSeconds; }
    double SumPerSecond() { return Sum() / keepValuesSeconds; }

    /// Since the beginning.
    int TotalCount = 0;

private:
    struct StatValue {
        double val = 0;
        DateTime timestamp;
    };

    void RemoveOld();

    const float keepValuesSeconds;
    std::deque<StatValue> values;
};
