#include "backend/client/Authorization.h"
#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"
#include "localserver/LocalServer.h"
#include "localserver/sockets/NetworkAddresses.h"
#include "net/servers/Hosts.h"

#include <csignal>
#include <cstdio>
#include <fmt/core.h>
#include <random>

namespace {

constexpr int failedStatus = 1;
constexpr int wrongOptionsStatus = 2;
constexpr RoomPorts usualRoomPorts{.game = 6000, .matchmaking = 6001, .chat = 6002};
constexpr const char* everyAddress = "0.0.0.0";
constexpr std::string_view usage =
    "Usage: vantor-server [--port N] [--data DIR] [--developer | --host]\n"
    "  --port N    the backend's port; races and chat take the next three. 0 for any free ones.\n"
    "              Unless given: 5000, and 6000 to 6002\n"
    "  --data DIR  where the players are stored\n"
    "  --developer give chests and wins to whoever asks; never with --host\n"
    "  --host      let other machines in; the traffic is plain, so only on a network that you trust\n";

std::optional<LocalServerOptions> ParseOptions(std::span<char*> arguments) {
    LocalServerOptions options{Settings::UserFolder(), Hosts::BackendPort, std::random_device()(), usualRoomPorts};
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const bool hasValue = i + 1 < arguments.size();
        if (name == "--host") {
            options.address = everyAddress;
        } else if (name == "--developer") {
            options.isForDevelopers = true;
        } else if (name == "--data" && hasValue) {
            options.dataFolder = arguments[++i];
        } else if (name == "--port" && hasValue && Hosts::ParsePort(arguments[i + 1])) {
            options.port = *Hosts::ParsePort(arguments[++i]);
            // Always the same, so that running games find the rooms again after a restart.
            const int port = options.port;
            options.roomPorts = port == 0 ? RoomPorts{} : RoomPorts{port + 1, port + 2, port + 3};
        } else {
            return std::nullopt;
        }
    }
    const bool isOpenToAll = options.address == everyAddress;
    return options.isForDevelopers && isOpenToAll ? std::nullopt : std::optional(options);
}

void PrintInvitation(int port) {
    const std::vector<std::string> addresses = NetworkAddresses();
    fmt::print(stderr, "{}\n",
               addresses.empty() ? "This machine is on no network. On it, a friend joins with"
                                 : "A friend on your network joins with");
    const std::string secret = Authorization::ReadSalt();
    // In the host's own folder, both would play with one account.
    if (addresses.empty())
        fmt::print(stderr, "    ./play --server 127.0.0.1:{} --secret {} --data a-folder-of-their-own\n", port, secret);
    for (const std::string& address : addresses)
        fmt::print(stderr, "    ./play --server {}:{} --secret {}\n", address, port, secret);
}

void ServeUntilToldToEnd(const LocalServerOptions& options) {
    // Blocked before the server's thread begins, so that only the wait below gets them.
    sigset_t endings;
    sigemptyset(&endings);
    for (const int ending : {SIGINT, SIGTERM, SIGHUP})
        sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    const LocalServer server(options);
    if (options.address == everyAddress)
        PrintInvitation(server.Port());
    // Whoever starts the server reads this line, and hands it to the game's --server.
    fmt::print("127.0.0.1:{}\n", server.Port());
    std::fflush(stdout);
    int received = 0;
    sigwait(&endings, &received);
}

} // namespace

int main(int count, char** values) {
    const std::optional<LocalServerOptions> options = ParseOptions({values + 1, values + count});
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
