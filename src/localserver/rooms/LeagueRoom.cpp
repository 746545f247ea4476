#include "localserver/rooms/LeagueRoom.h"

#include "engine/base/Log.h"
#include "localserver/league/RaceRewards.h"
#include "localserver/progress/PartyRun.h"
#include "localserver/store/Transaction.h"
#include "net/room/RoomKeys.h"

#include <algorithm>

namespace {

/// As fast as the best ghost of the track's time trial.
double ShortestRace(const ServerWorld& world, const Match& match) {
    constexpr int lapsOfTimeTrial = 2;
    double fastest = 0;
    for (const OnetimeClaim& claim : world.balance.Claims)
        if (claim.Track == match.track && (fastest == 0 || claim.Seconds < fastest))
            fastest = claim.Seconds;
    return fastest / lapsOfTimeTrial * match.laps;
}

} // namespace

LeagueRoom::LeagueRoom(ServerWorld& world, Match made)
    : RaceRoom(world, made.RoomName()), match(std::move(made)), awaited(match.playerIds) {
    data = Json::Object({{"queue", match.queue},
                         {RoomKeys::gameId, match.id},
                         {RoomKeys::maxPlayers, match.seats},
                         {RoomKeys::lapCount, match.laps},
                         {RoomKeys::mirroredMode, match.isMirrored ? 1 : 0}});
    if (!match.forcedKart.empty())
        data.Set(RoomKeys::forcedKart, match.forcedKart);
    shortestRace = ShortestRace(world, match);
}

bool LeagueRoom::IsOver() const {
    return PersonCount() == 0 && (phase != Phase::Gathering || awaited.empty());
}

std::optional<std::string_view> LeagueRoom::Admit(const JoinRequest& request) {
    if (std::erase(awaited, request.account.Id) == 0)
        return "RACE_ACTIVE";
    // The tables of the item modes are content that only the clients load.
    if (match.itemMode != 0 && !data.Has("Weapons"))
        Publish({{"Weapons", request.roomData["Weapons"]}});
    return std::nullopt;
}

void LeagueRoom::UpdateGathering() {
    if (SecondsInPhase() >= secondsToArrive)
        awaited.clear();
    if (!awaited.empty() || PersonCount() == 0)
        return;
    while (std::ssize(members) < match.seats)
        AddBot(NewBotUser(match.averageTrophies));
    fullSince = fullSince.value_or(SecondsInPhase());
    if (SecondsInPhase() < *fullSince + secondsOfLineUp)
        return;
    PublishSpawnOrder();
    BeginRace();
}

/// Who leaves before the finish is last, and at once: the next race may be over before this one.
void LeagueRoom::OnLeft(const RoomMember& member) {
    const auto racer = std::ranges::find(racers, member.id, &Racer::id);
    if (racer == racers.end() || racer->totalTime > 0)
        return;
    racer->place = static_cast<int>(racers.size()) - 1;
    Settle(*racer);
}

void LeagueRoom::OnPlacesKnown() {
    for (Racer& racer : racers)
        Settle(racer);
}

void LeagueRoom::Settle(Racer& racer) {
    if (racer.playerId == 0 || racer.reward)
        return;
    RaceOutcome outcome{racer.place, static_cast<int>(racers.size()), racer.totalTime > 0};
    for (const Racer& other : racers)
        if (other.playerId != 0 && other.id != racer.id)
            outcome.rivalTrophies.push_back(other.trophies);
    try {
        RaceReward won;
        world.Transact([&](Transaction& transaction) {
            Account& player = transaction.Player(racer.playerId);
            player.hidden.lastTrack = match.track;
            if (match.IsRanked())
                won = RewardLeagueRace(transaction, player, outcome);
            else
                PartyRun::SettleRace(transaction, player, match.queue, outcome);
        });
        racer.reward = won;
    } catch (const std::exception& error) {
        // The others still get their results, and this player is shown no trophies that weren't stored.
        Log::Error(std::string("A race's reward could not be stored: ") + error.what());
    }
}
