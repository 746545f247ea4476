#pragma once

#include "engine/time/Routine.h"

/// Keeps track of which version of the terms the player has accepted.
namespace EulaUtility {

/// Nothing, and an error in the log, if the game data names none.
std::optional<int> TryGetLatestEulaVersion();
bool HasAcceptedTheLatestEula();
void SetLatestEulaAsAccepted();
/// Shows the new terms, and ends when the player accepts them. It stores nothing itself.
Routine AcceptLatestEula();

} // namespace EulaUtility
