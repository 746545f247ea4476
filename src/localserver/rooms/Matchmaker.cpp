#include "localserver/rooms/Matchmaker.h"

#include "localserver/league/Match.h"
#include "localserver/progress/PartyRun.h"
#include "localserver/rooms/GameRooms.h"
#include "localserver/rooms/SharedDocument.h"
#include "localserver/store/ServerWorld.h"

#include <algorithm>
#include <set>

namespace {

Json MatchNotice(const Match& match, Json server, Json players) {
    server.Remove("Stats");
    Json game = Json::Object({{"Room", match.RoomName()},
                              {"Scene", match.track},
                              {"MatchFound", true},
                              {"Server", std::move(server)},
                              {"GameID", match.id},
                              {"Mirrored", match.isMirrored},
                              {"ItemMode", match.itemMode}});
    return Json::Object({{"Matchmaking", Json::Object({{"Game", std::move(game)}, {"Clients", std::move(players)}})}});
}

} // namespace

void Matchmaker::Add(Connection& connection, const JoinRequest& request) {
    // A player who searches anew has given up the earlier search.
    std::erase_if(searches, [&](const Search& each) { return each.account.Id == request.account.Id; });
    const std::string queue = SharedDocument::TextIn(request.clientData, "Queue");
    const std::optional<QueueRules> rules = QueueRules::Of(rooms.world, queue);
    if (rules && rules->party && !PartyRun::HasLives(request.account, *rules->party))
        return connection.Close();
    searches.push_back({&connection, queue, request.account, rooms.world.clock.Seconds()});
    Update();
}

void Matchmaker::Remove(const Connection& connection) {
    std::erase_if(searches, [&](const Search& each) { return each.connection == &connection; });
}

void Matchmaker::Update() {
    std::set<std::string> queues;
    for (const Search& search : searches)
        queues.insert(search.queue);
    for (const std::string& queue : queues)
        MatchIfDue(queue);
}

void Matchmaker::MatchIfDue(const std::string& queue) {
    ServerWorld& world = rooms.world;
    const std::optional<QueueRules> rules = QueueRules::Of(world, queue);
    const auto isInQueue = [&](const Search& each) { return each.queue == queue; };
    std::vector<const Search*> group;
    for (const Search& search : searches)
        if (isInQueue(search))
            group.push_back(&search);

    if (!rules) {
        for (const Search* search : group)
            search->connection->Close();
    } else if (IsDue(group, rules->seats)) {
        Announce(*rules, group);
    } else {
        return;
    }
    std::erase_if(searches, isInQueue);
}

bool Matchmaker::IsDue(const Group& group, int seats) const {
    const double now = rooms.world.clock.Seconds();
    return std::ssize(group) >= seats || now >= group.back()->since + secondsOfQuiet ||
           now >= group.front()->since + rooms.world.Data().Settings.Matchmaking.WaitForPlayersTime;
}

void Matchmaker::Announce(const QueueRules& rules, const Group& group) {
    std::vector<const Account*> players;
    Json shown = Json::List();
    for (const Search* search : group) {
        players.push_back(&search->account);
        shown.Append(search->account.GetPublicObject());
    }
    const Match match = Match::Make(rooms.world, rules, players);
    rooms.OpenFor(match);
    for (const Search* search : group) {
        const Json server = rooms.ServerEntry(search->connection->OwnAddress());
        SendMessage(*search->connection, Message::Command(MatchNotice(match, server, shown)));
    }
}

MatchmakingSession::MatchmakingSession(Connection& connection, Matchmaker& matchmaker)
    : MessageSession(connection, matchmaker.rooms.world), matchmaker(matchmaker) {}

void MatchmakingSession::OnCommand(const Json& command) {
    if (!command.Has("Room") || std::exchange(hasSearched, true))
        return;
    if (const std::optional<JoinRequest> request = JoinRequest::From(command, world))
        matchmaker.Add(connection, *request);
    else
        TurnAway(connection);
}
