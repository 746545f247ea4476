#pragma once

#include "localserver/rooms/GameRooms.h"
#include "localserver/rooms/Matchmaker.h"
#include "localserver/web/WebService.h"

enum class ServicePort { Backend, Game, Matchmaking, Chat };

/// The whole server but its sockets. Tests and the fuzzer drive it directly, with connections of their own.
class ServerRules {
public:
    ServerRules(const std::filesystem::path& dataFolder, uint64_t seed, bool isForDevelopers = false);

    /// The session must end before the connection does, and before this.
    std::unique_ptr<Session> Accept(ServicePort port, Connection& connection);
    /// Does what has become due by the world's clock.
    void Update();

    ServerWorld world;
    GameRooms gameRooms{world};
    ChatRooms chatRooms{world, gameRooms};
    Matchmaker matchmaker{gameRooms};
    WebService web;
};
