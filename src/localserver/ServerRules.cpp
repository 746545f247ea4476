#include "localserver/ServerRules.h"

#include "localserver/routes/Routes.h"
#include "localserver/web/HttpSession.h"

ServerRules::ServerRules(const std::filesystem::path& dataFolder, uint64_t seed, bool isForDevelopers)
    : world(dataFolder, seed), web(world, AllRoutes(gameRooms, isForDevelopers)) {
    world.isForDevelopers = isForDevelopers;
}

std::unique_ptr<Session> ServerRules::Accept(ServicePort port, Connection& connection) {
    switch (port) {
    case ServicePort::Backend:
        return std::make_unique<HttpSession>(connection, web);
    case ServicePort::Game:
        return std::make_unique<RoomSession>(connection, gameRooms);
    case ServicePort::Matchmaking:
        return std::make_unique<MatchmakingSession>(connection, matchmaker);
    case ServicePort::Chat:
        return std::make_unique<RoomSession>(connection, chatRooms);
    }
    std::unreachable();
}

void ServerRules::Update() {
    world.BeginDay(world.clock.Now());
    matchmaker.Update();
    gameRooms.Update();
    chatRooms.Update();
}
