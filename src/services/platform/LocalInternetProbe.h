#pragma once

#include "engine/program/Program.h"
#include "services/platform/InternetProbe.h"

/// The game needs no internet, so this probe sends nothing to it. It answers for this machine, which is always there.
class LocalInternetProbe final : public InternetProbe {
public:
    explicit LocalInternetProbe(bool isOnline = true) : isOnline(isOnline) {}

    void Ping(Function<void()> onAnswer) override {
        if (isOnline)
            Program::Post(std::move(onAnswer));
    }

private:
    bool isOnline;
};
