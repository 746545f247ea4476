#pragma once

#include "engine/assets/Asset.h"
#include "kart/track/objects/DynamicProp.h"
#include "progression/quests/QuestData.h"

#include <initializer_list>

class Sprite;
struct SharedQuestDef;
enum class QuestVariable;

enum class QuestEventType { GENERIC, EVENT };

/// What a quest counts and how it looks. Its target, its modes and its reward are game data.
class QuestDef : public Asset {
public:
    static void Describe(Description<QuestDef>& d);

    /// Null if the game data doesn't list the quest. The values below are then 0 or nothing.
    const SharedQuestDef* sharedDef() const;
    QuestVariable Variable() const;
    int TargetProgress() const;
    /// Season pass tokens.
    int RewardTokenAmount() const;
    /// Races of this mode count.
    bool IsForMode(GameMode mode) const;

    std::string questID;
    /// What is counted: see `RaceStatistics`. Quests of different sizes may share it.
    std::string typeID;
    QuestEventType eventType = QuestEventType::GENERIC;
    bool IsClanQuest = false;
    /// Text keys. `content` has places for the target and for the slot's parameters.
    std::string header, content;
    /// The driver must wear one of these.
    std::vector<std::string> requiredCharacterCosmetic;
    std::vector<DynamicPropType> targetDynamicProps;
    Ref<Sprite> eventIcon, questIcon;
};

/// The table of all quest definitions, and what the screens show of a player's quest.
class QuestUtility {
public:
    /// Reads the table. An id must not come twice.
    static void Initialize();
    /// Empty if there is none.
    static Ref<QuestDef> GetQuestDef(std::string_view id);

    /// The kart or part that the quest asks for, or else its own icon.
    static Ref<Sprite> GetQuestIcon(const QuestData::QuestSlot& slot);
    /// The target, and the names of what the player has to use. It throws when one of these is unknown.
    static std::vector<std::string> GetLocalizedParams(const QuestData::QuestSlot& slot);
    /// What the player has to do. It throws as `GetLocalizedParams` does.
    static std::string Describe(const QuestData::QuestSlot& slot);

    /// A finished quest waits to be claimed.
    static bool IsClaimable(const QuestData::QuestSlot& slot);
    static bool HasUnclaimedQuests(QuestData::QuestType type);
    static bool HasUnclaimedQuests(std::initializer_list<QuestData::QuestType> types);
};
