#include "net/servers/GameServer.h"

#include "engine/describe/Description.h"

void GameServer::Describe(Description<GameServer>& d) {
    d.Field("Id", &GameServer::Id);
    d.Field("Host", &GameServer::Host);
    d.Field("GamePort", &GameServer::GamePort);
    d.Field("MatchmakingPort", &GameServer::MatchmakingPort);
    d.Field("ChatPort", &GameServer::ChatPort);
    d.Field("Region", &GameServer::Region);
    d.Field("IsEnabled", &GameServer::IsEnabled);
    d.Field("IsMatchmakingServer", &GameServer::IsMatchmakingServer);
    d.Field("Stats", &GameServer::Stats);
}
