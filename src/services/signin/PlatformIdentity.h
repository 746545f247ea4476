#pragma once

#include <optional>
#include <string>

/// What the platform knows about its user. A desktop has neither a sign-in nor an advertising id; a platform that has
/// them fills these in before the managers are created.
struct PlatformIdentity {
    struct Advertising {
        std::string id;
        bool trackingEnabled = false;
        std::string error;
    };

    /// Set while the user is signed in.
    static inline std::optional<std::string> signInId;
    static inline std::optional<Advertising> advertising;
};
