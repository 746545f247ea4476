#pragma once

#include "engine/time/Routine.h"

#include <string>

/// The platform's own account of the player, by which a server may know them again on another device.
class SignInService {
public:
    struct Answer {
        bool success = false;
        std::string message;
    };

    virtual ~SignInService() = default;

    /// Where it isn't, every attempt fails and screens don't offer one.
    virtual bool IsAvailable() const = 0;
    virtual bool IsAuthenticated() const = 0;
    /// Empty while the platform doesn't know its user.
    virtual std::string UserId() const = 0;
    virtual RoutineOf<Answer> Authenticate() = 0;
    virtual void SignOut() = 0;
};
