#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "race/core/GameType.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Leagues, the trophy road, quests, seasons and the season pass. A "rank" is a number of trophies.

/// The trophies at which features and tutorials begin or end.
struct SharedRank {
    int EndGameRank = 0;
    int SeasonResetRank = 0;
    int StartRank = 0;
    int FtueEndRank = 0;
    int ChestOpenToGarageTutorial = 0;
    int TrophyRoadTutorial = 0;
    int ShopTutorial = 0;
    int InterstitialAdsMinRank = 0;
    int MirroredLeagueRaces = 0;
    int Teams = 0;
    int TimeTrial = 0;
    int DiscordPopup = 0;

    static void Describe(Description<SharedRank>& d);
};

struct SharedLeagueRank {
    std::vector<int> DeltaRanks;
    float EloPerPlayer = 0;
    float EloRange = 0;

    static void Describe(Description<SharedLeagueRank>& d);
};

struct MatchmakingBotDifficulty {
    float atEndRank = 0;
    float atStartRank = 0;
    float variance = 0;

    static void Describe(Description<MatchmakingBotDifficulty>& d);
};

struct SharedLeagueBot {
    MatchmakingBotDifficulty Difficulty;
    std::string ID;
    std::string Kart;
    float speedMultiplier = 0;
    int averageRank = 0;

    static void Describe(Description<SharedLeagueBot>& d);
};

struct SharedLeague {
    std::string FriendlyName;
    std::string ID;
    std::string Icon;
    SharedLeagueRank Rank;
    float StartRank = 0;
    std::vector<SharedLeagueBot> Bots;

    static void Describe(Description<SharedLeague>& d);
};

/// A track, and the trophies from which league races use it.
struct SharedLevel {
    std::string LevelName;
    int MinRank = 0;

    static void Describe(Description<SharedLevel>& d);
};

/// A step of the trophy road.
struct SharedLeagueReward {
    /// The chest to claim; empty when there is none.
    std::string ItemID;
    std::string Sprite;
    int TrophyCount = 0;
    std::string DescriptionLoc;
    std::string RewardLoc;

    static void Describe(Description<SharedLeagueReward>& d);
};

enum class QuestVariable { NONE, KART, PART, PART_RARITY, TRACK };
enum class QuestDifficulty { EASY, MEDIUM, HARD };

struct SharedQuestReward {
    float chance = 0;
    float max = 0;
    float min = 0;
    std::string type;
    std::string typeInfo;

    static void Describe(Description<SharedQuestReward>& d);
};

struct SharedQuestDef {
    std::string QuestId;
    int TargetProgress = 0;
    /// Absent: the races of every mode count.
    std::optional<std::vector<GameMode>> GameModes;
    QuestVariable Variable = QuestVariable::NONE;
    QuestDifficulty Difficulty = QuestDifficulty::EASY;

    static void Describe(Description<SharedQuestDef>& d);
};

struct SharedQuests {
    SharedQuestReward Reward;
    SharedQuestReward SponsorQuestReward;
    float DailyWaitTimeSeconds = 0;
    int ZestPassQuestIntervalDays = 0;
    std::vector<SharedQuestDef> QuestDefs;
    std::vector<SharedQuestDef> PartyQuestDefs;
    OrderedMap<QuestDifficulty, int> RewardTokens;

    /// Ordinary quests go before those of the party. Null when there is none.
    const SharedQuestDef* GetSharedQuestDef(std::string_view questId) const;
    static void Describe(Description<SharedQuests>& d);
};

struct SeasonReward {
    int MinimunSkillRating = 0; // spelt as on the wire
    std::string RewardChest;

    static void Describe(Description<SeasonReward>& d);
};

struct SeasonDefinition {
    int Season = 0;
    std::vector<SeasonReward> Rewards;

    static void Describe(Description<SeasonDefinition>& d);
};

struct SeasonTeamReward {
    int MinimumTrophies = 0;
    std::string RewardChest;

    static void Describe(Description<SeasonTeamReward>& d);
};

struct Seasons {
    bool ShowSeasonEndPopupInsteadOfMenu = false;
    /// In days.
    int SeasonInterval = 0;
    std::vector<SeasonDefinition> SeasonData;
    std::vector<SeasonTeamReward> SeasonTeamRewards;

    static void Describe(Description<Seasons>& d);
};

/// A tier of the season pass.
struct SharedZestPassReward {
    std::string FreeRewardChest;
    std::string PremiumRewardChest;
    int TokensRequired = 0;

    static void Describe(Description<SharedZestPassReward>& d);
};

struct SharedZestPassSeason {
    int Season = 0;
    std::string Name;
    std::string PromoSprite;
    std::string BackgroundSprite;
    std::string PopupBackgroundSprite;
    std::string PopupExtraSprite;
    std::string PopupAccentColor;
    std::string PromoGlowColor;
    int MaxTokens = 0;
    std::vector<SharedZestPassReward> Rewards;

    static void Describe(Description<SharedZestPassSeason>& d);
};

struct SharedZestPassData {
    bool ZestPassEnabled = false;
    std::vector<SharedZestPassSeason> Passes;
    /// The last entry also serves every lower place.
    std::vector<int> TokensPerPlacement;

    static void Describe(Description<SharedZestPassData>& d);
};

struct SharedSpecialEvent {
    std::string Id;
    std::string StartDate;
    std::string EndDate;
    std::vector<std::string> QuestDefs;
    std::string LoginChest;

    /// Now lies strictly between the dates. Never when one of them can't be read.
    bool IsActive() const;
    static void Describe(Description<SharedSpecialEvent>& d);
};

struct SharedSpecialEvents {
    bool SpecialEventsEnabled = false;
    std::vector<SharedSpecialEvent> Events;

    static void Describe(Description<SharedSpecialEvents>& d);
};
