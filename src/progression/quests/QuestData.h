#pragma once

#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"
#include "race/core/GameType.h"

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

    /// What a race has added to one quest.
    struct QuestProgress {
        std::string QuestId;
        int Amount = 0;
        std::optional<std::vector<std::string>> Params;
        ::GameMode GameMode = ::GameMode::LEAGUE;

        static void Describe(Description<QuestProgress>& d);
    };

    std::vector<std::vector<QuestSlot>> Quests;

    static void Describe(Description<QuestData>& d);
};

/// The progress that is posted to the backend: of the player's own quests, and of the clan's.
struct QuestRequest {
    std::vector<QuestData::QuestProgress> PlayerProgresses;
    std::vector<QuestData::QuestProgress> ClanProgresses;

    static void Describe(Description<QuestRequest>& d);
};
