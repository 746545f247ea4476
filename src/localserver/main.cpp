#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"
#include "localserver/LocalServer.h"
#include "net/servers/Hosts.h"

#include <csignal>
#include <cstdio>
#include <fmt/core.h>
#include <random>

namespace {

constexpr int failedStatus = 1;
constexpr int wrongOptionsStatus = 2;
constexpr std::string_view usage = "Usage: vantor-server [--port N] [--data DIR]\n"
                                   "  --port N    the port on this machine: 5000 unless given, 0 for any free one\n"
                                   "  --data DIR  where the players are stored\n";

struct ServerOptions {
    int port = Hosts::BackendPort;
    std::filesystem::path dataFolder = Settings::UserFolder();

    static std::optional<ServerOptions> Parse(std::span<char*> arguments) {
        ServerOptions options;
        for (; arguments.size() >= 2; arguments = arguments.subspan(2)) {
            const std::string_view name = arguments[0];
            const std::optional<int> port = Hosts::ParsePort(arguments[1]);
            if (name == "--port" && port)
                options.port = *port;
            else if (name == "--data")
                options.dataFolder = arguments[1];
            else
                return std::nullopt;
        }
        return arguments.empty() ? std::optional(options) : std::nullopt;
    }
};

void ServeUntilToldToEnd(const ServerOptions& options) {
    // Blocked before the server's threads begin, so that only the wait below gets them.
    sigset_t endings;
    sigemptyset(&endings);
    for (const int ending : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    const LocalServer server({options.dataFolder, options.port, std::random_device()()});
    // Whoever starts the server reads this line, and hands it to the game's --server.
    fmt::print("{}:{}\n", LocalServer::address, server.Port());
    std::fflush(stdout);
    int received = 0;
    sigwait(&endings, &received);
}

} // namespace

int main(int count, char** values) {
    const std::optional<ServerOptions> options = ServerOptions::Parse({values + 1, values + count});
    if (!options) {
        fmt::print(stderr, "{}", usage);
        return wrongOptionsStatus;
    }
    try {
        Content::SetFolders({Content::FolderBesideProgram()});
        ServeUntilToldToEnd(*options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "vantor-server: {}\n", error.what());
        return failedStatus;
    }
}
