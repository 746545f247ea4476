#include "localserver/LocalServer.h"

#include "localserver/ServerRules.h"
#include "localserver/sockets/SocketLoop.h"
#include "localserver/store/DiskWriter.h"

namespace {

constexpr PeerLimits backendLimits{.longestSilence = std::chrono::seconds(10), .mostUnreadBytes = 8 << 20};
// A client pings every two seconds, but not while a slow machine loads a track; nor does it read then.
constexpr PeerLimits roomLimits{.longestSilence = std::chrono::seconds(60), .mostUnreadBytes = 1 << 20};

} // namespace

struct LocalServer::Services {
    explicit Services(const LocalServerOptions& options)
        : rules(options.dataFolder, options.seed, options.isForDevelopers), diskWriter(rules.world.database) {
        const auto listen = [&](ServicePort service, int wanted) {
            return loop.Listen(options.address, wanted, service == ServicePort::Backend ? backendLimits : roomLimits,
                               [this, service](Connection& connection) { return rules.Accept(service, connection); });
        };
        port = listen(ServicePort::Backend, options.port);
        rules.gameRooms.ports = {listen(ServicePort::Game, options.roomPorts.game),
                                 listen(ServicePort::Matchmaking, options.roomPorts.matchmaking),
                                 listen(ServicePort::Chat, options.roomPorts.chat)};
        // The first update already counts seasons from today.
        if (options.heldDate) {
            rules.world.clock.HoldCalendar(*options.heldDate);
            rules.world.clock.Hold();
        }
        loop.Start([this] { rules.Update(); });
    }

    /// A race that the server breaks off costs nobody trophies.
    ~Services() {
        loop.Run([this] { rules.gameRooms.Clear(); });
    }

    ServerRules rules;
    DiskWriter diskWriter;
    int port = 0;
    /// Last, so that it has stopped before anything that it calls is gone.
    SocketLoop loop;
};

LocalServer::LocalServer(const LocalServerOptions& options) : services(std::make_unique<Services>(options)) {}

LocalServer::~LocalServer() = default;

int LocalServer::Port() const {
    return services->port;
}

RoomPorts LocalServer::Ports() const {
    return services->rules.gameRooms.ports;
}

ServerClock& LocalServer::Clock() {
    return services->rules.world.clock;
}

void LocalServer::Advance(double seconds) {
    Clock().Advance(seconds);
    services->loop.Run([this] { services->rules.Update(); });
}

void LocalServer::Run(const std::function<void(ServerWorld&)>& work) {
    services->loop.Run([&] { work(services->rules.world); });
}

LocalServer::Load LocalServer::CurrentLoad() {
    Load load;
    const ServerRules& rules = services->rules;
    services->loop.Run([&] {
        load = {services->loop.ConnectionCount(), rules.gameRooms.Count() + rules.chatRooms.Count(),
                rules.matchmaker.SearchCount()};
    });
    return load;
}
