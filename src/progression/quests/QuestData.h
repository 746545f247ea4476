#pragma once

#include "engine/base/Ref.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"
#include "race/core/GameType.h"

#include <optional>
#include <string>
#include <vector>

class QuestDef;

/// The quests that the backend has given the player.
struct QuestData {
    /// The index of its list in `Quests`.
    enum class QuestType { DAILY, ZESTPASS, PARTY };

    struct QuestSlot {
        std::string QuestId;
        int Progress = 0;
        int TargetProgress = 0;
        DateTime ClaimTime;
        bool Claimed = false;
        /// Its reward is only for owners of the season pass.
        bool ZestPassExclusive = false;
        /// Karts, parts, rarities or tracks, one of which the player has to use.
        std::optional<std::vector<std::string>> Params;

        bool IsComplete() const { return Progress >= TargetProgress; }
        /// Empty for an id without a definition.
        Ref<::QuestDef> QuestDef() const;
        static void Describe(Description<QuestSlot>& d);
    };

    /// What the player has added to one quest.
    struct QuestProgress {
        std::string QuestId;
        int Amount = 0;
        std::optional<std::vector<std::string>> Params;
        ::GameMode GameMode = ::GameMode::LEAGUE;

        /// As for the slot.
        Ref<::QuestDef> QuestDef() const;
        bool IsFor(const QuestSlot& slot) const { return QuestId == slot.QuestId && Params == slot.Params; }
        static void Describe(Description<QuestProgress>& d);
    };

    std::vector<QuestSlot> GetAllSlots() const;
    /// Empty for a list that the record lacks.
    const std::vector<QuestSlot>& GetSlotsOfType(QuestType type) const;
    /// These two also log an error then.
    const std::vector<QuestSlot>& GetDailyQuests() const;
    const std::vector<QuestSlot>& GetZestQuests() const;
    /// Null if there is none. It holds until the record is replaced.
    const QuestSlot* GetPartyQuest() const;

    std::vector<std::vector<QuestSlot>> Quests;

    static void Describe(Description<QuestData>& d);
};

/// The progress that is posted to the backend: of the player's own quests, and of the clan's.
struct QuestRequest {
    std::vector<QuestData::QuestProgress> PlayerProgresses;
    std::vector<QuestData::QuestProgress> ClanProgresses;

    bool IsEmpty() const { return PlayerProgresses.empty() && ClanProgresses.empty(); }
    static void Describe(Description<QuestRequest>& d);
};
