#pragma once

/// Deletes the player's account, and from then on keeps this installation from starting.
namespace AccountDeleteHelper {

/// Asks whether the player is sure, then for their name, and then tells the backend.
void StartAccountDeletion();
bool IsAccountDeleted();
/// The same question; if the answer is yes, it also opens the popup that leads out of the game.
bool CheckDeletedAccount();

} // namespace AccountDeleteHelper
