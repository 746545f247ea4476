#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/time/DateTime.h"

#include <string>

class HttpRequest;

/// Knows the event that changes the league's races and rewards for some days. The server plans them.
class EventManager : public SingletonBehaviour<EventManager> {
public:
    static constexpr std::string_view FastChest = "FastChest";
    static constexpr std::string_view ExtraCoins = "ExtraCoins";
    static constexpr std::string_view ExtraTokens = "ExtraTokens";

    static inline Event<> OnEventLoaded;

    void OnAwake() override;

    /// Its name in the game data; empty while none is running.
    static std::string CurrentEvent();
    /// Of the event that is running.
    DateTime EndTime() const { return currentEnd; }

private:
    void OnLogin(bool succeeded);
    void ParseEvent(const HttpRequest& reply);

    std::string currentEvent;
    DateTime currentEnd;
    /// Until then nothing changes, so there is nothing to ask for.
    DateTime nextChange;
};
