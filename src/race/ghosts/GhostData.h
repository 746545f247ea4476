#pragma once

#include "engine/documents/Json.h"

#include <memory>

class HighscoreItem;

/// A recorded drive: so far only who drove it, in what, and how fast.
struct GhostData {
    float totalTime = 0;
    Json kartJson;
    Json characterJson;
};

/// Reads ghost texts. Other players write them, so a broken one throws a `JsonError`.
namespace GhostDataProcessor {

GhostData ParseJSON(const Json& ghost);
/// The leaderboard entry that stands for an authored ghost.
std::shared_ptr<HighscoreItem> GetGhost(std::string_view text);

} // namespace GhostDataProcessor
