#pragma once

#include "localserver/sockets/Connection.h"
#include "localserver/web/WebMessages.h"

#include <optional>

class WebService;

/// One HTTP request and its reply. It speaks only as much as the game does: a body has a stated length and is not
/// packed, and ranges are ignored, so that nothing grows beyond the two limits.
class HttpSession : public Session {
public:
    static constexpr size_t largestHead = 16 * 1024;
    static constexpr size_t largestBody = 256 * 1024;

    HttpSession(Connection& connection, WebService& service) : connection(connection), service(service) {}

    void Receive(std::string_view bytes) override;

private:
    void ReadHead(std::string_view head);
    void ReadHeader(std::string_view name, std::string_view value);
    void Finish(const WebReply& reply);

    Connection& connection;
    WebService& service;
    std::string received;
    /// Once the head is in.
    std::optional<WebRequest> request;
    size_t bodyLength = 0;
    bool waitsForConsent = false;
};
