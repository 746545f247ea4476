#pragma once

#include "engine/base/Log.h"
#include "services/platform/ReviewService.h"

/// No store stands behind this machine's game, so a prompt is only noted in the log.
class LocalReview final : public ReviewService {
public:
    RoutineOf<std::expected<Ticket, std::string>> RequestTicket() override { co_return Ticket{"local"}; }
    RoutineOf<std::expected<void, std::string>> Launch(Ticket) override {
        Log::Info("The player would review the game, but it is in no store");
        co_return std::expected<void, std::string>();
    }
    std::string WebAddress() const override { return {}; }
};
