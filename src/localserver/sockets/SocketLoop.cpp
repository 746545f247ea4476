#include "localserver/sockets/SocketLoop.h"

#include "engine/base/Log.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <deque>
#include <fmt/core.h>
#include <future>
#include <list>
#include <map>
#include <thread>

namespace {

using asio::ip::tcp;
using SteadyClock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds tickInterval{20};
constexpr std::chrono::seconds longestFarewell{2};
/// One peer's turn is this long at most, then the others have theirs.
constexpr size_t bytesPerRead = 4096;
/// Left alone, the system would hold megabytes for each peer that doesn't read.
constexpr int kernelBufferSize = 128 * 1024;

/// What has arrived is dealt with one piece at a time, and first for the address that has taken the least of the
/// server's time: who asks for much on hundreds of connections holds up nobody else.
class Turns {
public:
    explicit Turns(asio::io_context& context) : context(context) {}

    void Await(const std::string& address, std::function<void()> work) {
        if (waiting.empty())
            TakeNextSoon();
        waiting.try_emplace(address, Queue{.taken = leastTaken}).first->second.work.push_back(std::move(work));
    }

private:
    struct Queue {
        std::deque<std::function<void()>> work;
        SteadyClock::duration taken;
    };

    void TakeNextSoon() {
        asio::post(context, [this] { TakeNext(); });
    }

    void TakeNext() {
        const auto next = std::ranges::min_element(waiting, {}, [](const auto& each) { return each.second.taken; });
        Queue& queue = next->second;
        leastTaken = queue.taken;
        const SteadyClock::time_point began = SteadyClock::now();
        queue.work.front()();
        queue.work.pop_front();
        queue.taken += SteadyClock::now() - began;
        if (queue.work.empty())
            waiting.erase(next);
        if (!waiting.empty())
            TakeNextSoon();
    }

    asio::io_context& context;
    /// By address. One that comes anew begins with what the last one served had taken.
    std::map<std::string, Queue> waiting;
    SteadyClock::duration leastTaken{};
};

class TcpConnection : public Connection, public std::enable_shared_from_this<TcpConnection> {
public:
    TcpConnection(tcp::socket accepted, PeerLimits limits, Turns& turns)
        : socket(std::move(accepted)), limits(limits), turns(turns) {
        asio::error_code ignored;
        peerAddress = socket.remote_endpoint(ignored).address().to_string();
    }

    void Begin(const SocketLoop::SessionMaker& makeSession) {
        asio::error_code ignored;
        socket.set_option(tcp::no_delay(true), ignored);
        socket.set_option(tcp::socket::send_buffer_size(kernelBufferSize), ignored);
        socket.non_blocking(true, ignored);
        session = makeSession(*this);
        ReadMore();
    }

    void Send(std::string_view bytes) override {
        if (isClosing || HasEnded())
            return;
        // All that one turn of the loop has for this peer goes out in one write.
        if (unsent.empty())
            asio::post(socket.get_executor(), [self = shared_from_this()] { self->Write(); });
        unsent += bytes;
        if (unsent.size() > limits.mostUnreadBytes)
            Drop();
    }

    void Close() override {
        if (std::exchange(isClosing, true))
            return;
        deadline = SteadyClock::now() + longestFarewell;
        EndSessionSoon();
        if (unsent.empty())
            Write();
    }

    std::string OwnAddress() const override {
        asio::error_code ignored;
        return socket.local_endpoint(ignored).address().to_string();
    }

    std::string PeerAddress() const override { return peerAddress; }

    bool HasEnded() const { return !socket.is_open(); }

    void DropIfOverdue(SteadyClock::time_point now) {
        if (now > deadline)
            Drop();
    }

    void EndSession() { session.reset(); }

    void Drop() {
        asio::error_code ignored;
        socket.close(ignored);
        EndSessionSoon();
    }

private:
    void ReadMore() {
        socket.async_read_some(asio::buffer(arrived), [self = shared_from_this()](asio::error_code error, size_t size) {
            if (error)
                return self->Drop();
            self->turns.Await(self->peerAddress, [self, size] { self->Deliver(size); });
        });
    }

    void Deliver(size_t arrivedSize) {
        if (HasEnded())
            return;
        if (!isClosing) {
            deadline = SteadyClock::now() + limits.longestSilence;
            try {
                session->Receive({arrived.data(), arrivedSize});
            } catch (const std::exception& error) {
                Log::Warning(fmt::format("A peer was dropped: {}", error.what()));
                return Drop();
            }
        }
        ReadMore();
    }

    void Write() {
        asio::error_code error;
        unsent.erase(0, socket.write_some(asio::buffer(unsent), error));
        if (error && error != asio::error::would_block)
            return Drop();
        if (!unsent.empty()) {
            socket.async_wait(tcp::socket::wait_write, [self = shared_from_this()](asio::error_code failure) {
                failure ? self->Drop() : self->Write();
            });
        } else if (isClosing) {
            // Closing outright with bytes unread would reset the connection, and the peer could lose the last words.
            socket.shutdown(tcp::socket::shutdown_send, error);
        }
    }

