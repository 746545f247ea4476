#pragma once

#include "engine/time/Routine.h"

#include <expected>
#include <string>

/// The store's own prompt for a review, which lies over the game. A failure is the name of the store's error.
class ReviewService {
public:
    /// Allows one prompt.
    struct Ticket {
        std::string id;
    };

    virtual ~ReviewService() = default;

    virtual RoutineOf<std::expected<Ticket, std::string>> RequestTicket() = 0;
    /// The store doesn't tell whether it has shown anything, nor what the player said.
    virtual RoutineOf<std::expected<void, std::string>> Launch(Ticket ticket) = 0;
    /// Where the store is on the web; empty if it isn't.
    virtual std::string WebAddress() const = 0;
};
