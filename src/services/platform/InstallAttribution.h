#pragma once

#include <map>
#include <optional>
#include <string>

/// Knows how the player has come to the game, and is told what came of it. Each thing that it knows it tells once, and
/// is empty after that.
class InstallAttribution {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    virtual ~InstallAttribution() = default;

    /// The parameters of the link that has opened the game.
    virtual std::optional<Values> TakeDirectDeepLink() = 0;
    /// Those of the link through which it was installed.
    virtual std::optional<Values> TakeDeferredDeepLink() = 0;
    /// Which campaign has led to the installation, and when.
    virtual std::optional<Values> TakeConversionData() = 0;
    virtual void SendEvent(const std::string& name, const Values& values) = 0;
};
