#include "net/Hosts.h"

#include <charconv>
#include <cstdint>

std::string Hosts::BackendHost(ServerType type) {
    if (type == ServerType::LOCAL)
        return "localhost";
    return type == ServerType::TEST ? testHost : liveBackendHost;
}

std::optional<int> Hosts::ParsePort(std::string_view text) {
    uint16_t port = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    return error == std::errc() && end == text.data() + text.size() ? std::optional<int>(port) : std::nullopt;
}
