/*
 * Maps the progression part of the game data, from leagues and quests to seasons and special
 * events, onto plain records. Each Describe ties names in the data to members, and nested records
 * such as a league's bots bring descriptions of their own. Two queries work on the filled records:
 * one finds a quest definition by its id, the other compares an event's dates with the current
 * time. Dates stay strings in the record and are parsed at each query, so an unreadable date shows
 * up only there, as an inactive event.
 */
#include "backend/data/SharedProgression.h"

#include "backend/FindBy.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"

// Searches the ordinary list first and turns to the party list only on a miss. If both hold the
// same id, the party definition can't be reached through this method, so ids should be unique
// across the two lists.
const SharedQuestDef* SharedQuests::GetSharedQuestDef(std::string_view questId) const {
    const SharedQuestDef* ordinary = FindBy(QuestDefs, &SharedQuestDef::QuestId, questId);
    return ordinary ? ordinary : FindBy(PartyQuestDefs, &SharedQuestDef::QuestId, questId);
}

// Both ends are exclusive: an event from 10:00 to 12:00 is inactive at exactly 10:00 and at
// exactly 12:00. An end on or before the start therefore gives an event that is never active.
// SpecialEventsEnabled isn't consulted here, so callers have to test that switch themselves.
bool SharedSpecialEvent::IsActive() const {
    const std::optional<DateTime> start = DateTime::Parse(StartDate);
    const std::optional<DateTime> end = DateTime::Parse(EndDate);
    // The current time is UTC, so the dates in the data have to be meant as UTC too.
    const DateTime now = Time::UtcNow();
    // Both optionals are tested before they are dereferenced, so this order must stay: reading an
    // empty one is undefined behaviour.
    return start && end && *start < now && now < *end;
}

void SharedRank::Describe(Description<SharedRank>& d) {
    d.Field("EndGameRank", &SharedRank::EndGameRank);
    d.Field("SeasonResetRank", &SharedRank::SeasonResetRank);
    d.Field("StartRank", &SharedRank::StartRank);
    d.Field("FtueEndRank", &SharedRank::FtueEndRank);
    d.Field("ChestOpenToGarageTutorial", &SharedRank::ChestOpenToGarageTutorial);
    d.Field("TrophyRoadTutorial", &SharedRank::TrophyRoadTutorial);
    d.Field("ShopTutorial", &SharedRank::ShopTutorial);
    d.Field("InterstitialAdsMinRank", &SharedRank::InterstitialAdsMinRank);
    d.Field("MirroredLeagueRaces", &SharedRank::MirroredLeagueRaces);
    d.Field("Teams", &SharedRank::Teams);
    d.Field("TimeTrial", &SharedRank::TimeTrial);
    d.Field("DiscordPopup", &SharedRank::DiscordPopup);
}

void SharedLeagueRank::Describe(Description<SharedLeagueRank>& d) {
    d.Field("DeltaRanks", &SharedLeagueRank::DeltaRanks);
    d.Field("EloPerPlayer", &SharedLeagueRank::EloPerPlayer);
    d.Field("EloRange", &SharedLeagueRank::EloRange);
}

void MatchmakingBotDifficulty::Describe(Description<MatchmakingBotDifficulty>& d) {
    d.Field("atEndRank", &MatchmakingBotDifficulty::atEndRank);
    d.Field("atStartRank", &MatchmakingBotDifficulty::atStartRank);
    d.Field("variance", &MatchmakingBotDifficulty::variance);
}

void SharedLeagueBot::Describe(Description<SharedLeagueBot>& d) {
    // A nested record with its own description, unlike the quest's Difficulty, which is an enum.
    d.Field("Difficulty", &SharedLeagueBot::Difficulty);
    d.Field("ID", &SharedLeagueBot::ID);
    d.Field("Kart", &SharedLeagueBot::Kart);
    d.Field("speedMultiplier", &SharedLeagueBot::speedMultiplier);
    d.Field("averageRank", &SharedLeagueBot::averageRank);
}

void SharedLeague::Describe(Description<SharedLeague>& d) {
    d.Field("FriendlyName", &SharedLeague::FriendlyName);
    d.Field("ID", &SharedLeague::ID);
    d.Field("Icon", &SharedLeague::Icon);
    // Holds a whole SharedLeagueRank record, not a trophy count. The league's trophy threshold is
    // StartRank on the next line, a float here although SharedRank stores its own as an int.
    d.Field("Rank", &SharedLeague::Rank);
    d.Field("StartRank", &SharedLeague::StartRank);
    d.Field("Bots", &SharedLeague::Bots);
}

void SharedLevel::Describe(Description<SharedLevel>& d) {
    d.Field("LevelName", &SharedLevel::LevelName);
    d.Field("MinRank", &SharedLevel::MinRank);
}

void SharedLeagueReward::Describe(Description<SharedLeagueReward>& d) {
    d.Field("ItemID", &SharedLeagueReward::ItemID);
    d.Field("Sprite", &SharedLeagueReward::Sprite);
    d.Field("TrophyCount", &SharedLeagueReward::TrophyCount);
    d.Field("DescriptionLoc", &SharedLeagueReward::DescriptionLoc);
    d.Field("RewardLoc", &SharedLeagueReward::RewardLoc);
}

void SharedQuestReward::Describe(Description<SharedQuestReward>& d) {
    d.Field("chance", &SharedQuestReward::chance);
    // The limits are floats here, while those of chest drops and store rewards are whole numbers.
    d.Field("max", &SharedQuestReward::max);
    d.Field("min", &SharedQuestReward::min);
    d.Field("type", &SharedQuestReward::type);
    d.Field("typeInfo", &SharedQuestReward::typeInfo);
}

