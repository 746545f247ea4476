#pragma once

#include "backend/client/HttpRequest.h"
#include "engine/base/Function.h"

#include <string_view>

/// A backend call that changes what the player owns. `ChestClaim` and `Purchase` are built on it.
namespace EconomyCall {

/// Makes the call, with the callback that it is given.
using Sender = Function<void(HttpCallback)>;

/// Tells the outcome once, after the last resend. A failed call may still have gone through, with only its replies
/// lost, so the player's record is then fetched again as soon as the backend can be reached.
void Send(const Sender& send, Function<void(bool succeeded)> onOutcome);
/// A call has failed, and no record has come since.
bool IsRecordInDoubt();

/// Tells that the server hasn't answered yet, where nothing else shows it.
void AskToWait();
/// Opens the error popup, unless the player has been logged out or banned: that popup must stay.
void ShowError(std::string_view textKey);

} // namespace EconomyCall
