#include "localserver/LocalServer.h"

#include <fmt/core.h>
#include <httplib.h>

namespace {

constexpr size_t largestBody = 256 * 1024;
constexpr size_t threadCount = 4;

void Configure(httplib::Server& http) {
    http.new_task_queue = [] { return new httplib::ThreadPool(threadCount); };
    http.set_payload_max_length(largestBody);
    http.set_tcp_nodelay(true);
    // An idle connection would hold one of the threads, and keep the server from ending.
    http.set_keep_alive_max_count(1);
    // The library's own choice would let a second server take the same port unnoticed.
    http.set_socket_options([](socket_t socket) {
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    });
}

int Bind(httplib::Server& http, int port) {
    if (port == 0)
        port = http.bind_to_any_port(LocalServer::address);
    else if (!http.bind_to_port(LocalServer::address, port))
        port = -1;
    return port;
}

} // namespace

LocalServer::LocalServer(const std::filesystem::path& dataFolder, int wantedPort)
    : service(dataFolder, clock), http(std::make_unique<httplib::Server>()) {
    const auto answer = [this](const httplib::Request& request, httplib::Response& response) {
        const WebService::Reply reply =
            service.Answer({request.method, request.target, request.get_header_value("authorization"), request.body});
        response.status = reply.status;
        response.set_content(reply.body, reply.status == 200 ? "application/json" : "text/plain");
    };
    Configure(*http);
    http->Get(".*", answer).Post(".*", answer);

    port = Bind(*http, wantedPort);
    if (port < 0)
        throw std::runtime_error(fmt::format("{}:{} can't be listened on", address, wantedPort));
    listener = std::thread([this] { http->listen_after_bind(); });
    // Until then the library would not hear a request to stop.
    while (!http->is_running())
        std::this_thread::yield();
}

LocalServer::~LocalServer() {
    http->stop();
    listener.join();
}
