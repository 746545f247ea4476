/*
 * Plays servers on the local machine with plain sockets. The scripted server's thread takes one
 * connection at a time, reads until the request is whole, records it, sends what the script
 * returns and closes the connection. The test reads the records from its own thread, so a mutex
 * guards them. The remaining functions hold ports for a server that restarts, and run frames in
 * real time while other threads work.
 */
#include "support/Loopback.h"

#include "engine/base/Strings.h"
#include "engine/program/Program.h"
#include "engine/transport/Headers.h"
#include "engine/transport/Net.h"

#include <fmt/core.h>
#include <netinet/in.h>
#include <poll.h>

namespace {

bool IsWholeRequest(std::string_view request) {
    const size_t headEnd = request.find("\r\n\r\n");
    if (headEnd == request.npos)
        return false;
    Headers headers;
    for (const std::string_view line : Split(request.substr(0, headEnd), '\n'))
        headers.AddLine(line);
    // The body starts 4 bytes after the end of the head. The zero in front turns an empty length
    // into 0 and changes no other: "012" is still read as decimal 12.
    return request.size() >= headEnd + 4 + std::stoul("0" + headers.Get("Content-Length"));
}

std::string ReceiveRequest(const Descriptor& connection) {
    std::string request;
    while (!IsWholeRequest(request)) {
        const std::string piece = LoopbackListener::Receive(connection);
        // The other side has closed or the read has failed; what came so far is returned, even if
        // it isn't whole.
        if (piece.empty())
            break;
        request += piece;
    }
    return request;
}

} // namespace

LoopbackListener::LoopbackListener() : socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address = *Net::SocketAddress("127.0.0.1", 0);
    socklen_t size = sizeof address;
    if (bind(socket.Number(), reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket.Number(), 16) != 0)
        throw std::runtime_error("No port to listen on");
    // Binding to port 0 lets the system choose a free one, so the number has to be asked for
    // afterwards. It comes in network byte order.
    getsockname(socket.Number(), reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
}

Descriptor LoopbackListener::Accept(int milliseconds) const {
    pollfd watched{socket.Number(), POLLIN, 0};
    // A time-out gives 0 and an error -1; both end in an empty descriptor.
    return poll(&watched, 1, milliseconds) == 1 ? Descriptor(accept(socket.Number(), nullptr, nullptr)) : Descriptor();
}

std::string LoopbackListener::Receive(const Descriptor& connection) {
    char buffer[16384];
    const ssize_t count = recv(connection.Number(), buffer, sizeof buffer, 0);
    // A failed read gives -1, which is treated like the end of the connection.
    return {buffer, size_t(std::max<ssize_t>(count, 0))};
}

void LoopbackListener::Send(const Descriptor& connection, std::string_view data) {
    // Without the flag, writing to a peer that has gone would raise SIGPIPE and by default end the
    // process.
    send(connection.Number(), data.data(), data.size(), MSG_NOSIGNAL);
}

std::vector<Descriptor> HoldPorts(const std::vector<int>& ports) {
    std::vector<Descriptor> held;
    for (const int port : ports) {
        const sockaddr_in address = *Net::SocketAddress("127.0.0.1", port);
        const Descriptor& socket = held.emplace_back(::socket(AF_INET, SOCK_STREAM, 0));
        // Only a port that both sides want to share can be listened on while it is held.
        const int isShared = 1;
        setsockopt(socket.Number(), SOL_SOCKET, SO_REUSEADDR, &isShared, sizeof isShared);
        bind(socket.Number(), reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }
    return held;
}

// The worker is the last member, so the listener, the mutex and the list exist before its thread
// starts, and it is stopped and joined before they are destroyed.
ScriptedHttpServer::ScriptedHttpServer(std::function<std::string(const std::string& request)> script)
    : worker([this, script = std::move(script)](std::stop_token stop) {
          while (!stop.stop_requested()) {
              // Short waits let the thread notice a stop request soon when nobody connects.
              const Descriptor connection = listener.Accept(10);
              if (!connection)
                  continue;
              const std::string request = ReceiveRequest(connection);
              std::unique_lock lock(mutex);
              // Recorded before the answer goes out, so a client that has its reply finds its
              // request in the list.
              requests.push_back(request);
              // The script runs unlocked, so it may take its time or call Requests itself.
              lock.unlock();
              LoopbackListener::Send(connection, script(request));
          }
      }) {}

std::string ScriptedHttpServer::Reply(int status, std::string_view body, std::string_view headerLines) {
    // Each of the header lines must bring its own line end, as none is added between them and the
    // length.
    return fmt::format("HTTP/1.1 {} Scripted\r\n{}Content-Length: {}\r\nConnection: close\r\n\r\n{}", status,
                       headerLines, body.size(), body);
}

std::string ScriptedHttpServer::Url(std::string_view path) const {
    return fmt::format("http://127.0.0.1:{}{}", Port(), path);
}

std::vector<std::string> ScriptedHttpServer::Requests() const {
    const std::lock_guard lock(mutex);
    // A copy made under the lock, since the worker may add to the list while the caller reads.
    return requests;
}

bool RunUntilReally(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Program::RunFrame();
    }
    return true;
}
