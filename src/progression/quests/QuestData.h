#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>
#include <vector>

/// The quests that the backend has given the player: a list each for daily, season pass and party quests.
struct QuestData {
    struct QuestSlot {
        std::string QuestId;
        int Progress = 0;
        int TargetProgress = 0;
        DateTime ClaimTime;
        bool Claimed = false;
        bool ZestPassExclusive = false;
        std::optional<std::vector<std::string>> Params;

        static void Describe(Description<QuestSlot>& d);
    };

    std::vector<std::vector<QuestSlot>> Quests;

    static void Describe(Description<QuestData>& d);
};
