#pragma once

#include <string>

struct WebRequest {
    std::string method;
    /// With its query, exactly as it was sent and signed.
    std::string path;
    std::string authorization;
    std::string body;
    /// This machine's address, as the caller reached it.
    std::string ownAddress;
    std::string peerAddress;
};

struct WebReply {
    static constexpr int ok = 200;

    int status = ok;
    std::string body;
};
