/*
 * Turns a count of trophies into its league, its unlocked track and its neighbours among the
 * rewards, by searching lists sorted by trophy count. The leagues are built once, when first asked
 * for, and kept; tracks and rewards are read from the game data each time. A change of rating
 * arrives by the backend's event, which compares the old and new counts through the same searches
 * and sets the flags for a new league or level.
 */
#include "progression/leagues/LeagueManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"

#include <algorithm>

namespace {

std::string AfterFirstBlank(const std::string& name) {
    const std::size_t blank = name.find(' ');
    return blank == std::string::npos ? name : name.substr(blank + 1);
}

/// The game data's list itself, which stays sorted for its other readers.
const std::vector<SharedLeagueReward>& SortedRewards() {
    std::vector<SharedLeagueReward>& rewards = Shared::sharedData().LeagueRewards;
    std::ranges::stable_sort(rewards, {}, &SharedLeagueReward::TrophyCount);
    return rewards;
}

} // namespace

void LeagueManager::Describe(Description<LeagueManager>& d) {
    d.Field("leagueIcons", &LeagueManager::leagueIcons);
    d.Field("leagueRewardIcons", &LeagueManager::leagueRewardIcons);
    d.Field("defaultIcon", &LeagueManager::defaultIcon);
}

void LeagueManager::OnAwake() {
    Backend::OnSkillRatingChanged.Add(this, &LeagueManager::OnSkillRatingChanged);
}

const std::vector<League>& LeagueManager::GetLeagues() {
    if (leagues.empty())
        InitLeagues();
    return leagues;
}

void LeagueManager::InitLeagues() {
    constexpr int endOfLastLeague = 10'000;
    for (const SharedLeague& league : Shared::sharedData().Leagues)
        leagues.push_back({static_cast<int>(league.StartRank), endOfLastLeague, league.ID, league.FriendlyName,
                           GetLeagueIcon(league.Icon)});
    // Sorting comes first, since each end is taken from the next start: starts of 0, 400 and 1000
    // give ends of 399, 999 and, for the last, the preset 10000.
    std::ranges::stable_sort(leagues, {}, &League::startRank);
    for (std::size_t next = 1; next < leagues.size(); ++next)
        leagues[next - 1].endRank = leagues[next].startRank - 1;
}

int LeagueManager::GetLeagueIndex(int rank) {
    // With leagues from 0, 400 and 1000, a rank of 400 finds 1000 as the first start above it, and
    // so index 1. Calling `GetLeagues` here also fills `leagues` before the next line reads it.
    const auto above = std::ranges::upper_bound(GetLeagues(), rank, {}, &League::startRank);
    return std::max(0, static_cast<int>(above - leagues.begin()) - 1);
}

std::string LeagueManager::GetLeagueName(int rank) {
    // Below all leagues `GetLeague` would give the first one, so the key is then "RANK_" alone.
    return Texts::Of("RANK_" + (IsBelowAllLeagues(rank) ? "" : GetLeague(rank).leagueID));
}

Ref<Sprite> LeagueManager::GetLeagueIcon(int rank) {
    return IsBelowAllLeagues(rank) ? defaultIcon : GetLeague(rank).leagueIcon;
}

Ref<Sprite> LeagueManager::GetLeagueIcon(std::string_view iconID) const {
    const Ref<Sprite>* icon = leagueIcons.Find(iconID);
    return icon ? *icon : defaultIcon;
}

std::string LeagueManager::GetLeagueIconRank(int rank) {
    constexpr int numberedLeagues = 10;
    const std::string name = GetLeagueName(rank);
    return GetLeagueIndex(rank) < numberedLeagues && name.contains(' ') ? AfterFirstBlank(name) : "";
}

std::string LeagueManager::GetLeagueNumber(int rank) {
    // The untranslated name tells it in every language.
    const std::string& name = GetLeague(rank).friendlyName;
    return name.contains("Master") || name.contains("Elite") ? "" : AfterFirstBlank(GetLeagueName(rank));
}

SharedLevel LeagueManager::GetLastUnlockedLevel(int rank) {
    const SharedData& data = Shared::sharedData();
    std::vector<SharedLevel> levels = data.Levels;
    // The mirrored tracks join a copy of the levels, which leaves the game data as it is. Added
    // last, they win over a level with the same count, as the sort is stable.
    levels.push_back({mirroredLevel, data.Rank.MirroredLeagueRaces});
    std::ranges::stable_sort(levels, {}, &SharedLevel::MinRank);
    const auto locked = std::ranges::upper_bound(levels, rank, {}, &SharedLevel::MinRank);
    if (locked != levels.begin())
        return *std::prev(locked);
    if (levels.size() == 1)
        Log::Error("Could not find correct shared level in GetLastUnlockedLevel");
    return levels.front();
}

int LeagueManager::GetPreviousRewardRank(int rank) {
    const std::vector<SharedLeagueReward>& rewards = SortedRewards();
    const auto next = std::ranges::lower_bound(rewards, rank, {}, &SharedLeagueReward::TrophyCount);
    // With rewards at 100, 300 and 600, a rank of 300 gives 100 and one of 301 gives 300. Up to
    // the first reward, or past the last, it is the game data's start rank.
    const bool isBetweenRewards = next != rewards.begin() && next != rewards.end();
    return isBetweenRewards ? std::prev(next)->TrophyCount : Shared::sharedData().Rank.StartRank;
}

bool LeagueManager::IsUnclaimed(const SharedLeagueReward& reward) {
    return !reward.ItemID.empty() && std::ranges::count(User::Me()->ClaimedChests, reward.ItemID) == 0;
}

SharedLeagueReward LeagueManager::GetNextUnclaimedReward() {
    const std::vector<SharedLeagueReward>& rewards = SortedRewards();
    const auto unclaimed = std::ranges::find_if(rewards, [](const SharedLeagueReward& reward) {
        // An unclaimed chest counts whether it is reached or not. For a step without one the best
        // rating decides, so losing trophies doesn't bring it back.
        return IsUnclaimed(reward) || (reward.ItemID.empty() && reward.TrophyCount > User::BestSkillRating());
    });
    return unclaimed == rewards.end() ? rewards.at(rewards.size() - 1) : *unclaimed;
}

Ref<Sprite> LeagueManager::GetLeagueRewardSprite(std::string_view rewardName) const {
    if (const Ref<Sprite>* icon = leagueRewardIcons.Find(rewardName))
        return *icon;
    return leagueRewardIcons.empty() ? nullptr : leagueRewardIcons.begin()->second;
}

void LeagueManager::OnSkillRatingChanged(int previousRank, int newRank) {
    // The flag is only touched on a climb, and while it is still set further climbs raise no
    // event.
    if (GetLeagueIndex(newRank) > GetLeagueIndex(previousRank) && !std::exchange(HasNewLeague, true))
        OnLeagueUp.Raise(GetLeagueIndex(newRank));

    const std::string level = GetLastUnlockedLevel(newRank).LevelName;
    const std::string announcedKey = "LevelUnlocked" + level;
    // The setting keeps a level from being announced again when the player drops below its count
    // and returns.
    HasNewLevel = newRank > previousRank && level != GetLastUnlockedLevel(previousRank).LevelName &&
                  Settings::Int(announcedKey) == 0;
    if (HasNewLevel)
        Settings::Set(announcedKey, 1);
}
