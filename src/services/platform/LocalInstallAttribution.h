#pragma once

#include "services/platform/InstallAttribution.h"
#include "services/platform/JsonLines.h"

#include <filesystem>
#include <utility>

/// Tells what an installer has left in a file; each member may be missing, and so may the file:
///
///     {"directLink": {...}, "deferredLink": {"kart_skin_id": "..."}, "conversion": {"campaign": "..."}}
///
/// Events stay on this machine.
class LocalInstallAttribution final : public InstallAttribution {
public:
    LocalInstallAttribution(const std::filesystem::path& file, std::shared_ptr<JsonLines> lines);

    std::optional<Values> TakeDirectDeepLink() override { return std::exchange(directLink, {}); }
    std::optional<Values> TakeDeferredDeepLink() override { return std::exchange(deferredLink, {}); }
    std::optional<Values> TakeConversionData() override { return std::exchange(conversion, {}); }
    void SendEvent(const std::string& name, const Values& values) override;

private:
    std::shared_ptr<JsonLines> lines;
    std::optional<Values> directLink, deferredLink, conversion;
};
