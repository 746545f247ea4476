#include "engine/transport/TcpSocket.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <system_error>

namespace {

SocketError ErrorOf(SocketError::Kind kind, int number) {
    return {kind, std::system_category().message(number)};
}

void SetOption(const Descriptor& stream, int level, int option, int value) {
    setsockopt(stream.Number(), level, option, &value, sizeof value);
}

bool IsWorthRepeating(int error) {
    return error == EAGAIN || error == EINTR;
}

} // namespace

TcpSocket::TcpSocket() : wakeUp(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    if (!wakeUp)
        throw std::system_error(errno, std::system_category(), "No socket can be made");
}

TcpSocket::~TcpSocket() {
    Close();
}

void TcpSocket::Connect(Address address, int port) {
    const std::lock_guard lock(mutex);
    if (isClosed || worker.joinable())
        throw std::logic_error("A socket connects only once");
    worker = std::thread([this, address = std::move(address), port] { Run(address, port); });
}

void TcpSocket::Read() {
    const std::lock_guard lock(mutex);
    isReadWanted = true;
    Wake();
}

void TcpSocket::Write(Bytes data) {
    const std::lock_guard lock(mutex);
    writes.push_back(std::move(data));
    Wake();
}

void TcpSocket::Close() {
    std::thread ending;
    {
        const std::lock_guard lock(mutex);
        isClosed = true;
        Wake();
        if (worker.get_id() != std::this_thread::get_id())
            ending = std::move(worker);
    }
    if (ending.joinable())
        ending.join();
}

void TcpSocket::Run(const Address& address, int port) {
    Descriptor stream;
    const SocketError error = Open(stream, address, port);
    if (IsClosed())
        return;
    OnConnected(error);

    while (!error && !IsClosed()) {
        const short ready = Await(stream, WantedEvents());
        if ((ready & POLLIN) && !IsClosed())
            Receive(stream);
        if ((ready & POLLOUT) && !IsClosed())
            Send(stream);
    }
}

SocketError TcpSocket::Open(Descriptor& stream, const Address& address, int port) {
    const std::optional<sockaddr_in> target = Net::SocketAddress(address, port);
    if (!target)
        return {SocketError::Kind::ConnectFailed,
                address + ":" + std::to_string(port) + " is no IPv4 address and port"};
    stream = Descriptor(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    if (!stream)
        return ErrorOf(SocketError::Kind::ConnectFailed, errno);
    SetOption(stream, IPPROTO_TCP, TCP_NODELAY, 1);
    // On a network where the machine has another address, the system would go on sending for a quarter of an hour.
    constexpr int mostMillisecondsUnanswered = 60'000;
    SetOption(stream, IPPROTO_TCP, TCP_USER_TIMEOUT, mostMillisecondsUnanswered);
    SetOption(stream, SOL_SOCKET, SO_SNDBUF, bufferSize);
    SetOption(stream, SOL_SOCKET, SO_RCVBUF, bufferSize);

    if (connect(stream.Number(), reinterpret_cast<const sockaddr*>(&*target), sizeof *target) != 0 &&
        errno != EINPROGRESS)
        return ErrorOf(SocketError::Kind::ConnectFailed, errno);
    while (!IsClosed() && Await(stream, POLLOUT) == 0) {
    }
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(stream.Number(), SOL_SOCKET, SO_ERROR, &error, &size);
    return error ? ErrorOf(SocketError::Kind::ConnectFailed, error) : SocketError{};
}

/// Those of the events that are due, or none after `Wake`. A broken connection makes them all due: the attempt to read
/// or write then tells what happened.
short TcpSocket::Await(const Descriptor& stream, short events) {
    pollfd watched[] = {{events ? stream.Number() : -1, events, 0}, {wakeUp.Number(), POLLIN, 0}};
    poll(watched, std::size(watched), -1);
    eventfd_t wakings = 0;
    eventfd_read(wakeUp.Number(), &wakings);
    return watched[0].revents & (POLLERR | POLLHUP) ? events : watched[0].revents;
}

short TcpSocket::WantedEvents() {
    const std::lock_guard lock(mutex);
    return short((isReadWanted ? POLLIN : 0) | (writes.empty() ? 0 : POLLOUT));
}

void TcpSocket::Receive(const Descriptor& stream) {
    uint8_t buffer[bufferSize];
    const ssize_t count = recv(stream.Number(), buffer, sizeof buffer, 0);
    const int error = errno;
    if (count < 0 && IsWorthRepeating(error))
        return;
    {
        const std::lock_guard lock(mutex);
        isReadWanted = false;
    }
    if (count > 0)
        OnRead(Bytes(buffer, buffer + count), {});
    else if (count == 0)
        OnRead({}, {SocketError::Kind::ClosedByPeer, "The other end closed the connection"});
    else
        OnRead({}, ErrorOf(SocketError::Kind::Other, error));
}

void TcpSocket::Send(const Descriptor& stream) {
    SocketError error;
    {
        const std::lock_guard lock(mutex);
        Bytes& data = writes.front();
        const ssize_t count = send(stream.Number(), data.data(), data.size(), MSG_NOSIGNAL);
        if (count >= 0)
            data.erase(data.begin(), data.begin() + count);
        else if (!IsWorthRepeating(errno))
            error = ErrorOf(SocketError::Kind::Other, errno);
        if (!error && !data.empty())
            return;
        writes.pop_front();
    }
    OnWritten(error);
}

void TcpSocket::Wake() {
    eventfd_write(wakeUp.Number(), 1);
}

bool TcpSocket::IsClosed() {
    const std::lock_guard lock(mutex);
    return isClosed;
}
