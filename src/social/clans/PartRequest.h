#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>
#include <vector>

/// What one member asks the others for: copies of a kart part.
struct PartRequest {
    /// What a donor gets.
    static constexpr int coinsPerCopy = 3;

    /// 0: no request.
    int Id = 0;
    int UserId = 0;
    std::string UserName;
    std::string PartId;
    int Max = 0;
    int Progress = 0;
    DateTime CreatedAt;
    /// The donor of each copy.
    std::optional<std::vector<int>> UserDonations;

    bool IsComplete() const { return Progress >= Max; }
    static void Describe(Description<PartRequest>& d);
};
