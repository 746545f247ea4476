#pragma once

#include <string>

/// Sells the one blueprint that a kart still lacks, and leads on to the kart's presentation.
namespace BlueprintOffer {

/// Shows nothing where the game data has no price for a blueprint.
void Show(const std::string& kartID);

} // namespace BlueprintOffer
