#include "engine/transport/Net.h"

#include "engine/base/Descriptor.h"
#include "engine/program/Program.h"

#include <arpa/inet.h>
#include <chrono>
#include <future>
#include <memory>
#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <vector>

namespace {

constexpr int echoTimeoutMilliseconds = 2000;
constexpr int echoPort = 7;

std::vector<std::future<void>> echoes;

bool Await(const Descriptor& socket, short event) {
    pollfd watched{socket.Number(), event, 0};
    return poll(&watched, 1, echoTimeoutMilliseconds) == 1;
}

int Connect(const Descriptor& socket, const sockaddr_in& target) {
    return connect(socket.Number(), reinterpret_cast<const sockaddr*>(&target), sizeof target) == 0 ? 0 : errno;
}

// On a datagram socket the system fills in identifier and checksum, and lets only our own reply through.
bool AnswersEcho(const Descriptor& socket, const sockaddr_in& target) {
    icmphdr message{};
    message.type = ICMP_ECHO;
    return Connect(socket, target) == 0 && send(socket.Number(), &message, sizeof message, 0) > 0 &&
           Await(socket, POLLIN) && recv(socket.Number(), &message, sizeof message, MSG_DONTWAIT) > 0;
}

bool AnswersHandshake(const sockaddr_in& target) {
    const Descriptor stream(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    int error = Connect(stream, target);
    socklen_t size = sizeof error;
    if (error == EINPROGRESS && Await(stream, POLLOUT))
        getsockopt(stream.Number(), SOL_SOCKET, SO_ERROR, &error, &size);
    return error == 0 || error == ECONNREFUSED;
}

float MeasureEcho(const Address& address) {
    const std::optional<sockaddr_in> target = Net::SocketAddress(address, echoPort);
    if (!target)
        return -1;
    const auto start = std::chrono::steady_clock::now();
    const Descriptor icmp(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP));
    if (!(icmp ? AnswersEcho(icmp, *target) : AnswersHandshake(*target)))
        return -1;
    return std::chrono::duration<float, std::milli>(std::chrono::steady_clock::now() - start).count();
}

} // namespace

bool Net::IsNumeric(const std::string& host) {
    in6_addr parsed;
    return inet_pton(AF_INET, host.c_str(), &parsed) == 1 || inet_pton(AF_INET6, host.c_str(), &parsed) == 1;
}

Net::Found Net::LookUp(const std::string& host) {
    if (IsNumeric(host))
        return {Found::Outcome::Address, host, {}};
    addrinfo* first = nullptr;
    if (const int error = getaddrinfo(host.c_str(), nullptr, nullptr, &first))
        return {Found::Outcome::Error, {}, host + ": " + gai_strerror(error)};
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> entries(first, freeaddrinfo);

    for (const addrinfo* entry = first; entry; entry = entry->ai_next) {
        char text[INET_ADDRSTRLEN];
        if (entry->ai_family == AF_INET &&
            getnameinfo(entry->ai_addr, entry->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
            return {Found::Outcome::Address, text, {}};
    }
    return {Found::Outcome::NoAddress, {}, {}};
}

void Net::Echo(Address address, std::function<void(float milliseconds)> done) {
    std::erase_if(echoes, [](const std::future<void>& echo) {
        return echo.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    });
    echoes.push_back(std::async(std::launch::async, [address = std::move(address), done = std::move(done)]() mutable {
        Program::Post([done = std::move(done), time = MeasureEcho(address)] { done(time); });
    }));
    echoes.back().wait_for(patience);
}

void Net::Stop() {
    echoes.clear();
}

std::optional<sockaddr_in> Net::SocketAddress(const Address& address, int port) {
    sockaddr_in parsed{};
    parsed.sin_family = AF_INET;
    parsed.sin_port = htons(uint16_t(port));
    if (port < 0 || port > UINT16_MAX || inet_pton(AF_INET, address.c_str(), &parsed.sin_addr) != 1)
        return std::nullopt;
    return parsed;
}
