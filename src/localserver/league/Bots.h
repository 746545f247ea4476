#pragma once

#include "engine/documents/Json.h"

class ServerWorld;

namespace Bots {

/// The public record of a bot of the league that these trophies belong to. At a difficulty of 0 it drives as the league
/// says, and at 1 as in the highest one. Its name and kart differ from those in the `others` while there is a choice.
/// The room's master gives it paint and a driver.
Json NewUser(ServerWorld& world, int trophies, float difficulty, std::span<const Json> others,
             const std::string& forcedKart);

} // namespace Bots
