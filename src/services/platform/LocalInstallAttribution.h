#pragma once

#include "services/platform/InstallAttribution.h"

#include <filesystem>
#include <utility>

/// Tells what an installer has left in a file; each member may be missing, and so may the file:
///
///     {"directLink": {...}, "deferredLink": {"kart_skin_id": "..."}, "conversion": {"campaign": "..."}}
class LocalInstallAttribution final : public InstallAttribution {
public:
    explicit LocalInstallAttribution(const std::filesystem::path& file);

    std::optional<Values> TakeDirectDeepLink() override { return std::exchange(directLink, {}); }
    std::optional<Values> TakeDeferredDeepLink() override { return std::exchange(deferredLink, {}); }
    std::optional<Values> TakeConversionData() override { return std::exchange(conversion, {}); }

private:
    std::optional<Values> directLink, deferredLink, conversion;
};
