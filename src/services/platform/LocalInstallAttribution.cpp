#include "services/platform/LocalInstallAttribution.h"

#include "engine/base/Files.h"
#include "engine/documents/Json.h"

namespace {

std::optional<InstallAttribution::Values> TextsOf(const Json& document, std::string_view member) {
    if (!document[member].IsObject())
        return std::nullopt;
    InstallAttribution::Values values;
    for (const auto& [key, value] : document[member].Members())
        values[key] = value.IsText() ? value.AsText() : value.Text();
    return values;
}

} // namespace

LocalInstallAttribution::LocalInstallAttribution(const std::filesystem::path& file, std::shared_ptr<JsonLines> lines)
    : lines(std::move(lines)) {
    const Json document = Json::Parse(Files::ReadText(file).value_or("{}")).value_or(Json());
    directLink = TextsOf(document, "directLink");
    deferredLink = TextsOf(document, "deferredLink");
    conversion = TextsOf(document, "conversion");
}

void LocalInstallAttribution::SendEvent(const std::string& name, const Values& values) {
    Json line = Json::Object({{"event", name}});
    for (const auto& [key, value] : values)
        line.Set(key, value);
    lines->Add("attribution", line);
}
