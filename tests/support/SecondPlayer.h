#pragma once

#include "engine/base/Descriptor.h"
#include "engine/documents/Json.h"

#include <type_traits>

/// Another device: a process of its own, since a game keeps its state for as long as its process lives. It is a copy of
/// this one, made before anything has begun, and does nothing but what it is told:
///
///     other.Run([] { MatchmakingHelper::Instance()->Connect(); });
///     const Json kart = other.Run([](const Json& id) { return Describe(id.AsWhole()); }, 7);
///
/// What it runs can't capture. It may take one `Json` and give anything that makes one; what it throws is thrown here.
class SecondPlayer {
public:
    /// There must be no other thread yet.
    SecondPlayer();
    ~SecondPlayer();

    /// Starts its engine, unseen, with a folder below `folder`, and the game with the backend at this port.
    void Begin(const std::string& folder, int port);
    bool IsPlaying() const { return isPlaying; }
    /// As when the power fails.
    void Kill();
    std::vector<std::string> TakeErrors();

    template<class Work>
    Json Run(Work, const Json& argument = {}) {
        return Call([](const Json& given) { return Invoke<Work>(given); }, argument);
    }

private:
    using Task = Json (*)(const Json&);

    template<class Work>
    static Json Invoke(const Json& argument) {
        const auto call = [&] {
            if constexpr (std::is_invocable_v<Work>)
                return Work{}();
            else
                return Work{}(argument);
        };
        if constexpr (std::is_void_v<decltype(call())>)
            return call(), Json();
        else
            return call();
    }

    Json Call(Task task, const Json& argument);
    [[noreturn]] void Serve();

    Descriptor line;
    int process = 0;
    bool isPlaying = false;
};
