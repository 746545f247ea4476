#include "race/ghosts/GhostData.h"

#include "social/leaderboards/HighscoreItem.h"

GhostData GhostDataProcessor::ParseJSON(const Json& ghost) {
    const Json& metadata = ghost["Metadata"];
    if (!metadata.IsObject())
        metadata.ThrowExpected("a ghost's \"Metadata\"");
    return {metadata.Get<float>("Time"), metadata["KART"], metadata["CHARACTER"]};
}

std::shared_ptr<HighscoreItem> GhostDataProcessor::GetGhost(std::string_view text) {
    auto entry = std::make_shared<HighscoreItem>();
    entry->Metadata = text;
    return entry;
}
