#pragma once

#include <string>

/// What may come on top of a chest: the contents of one more, for watching an advertisement.
namespace VideoGift {

/// Draws whether the chest of this name comes with one, if the player can have it at all.
bool IsDrawn(const std::string& chestName, int chancePercentage);

} // namespace VideoGift