void SharedQuestDef::Describe(Description<SharedQuestDef>& d) {
    d.Field("QuestId", &SharedQuestDef::QuestId);
    d.Field("TargetProgress", &SharedQuestDef::TargetProgress);
    // Optional, so an absent list and an empty one are different values. Only the absent one
    // stands for all modes.
    d.Field("GameModes", &SharedQuestDef::GameModes);
    d.Field("Variable", &SharedQuestDef::Variable);
    d.Field("Difficulty", &SharedQuestDef::Difficulty);
}

void SharedQuests::Describe(Description<SharedQuests>& d) {
    d.Field("Reward", &SharedQuests::Reward);
    d.Field("SponsorQuestReward", &SharedQuests::SponsorQuestReward);
    // Counted in seconds, while the interval on the next line is counted in days. Convert one of
    // them before comparing the two.
    d.Field("DailyWaitTimeSeconds", &SharedQuests::DailyWaitTimeSeconds);
    d.Field("ZestPassQuestIntervalDays", &SharedQuests::ZestPassQuestIntervalDays);
    d.Field("QuestDefs", &SharedQuests::QuestDefs);
    d.Field("PartyQuestDefs", &SharedQuests::PartyQuestDefs);
    // Keyed by difficulty rather than by quest, so quests of equal difficulty share one amount.
    // Code that reads it has to cope with a difficulty that has no entry.
    d.Field("RewardTokens", &SharedQuests::RewardTokens);
}

void SeasonReward::Describe(Description<SeasonReward>& d) {
    // The misspelling is part of the name in the data. Correcting it on this side alone would cut
    // the field off from its value.
    d.Field("MinimunSkillRating", &SeasonReward::MinimunSkillRating);
    d.Field("RewardChest", &SeasonReward::RewardChest);
}

void SeasonDefinition::Describe(Description<SeasonDefinition>& d) {
    d.Field("Season", &SeasonDefinition::Season);
    d.Field("Rewards", &SeasonDefinition::Rewards);
}

void SeasonTeamReward::Describe(Description<SeasonTeamReward>& d) {
    // Team rewards have their threshold in trophies, whereas the rewards inside a season use a
    // skill rating. The two numbers can't be compared.
    d.Field("MinimumTrophies", &SeasonTeamReward::MinimumTrophies);
    d.Field("RewardChest", &SeasonTeamReward::RewardChest);
}

void Seasons::Describe(Description<Seasons>& d) {
    d.Field("ShowSeasonEndPopupInsteadOfMenu", &Seasons::ShowSeasonEndPopupInsteadOfMenu);
    d.Field("SeasonInterval", &Seasons::SeasonInterval);
    d.Field("SeasonData", &Seasons::SeasonData);
    d.Field("SeasonTeamRewards", &Seasons::SeasonTeamRewards);
}

void SharedZestPassReward::Describe(Description<SharedZestPassReward>& d) {
    d.Field("FreeRewardChest", &SharedZestPassReward::FreeRewardChest);
    d.Field("PremiumRewardChest", &SharedZestPassReward::PremiumRewardChest);
    d.Field("TokensRequired", &SharedZestPassReward::TokensRequired);
}

void SharedZestPassSeason::Describe(Description<SharedZestPassSeason>& d) {
    d.Field("Season", &SharedZestPassSeason::Season);
    d.Field("Name", &SharedZestPassSeason::Name);
    d.Field("PromoSprite", &SharedZestPassSeason::PromoSprite);
    d.Field("BackgroundSprite", &SharedZestPassSeason::BackgroundSprite);
    d.Field("PopupBackgroundSprite", &SharedZestPassSeason::PopupBackgroundSprite);
    d.Field("PopupExtraSprite", &SharedZestPassSeason::PopupExtraSprite);
    // Both colours are kept as plain strings and aren't checked here, so code that uses them has
    // to handle text it can't read as a colour.
    d.Field("PopupAccentColor", &SharedZestPassSeason::PopupAccentColor);
    d.Field("PromoGlowColor", &SharedZestPassSeason::PromoGlowColor);
    d.Field("MaxTokens", &SharedZestPassSeason::MaxTokens);
    d.Field("Rewards", &SharedZestPassSeason::Rewards);
}

void SharedZestPassData::Describe(Description<SharedZestPassData>& d) {
    d.Field("ZestPassEnabled", &SharedZestPassData::ZestPassEnabled);
    d.Field("Passes", &SharedZestPassData::Passes);
    // The order of the entries carries the meaning. With three entries, fifth place takes the
    // third one, so a reader must limit its index to the last entry and handle an empty list.
    d.Field("TokensPerPlacement", &SharedZestPassData::TokensPerPlacement);
}

void SharedSpecialEvent::Describe(Description<SharedSpecialEvent>& d) {
    d.Field("Id", &SharedSpecialEvent::Id);
    d.Field("StartDate", &SharedSpecialEvent::StartDate);
    d.Field("EndDate", &SharedSpecialEvent::EndDate);
    // These are strings, unlike the list of the same name in SharedQuests, which holds complete
    // definitions.
    d.Field("QuestDefs", &SharedSpecialEvent::QuestDefs);
    d.Field("LoginChest", &SharedSpecialEvent::LoginChest);
}

void SharedSpecialEvents::Describe(Description<SharedSpecialEvents>& d) {
    d.Field("SpecialEventsEnabled", &SharedSpecialEvents::SpecialEventsEnabled);
    d.Field("Events", &SharedSpecialEvents::Events);
}
