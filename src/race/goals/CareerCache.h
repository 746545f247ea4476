#pragma once

#include "backend/player/BackendRecords.h"

#include <optional>
#include <vector>

/// The career's medals as this device keeps them, so that they count without a connection. A medal is never taken away.
class CareerCache {
public:
    /// Read from the settings on first use.
    const std::vector<CareerReward>& Records() const;
    /// 0 for a level without a record.
    int BitsOf(int cup, int track) const { return BitsIn(Records(), cup, track); }
    static int BitsIn(const std::vector<CareerReward>& records, int cup, int track);

    /// Adds these medals to those that are there, and saves.
    void Merge(const std::vector<CareerReward>& won);
    /// The settings are now those of another account.
    void Forget() { records.reset(); }

private:
    mutable std::optional<std::vector<CareerReward>> records;
};
