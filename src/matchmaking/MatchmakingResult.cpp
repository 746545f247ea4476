#include "matchmaking/MatchmakingResult.h"

#include "engine/describe/Description.h"

void MatchmakingGame::Describe(Description<MatchmakingGame>& d) {
    d.Field("Room", &MatchmakingGame::Room);
    d.Field("Scene", &MatchmakingGame::Scene);
    d.Field("MatchFound", &MatchmakingGame::MatchFound);
    d.Field("Server", &MatchmakingGame::Server);
    d.Field("GameID", &MatchmakingGame::GameID);
    d.Field("Mirrored", &MatchmakingGame::Mirrored);
    d.Field("ItemMode", &MatchmakingGame::ItemMode);
}

void MatchmakingResult::Describe(Description<MatchmakingResult>& d) {
    d.Field("Game", &MatchmakingResult::Game);
    d.Field("Clients", &MatchmakingResult::Clients);
}
