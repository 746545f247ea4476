#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>

struct sockaddr_in;

/// An IPv4 address in dotted numbers.
using Address = std::string;

namespace Net {

/// How long the sender of a call or an echo waits for the answer, which is still handed over by the next frame. With
/// patience an answer takes one frame however busy the machine is, so a run with a fixed step can be repeated.
inline std::chrono::milliseconds patience{0};
/// Enough for any server on this machine; one that holds its answer back is waited for no longer.
constexpr std::chrono::milliseconds lockstepPatience{5000};

struct Found {
    enum class Outcome { Address, NoAddress, Error };

    Outcome outcome = Outcome::Error;
    Address address;
    std::string error;
};

/// Whether the text is an IPv4 or IPv6 address, and so needs no look-up.
bool IsNumeric(const std::string& host);

/// The host's first IPv4 address; a numeric host as it is. It blocks: call it on a worker.
Found LookUp(const std::string& host);

/// Measures the way there and back. `done` runs on the main thread, with a negative time when nothing came back within
/// two seconds. Where the system forbids ICMP, a TCP handshake is timed instead: a refusal is an answer, too.
void Echo(Address address, std::function<void(float milliseconds)> done);

/// Waits for the echoes under way.
void Stop();

/// The address as the system's socket calls take it; nothing when the text is no IPv4 address.
std::optional<sockaddr_in> SocketAddress(const Address& address, int port);

} // namespace Net