    /// Not at once: the session, or a room that is going through its members, may be the caller.
    void EndSessionSoon() {
        asio::post(socket.get_executor(), [self = shared_from_this()] { self->EndSession(); });
    }

    tcp::socket socket;
    std::string peerAddress;
    const PeerLimits limits;
    Turns& turns;
    std::array<char, bytesPerRead> arrived;
    std::string unsent;
    SteadyClock::time_point deadline = SteadyClock::now() + limits.longestSilence;
    bool isClosing = false;
    std::unique_ptr<Session> session;
};

struct ListeningPort {
    tcp::acceptor acceptor;
    PeerLimits limits;
    SocketLoop::SessionMaker makeSession;
    bool isAccepting = false;
};

} // namespace

class SocketLoop::State {
public:
    ~State() {
        context.stop();
        if (thread.joinable())
            thread.join();
        for (const auto& connection : connections)
            connection->EndSession();
    }

    void Accept(ListeningPort& port) {
        port.isAccepting = true;
        port.acceptor.async_accept([this, &port](asio::error_code error, tcp::socket socket) {
            port.isAccepting = false;
            // The next tick tries again. At once, a lack of descriptors would spin the loop.
            if (error)
                return;
            std::erase_if(connections, [](const auto& each) { return each->HasEnded(); });
            const auto connection = std::make_shared<TcpConnection>(std::move(socket), port.limits, turns);
            if (MakePlaceFor(connection->PeerAddress())) {
                connections.push_back(connection);
                connection->Begin(port.makeSession);
            }
            Accept(port);
        });
    }

    /// Once all are taken, the address that has most of them gives one up, so that two can't lock out all others
    /// either.
    bool MakePlaceFor(const std::string& address) {
        std::map<std::string, std::ptrdiff_t> counts;
        for (const auto& each : connections)
            ++counts[each->PeerAddress()];
        const std::ptrdiff_t own = counts[address];
        if (own >= mostConnectionsOfAPeer)
            return false;
        if (connections.size() < mostConnections)
            return true;
        const auto& [busiest, most] =
            *std::ranges::max_element(counts, {}, [](const auto& each) { return each.second; });
        if (most <= own + 1)
            return false;
        (*std::ranges::find(connections, busiest, &TcpConnection::PeerAddress))->Drop();
        return true;
    }

    void Tick() {
        timer.expires_after(tickInterval);
        timer.async_wait([this](asio::error_code) { Tick(); });
        for (ListeningPort& port : ports)
            if (!port.isAccepting)
                Accept(port);
        const SteadyClock::time_point now = SteadyClock::now();
        for (const auto& connection : connections)
            connection->DropIfOverdue(now);
        std::erase_if(connections, [](const auto& each) { return each->HasEnded(); });
        tick();
    }

    void RunUntilStopped() {
        std::string lastFault;
        while (!context.stopped()) {
            try {
                context.run();
            } catch (const std::exception& error) {
                // On a full disk each tick has the same one.
                if (std::exchange(lastFault, error.what()) != error.what())
                    Log::Error(fmt::format("The server goes on after a fault: {}", error.what()));
            }
        }
    }

    asio::io_context context{1};
    asio::steady_timer timer{context};
    Turns turns{context};
    std::list<ListeningPort> ports;
    std::vector<std::shared_ptr<TcpConnection>> connections;
    std::function<void()> tick;
    std::thread thread;
};

SocketLoop::SocketLoop() : state(std::make_unique<State>()) {}

SocketLoop::~SocketLoop() = default;

int SocketLoop::Listen(const std::string& address, int port, PeerLimits limits, SessionMaker makeSession) {
    try {
        tcp::acceptor acceptor(state->context, {asio::ip::make_address(address), static_cast<uint16_t>(port)});
        state->ports.push_back({std::move(acceptor), limits, std::move(makeSession)});
        return state->ports.back().acceptor.local_endpoint().port();
    } catch (const std::system_error& error) {
        throw std::runtime_error(fmt::format("{}:{} can't be listened on: {}", address, port, error.what()));
    }
}

void SocketLoop::Start(std::function<void()> tick) {
    state->tick = std::move(tick);
    asio::post(state->context, std::bind_front(&State::Tick, state.get()));
    state->thread = std::thread(&State::RunUntilStopped, state.get());
}

void SocketLoop::Run(const std::function<void()>& work) {
    const auto task = std::make_shared<std::packaged_task<void()>>(work);
    std::future<void> done = task->get_future();
    asio::post(state->context, [task] { (*task)(); });
    done.get();
}

size_t SocketLoop::ConnectionCount() const {
    return state->connections.size();
}
