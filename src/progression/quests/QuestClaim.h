#pragma once

#include "economy/claims/ChestClaim.h"

/// A claim from the popup of quests, or from another screen that shows the same rows.
namespace QuestClaim {

/// The popup makes room for the chest, and is back once that has been emptied.
void Start(const ChestClaim& claim);

} // namespace QuestClaim
