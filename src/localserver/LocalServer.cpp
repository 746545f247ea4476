#include "localserver/LocalServer.h"

#include "localserver/routes/Routes.h"
#include "localserver/sockets/SocketLoop.h"
#include "localserver/web/HttpSession.h"
#include "localserver/web/WebService.h"

namespace {

constexpr PeerLimits webLimits{
    .longestSilence = std::chrono::seconds(10), .mostBytesASecond = 1 << 20, .mostUnreadBytes = 8 << 20};

} // namespace

struct LocalServer::Services {
    explicit Services(const LocalServerOptions& options)
        : world(options.dataFolder, options.seed), web(world, AllRoutes()) {
        port = loop.Listen(address, options.port, webLimits,
                           [this](Connection& connection) { return std::make_unique<HttpSession>(connection, web); });
        loop.Start([] {});
    }

    ServerWorld world;
    WebService web;
    int port = 0;
    /// Last, so that it has stopped before anything that it calls is gone.
    SocketLoop loop;
};

LocalServer::LocalServer(const LocalServerOptions& options) : services(std::make_unique<Services>(options)) {}

LocalServer::~LocalServer() = default;

int LocalServer::Port() const {
    return services->port;
}

ServerClock& LocalServer::Clock() {
    return services->world.clock;
}

void LocalServer::Run(const std::function<void(ServerWorld&)>& work) {
    services->loop.Run([&] { work(services->world); });
}
