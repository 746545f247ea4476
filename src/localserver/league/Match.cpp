#include "localserver/league/Match.h"

#include "engine/documents/Codes.h"
#include "localserver/store/ServerWorld.h"

#include <algorithm>

namespace {

/// The newest of the tracks that these trophies have opened.
std::vector<std::string> OpenTracks(const SharedData& data, int trophies) {
    std::vector<SharedLevel> levels = data.Levels;
    std::ranges::stable_sort(levels, std::greater(), &SharedLevel::MinRank);
    std::vector<std::string> tracks;
    for (const SharedLevel& level : levels)
        if (level.MinRank <= trophies && std::ssize(tracks) <= data.Settings.KeepPreviousLevels)
            tracks.push_back(level.LevelName);
    return tracks;
}

using Players = std::span<const Account* const>;

/// Not the one that somebody here has just raced, while there is another.
std::string DrawTrack(std::vector<std::string> tracks, Players players, Random& random) {
    for (const Account* player : players)
        if (tracks.size() > 1)
            std::erase(tracks, player->hidden.lastTrack);
    return tracks.at(random.Int(0, static_cast<int>(tracks.size())));
}

void ApplyParty(Match& match, const PartyMatchmakingSettings& party, Players players, Random& random) {
    if (!party.Tracks.empty())
        match.track = DrawTrack(party.Tracks, players, random);
    if (party.LapCount > 0)
        match.laps = party.LapCount;
    match.isMirrored = party.ForcedMirrorMode.value_or(random.Int(0, 2) == 1);
    match.itemMode = party.ItemMode.value_or(0);
    match.forcedKart = party.PartyKart;
}

} // namespace

std::optional<QueueRules> QueueRules::Of(const ServerWorld& world, const std::string& queue) {
    const int usualSeats = world.Data().Settings.Matchmaking.PlayerCount;
    if (queue == ranked)
        return QueueRules{queue, usualSeats};
    const DateTime now = world.clock.Now();
    for (const Party& party : world.Data().PartySettings.Parties) {
        const PartyMatchmakingSettings& settings = party.MatchmakingSettings;
        if (party.Id == queue && party.StartDate < now && now < party.EndDate)
            return QueueRules{queue, settings.PlayerCount > 0 ? settings.PlayerCount : usualSeats, &party};
    }
    return std::nullopt;
}

Match Match::Make(ServerWorld& world, const QueueRules& rules, std::span<const Account* const> players) {
    Match match{.id = Codes::NewUuid(), .queue = rules.queue, .seats = rules.seats};
    int64_t sum = 0;
    for (const Account* player : players) {
        match.playerIds.push_back(player->Id);
        sum += player->SkillRating;
    }
    match.averageTrophies = static_cast<int>(sum / std::ssize(players));

    // Nobody meets in the league what the own trophies haven't opened yet.
    const int fewest = std::ranges::min(players, {}, &Account::SkillRating)->SkillRating;
    match.track = DrawTrack(OpenTracks(world.Data(), std::max(fewest, 0)), players, world.random);
    match.isMirrored = fewest >= world.Data().Rank.MirroredLeagueRaces && world.random.Int(0, 2) == 1;
    if (rules.party)
        ApplyParty(match, rules.party->MatchmakingSettings, players, world.random);
    return match;
}
