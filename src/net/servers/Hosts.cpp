#include "net/servers/Hosts.h"

#include "engine/base/Strings.h"

#include <cstdint>

namespace {

std::string HostOf(ServerType type, const std::string& liveHost) {
    if (type == ServerType::LOCAL)
        return "localhost";
    return type == ServerType::TEST ? Hosts::testHost : liveHost;
}

} // namespace

std::string Hosts::BackendHost(ServerType type) {
    return HostOf(type, liveBackendHost);
}

std::string Hosts::ChatHost(ServerType type) {
    return HostOf(type, liveChatHost);
}

std::string Hosts::MatchmakingHost(ServerType type) {
    return HostOf(type, listedMatchmakingHost.value_or(liveChatHost));
}

std::optional<int> Hosts::ParsePort(std::string_view text) {
    return ParseNumber<std::uint16_t>(text);
}
