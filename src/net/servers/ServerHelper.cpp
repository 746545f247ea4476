#include "net/servers/ServerHelper.h"

#include "backend/client/Backend.h"
#include "core/JsonExtensions.h"
#include "engine/time/Time.h"
#include "net/servers/Hosts.h"
#include "race/core/LevelManager.h"

#include <algorithm>

void ServerHelper::Describe(Description<ServerHelper>& d) {
    d.Field("UpdateInterval", &ServerHelper::UpdateInterval);
    d.Field("UpdateIntervalOffline", &ServerHelper::UpdateIntervalOffline);
}

void ServerHelper::OnAwake() {
    LevelManager::OnLevelLoaded.Add(this, [this] { isInRace = LevelManager::Instance()->IsLevel(); });
}

void ServerHelper::OnFrame() {
    timer += Time::Delta();
    if (timer >= (firstServerFound ? UpdateInterval : UpdateIntervalOffline) && !isInRace) {
        timer = 0;
        Request();
    }
    if (const ProbedServer* best = firstServerFound ? nullptr : BestServer()) {
        firstServerFound = true;
        Log::Info(fmt::format("Best server: {} = {:.0f}", best->Host, best->LowestLatency() * 1000));
    }
}

void ServerHelper::Request() {
    if (!Backend::Instance()->HasServer() || std::exchange(isRequesting, true))
        return;
    Backend::Instance()->GetServers([self = Ref(this)](HttpRequest& request) {
        if (self)
            self->OnReply(request);
    });
}

const ProbedServer* ServerHelper::BestServer() const {
    const ProbedServer* best = nullptr;
    for (const ProbedServer& server : servers)
        if (server.IsDone() && (!best || server.LowestLatency() < best->LowestLatency()))
            best = &server;
    return best;
}

void ServerHelper::OnReply(const HttpRequest& request) {
    isRequesting = request.IsResendPending;
    if (request.IsError())
        return;
    auto listed = JsonExtensions::ParseJson<std::vector<GameServer>>(request.Response());
    if (!listed)
        return;
    const int added = TakeOver(std::move(*listed));

    const auto matchmaker = std::ranges::find_if(servers, &GameServer::IsMatchmakingServer);
    if (matchmaker == servers.end()) {
        // Not the reply itself: its lists of rooms hold their passwords.
        Log::Error(fmt::format("No matchmaking server found in server list! Servers: {}", servers.size()));
        return;
    }
    Hosts::SetMatchmakingHost(matchmaker->Host);
    Hosts::MatchmakingPort = matchmaker->MatchmakingPort;
    if (matchmaker->ChatPort != 0)
        Hosts::ChatPort = matchmaker->ChatPort;
    Log::Info(fmt::format("Found {} new game servers", added));
    Log::Info(fmt::format("Selected matchmaking server: {}:{}", matchmaker->Host, matchmaker->MatchmakingPort));
}

int ServerHelper::TakeOver(std::vector<GameServer> listed) {
    // One that has started anew may listen on other ports, and nobody must go on looking for it on the old ones.
    std::erase_if(servers, [&](const ProbedServer& known) {
        return known.HasFailed() || std::ranges::count(listed, static_cast<const GameServer&>(known)) == 0;
    });
    int added = 0;
    for (GameServer& server : listed) {
        if (std::ranges::any_of(servers, [&](const GameServer& known) { return known == server; }))
            continue;
        Log::Info(fmt::format("Add {} to game server list", server.Host));
        servers.emplace_back(std::move(server)).StartPing();
        ++added;
    }
    return added;
}
