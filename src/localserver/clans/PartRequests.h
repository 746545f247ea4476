#pragma once

#include "engine/documents/Json.h"

#include <optional>

class Transaction;
struct Account;

/// Members of a team ask for copies of a part, and the others give of theirs.
namespace PartRequests {

/// Takes the place of the player's earlier one. Gives the new request.
Json Open(Transaction& transaction, const Account& player, const std::string& part);
/// Gives the request as it is then. The copies are the asker's at once, whether they are there or not.
Json Donate(Transaction& transaction, Account& donor, int asker, int copies);

/// Nothing unless the request is this team's.
std::optional<Json> Find(const Transaction& transaction, int clan, int request);
/// Those that wait for more, in the order in which they came.
std::vector<Json> OpenOnes(const Transaction& transaction, int clan);

} // namespace PartRequests
