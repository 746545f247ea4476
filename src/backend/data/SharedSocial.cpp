/*
 * Ties the fields of the clan, part-request and party settings to the names under which a
 * description knows them, and answers how many copies of a part a player may give or collect. Both
 * limit getters run through one lookup, which first picks a tier by rank and then a rarity within
 * that tier. They differ only in the map that they name, handed over as a pointer to member.
 * Nothing here keeps state, so an answer depends on the settings and the arguments alone.
 */
#include "backend/data/SharedSocial.h"

#include "engine/describe/Description.h"

void SharedClanQuest::Describe(Description<SharedClanQuest>& d) {
    d.Field("Id", &SharedClanQuest::Id);
    d.Field("TargetProgress", &SharedClanQuest::TargetProgress);
}

void SharedClans::Describe(Description<SharedClans>& d) {
    d.Field("ClansEnabled", &SharedClans::ClansEnabled);
    d.Field("CreatingClansEnabled", &SharedClans::CreatingClansEnabled);
    d.Field("ChatEnabled", &SharedClans::ChatEnabled);
    d.Field("CustomRaceInvitesEnabled", &SharedClans::CustomRaceInvitesEnabled);
    d.Field("FullSearchEnabled", &SharedClans::FullSearchEnabled);
    d.Field("ScrollSearchEnabled", &SharedClans::ScrollSearchEnabled);
    d.Field("CreatePrice", &SharedClans::CreatePrice);
    d.Field("DefaultLevel", &SharedClans::DefaultLevel);
    d.Field("LeaderLevel", &SharedClans::LeaderLevel);
    d.Field("MaxMembers", &SharedClans::MaxMembers);
    d.Field("ScoreInterval", &SharedClans::ScoreInterval);
    d.Field("SeniorLevel", &SharedClans::SeniorLevel);
    // This name starts with a small letter, unlike its neighbours. It is a string, so the compiler
    // won't notice if it is changed to match them, but whatever uses the old name would no longer
    // find the field.
    d.Field("requiredTrophies", &SharedClans::requiredTrophies);
    d.Field("SearchResultCount", &SharedClans::SearchResultCount);
    d.Field("SearchesPerSession", &SharedClans::SearchesPerSession);
    d.Field("SearchCooldown", &SharedClans::SearchCooldown);
    d.Field("DailyReward", &SharedClans::DailyReward);
    d.Field("WeeklyReward", &SharedClans::WeeklyReward);
    d.Field("DailyQuests", &SharedClans::DailyQuests);
    d.Field("WeeklyQuests", &SharedClans::WeeklyQuests);
    d.Field("ScoreScalars", &SharedClans::ScoreScalars);
}

void PartRequestDonateLimit::Describe(Description<PartRequestDonateLimit>& d) {
    d.Field("MaxRank", &PartRequestDonateLimit::MaxRank);
    d.Field("DonateLimits", &PartRequestDonateLimit::DonateLimits);
    d.Field("RequestLimits", &PartRequestDonateLimit::RequestLimits);
}

namespace {

/// 0 for a rarity that isn't listed.
int LimitOf(const PartRequestSettings& settings, OrderedMap<Rarity, int> PartRequestDonateLimit::* limits,
            Rarity rarity, int rank) {
    // The first tier whose MaxRank is above the rank wins, so the bound is exclusive and the tiers
    // must stand in rising order. With tiers of 100 and 500, a rank of 99 gets the first, 100 gets
    // the second, and 500 gets none.
    const auto tier = std::ranges::find_if(settings.Constraints, [&](const auto& each) { return each.MaxRank > rank; });
    // Past the last tier, or without tiers, there is no map to search, and the null becomes a
    // limit of 0. The outer parentheses are needed because a member call binds tighter than `.*`.
    const int* limit = tier == settings.Constraints.end() ? nullptr : ((*tier).*limits).Find(rarity);
    return limit ? *limit : 0;
}

} // namespace

// A 0 can come from a listed 0, an unlisted rarity or a rank that no tier covers; the result
// doesn't tell them apart. PartRequestsEnabled has no influence on it.
int PartRequestSettings::GetDonateLimit(Rarity rarity, int rank) const {
    return LimitOf(*this, &PartRequestDonateLimit::DonateLimits, rarity, rank);
}

// Chooses the tier just as GetDonateLimit does, so for one rank both limits come from the same
// entry of Constraints.
int PartRequestSettings::GetRequestLimit(Rarity rarity, int rank) const {
    return LimitOf(*this, &PartRequestDonateLimit::RequestLimits, rarity, rank);
}

void PartRequestSettings::Describe(Description<PartRequestSettings>& d) {
    d.Field("PartRequestsEnabled", &PartRequestSettings::PartRequestsEnabled);
    d.Field("RequestCooldownMinutes", &PartRequestSettings::RequestCooldownMinutes);
    d.Field("Constraints", &PartRequestSettings::Constraints);
}

void PartyMatchmakingSettings::Describe(Description<PartyMatchmakingSettings>& d) {
    d.Field("Tracks", &PartyMatchmakingSettings::Tracks);
    d.Field("LapCount", &PartyMatchmakingSettings::LapCount);
    d.Field("PlayerCount", &PartyMatchmakingSettings::PlayerCount);
    d.Field("ItemMode", &PartyMatchmakingSettings::ItemMode);
    d.Field("PartyKart", &PartyMatchmakingSettings::PartyKart);
    d.Field("ForcedMirrorMode", &PartyMatchmakingSettings::ForcedMirrorMode);
    d.Field("ExtraItemBoxes", &PartyMatchmakingSettings::ExtraItemBoxes);
    d.Field("MaxLives", &PartyMatchmakingSettings::MaxLives);
    d.Field("LowestWinPlacement", &PartyMatchmakingSettings::LowestWinPlacement);
    d.Field("GainLivesOnWin", &PartyMatchmakingSettings::GainLivesOnWin);
    d.Field("LivesResetGems", &PartyMatchmakingSettings::LivesResetGems);
    d.Field("LivesResetCoins", &PartyMatchmakingSettings::LivesResetCoins);
}

void PartyChallenge::Describe(Description<PartyChallenge>& d) {
    d.Field("Quest", &PartyChallenge::Quest);
    d.Field("Reward", &PartyChallenge::Reward);
}

void Party::Describe(Description<Party>& d) {
    d.Field("Id", &Party::Id);
    d.Field("LocalizedName", &Party::LocalizedName);
    d.Field("LocalizedDescription", &Party::LocalizedDescription);
    d.Field("StartDate", &Party::StartDate);
    d.Field("EndDate", &Party::EndDate);
    d.Field("MatchmakingSettings", &Party::MatchmakingSettings);
    d.Field("MaxTries", &Party::MaxTries);
    d.Field("Challenges", &Party::Challenges);
}

void PartySettings::Describe(Description<PartySettings>& d) {
    d.Field("PartyMainMenuButtonEnabled", &PartySettings::PartyMainMenuButtonEnabled);
    d.Field("Parties", &PartySettings::Parties);
}
