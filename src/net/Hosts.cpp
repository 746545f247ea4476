#include "net/Hosts.h"

std::string Hosts::BackendHost(ServerType type) {
    if (type == ServerType::LOCAL)
        return "localhost";
    return type == ServerType::TEST ? testHost : liveBackendHost;
}
