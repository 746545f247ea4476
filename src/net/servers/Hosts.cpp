#include "net/servers/Hosts.h"

#include "engine/base/Strings.h"

#include <cstdint>

std::string Hosts::BackendHost(ServerType type) {
    if (type == ServerType::LOCAL)
        return "localhost";
    return type == ServerType::TEST ? testHost : liveBackendHost;
}

std::optional<int> Hosts::ParsePort(std::string_view text) {
    return ParseNumber<std::uint16_t>(text);
}
