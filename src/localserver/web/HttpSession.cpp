#include "localserver/web/HttpSession.h"

#include "backend/client/ServerAccounts.h"
#include "engine/base/Strings.h"
#include "localserver/web/WebService.h"

#include <fmt/core.h>

namespace {

constexpr std::string_view endOfHead = "\r\n\r\n";

} // namespace

void HttpSession::Receive(std::string_view bytes) {
    received += bytes;
    if (!request) {
        const size_t headLength = received.find(endOfHead);
        try {
            Require(std::min(headLength, received.size()) <= largestHead, "The headers are too long");
            if (headLength == std::string::npos)
                return;
            ReadHead(std::string_view(received).substr(0, headLength));
        } catch (const Refusal& refusal) {
            return Finish({std::to_underlying(refusal.status), refusal.what()});
        }
        received.erase(0, headLength + endOfHead.size());
        if (waitsForConsent)
            connection.Send("HTTP/1.1 100 Continue\r\n\r\n");
    }
    if (received.size() >= bodyLength) {
        request->body = received.substr(0, bodyLength);
        Finish(service.Answer(*request));
    }
}

void HttpSession::ReadHead(std::string_view head) {
    const std::vector<std::string_view> lines = Split(head, '\n');
    const std::vector<std::string_view> words = Split(lines.front(), ' ');
    Require(words.size() == 3 && words[2].starts_with("HTTP/1."), "This is no HTTP request");
    request = {.method = std::string(words[0]),
               .path = std::string(words[1]),
               .ownAddress = connection.OwnAddress(),
               .peerAddress = connection.PeerAddress()};
    for (const std::string_view line : std::span(lines).subspan(1)) {
        const size_t colon = line.find(':');
        Require(colon != std::string_view::npos, "A header has no value");
        ReadHeader(line.substr(0, colon), Trim(line.substr(colon + 1)));
    }
}

void HttpSession::ReadHeader(std::string_view name, std::string_view value) {
    Require(!EqualsIgnoringCase(name, "transfer-encoding"), "A body must state its length");
    Require(!EqualsIgnoringCase(name, "content-encoding") || value == "identity", "A body must not be packed");
    if (EqualsIgnoringCase(name, "authorization")) {
        request->authorization = value;
    } else if (EqualsIgnoringCase(name, "expect")) {
        waitsForConsent = true;
    } else if (EqualsIgnoringCase(name, "content-length")) {
        bodyLength = ParseNumber<size_t>(value).value_or(SIZE_MAX);
        Require(bodyLength <= largestBody, "The body is too long");
    }
}

void HttpSession::Finish(const WebReply& reply) {
    const bool isOk = reply.status == WebReply::ok;
    connection.Send(fmt::format("HTTP/1.1 {} {}\r\n"
                                "Content-Type: {}\r\n"
                                "Content-Length: {}\r\n"
                                "{}: {}\r\n"
                                "Connection: close\r\n\r\n{}",
                                reply.status, isOk ? "OK" : "Refused", isOk ? "application/json" : "text/plain",
                                reply.body.size(), ServerAccounts::idHeader, service.ServerId(), reply.body));
    connection.Close();
}
