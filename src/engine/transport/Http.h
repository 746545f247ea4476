#pragma once

#include "engine/base/Bytes.h"
#include "engine/transport/Headers.h"

#include <functional>
#include <optional>
#include <string>

/// Path, query, headers and body go out exactly as they stand here.
struct HttpCall {
    std::string method = "GET";
    std::string url;
    Headers headers;
    std::optional<Bytes> body;
    float seconds = 10;
    int redirects = 3;
};

struct HttpAnswer {
    enum class Outcome {
        Answered, ///< with any status
        TimedOut,
        NoAnswer, ///< no such name, no connection, or not HTTP
        Broken,   ///< the answer began and then failed
    };

    Outcome outcome = Outcome::NoAnswer;
    int status = 0;
    Headers headers;
    /// As it was sent: never inflated.
    Bytes body;
    std::string error;
};

namespace Http {

/// Starts the call beside those under way, over kept connections. `done` runs on the main thread at the start of a
/// frame, in the order of completion.
void Send(HttpCall call, std::function<void(HttpAnswer)> done);

/// Drops the calls under way without their `done`, and closes all connections.
void Stop();

} // namespace Http
