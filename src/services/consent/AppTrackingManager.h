#pragma once

#include <optional>
#include <string>

/// The platform's permission to track its user. A desktop has no such thing, and so no identifier that comes with it.
struct AppTrackingManager {
    static std::optional<std::string> GetIdentifierForAdvertising() { return std::nullopt; }
};
