#pragma once

#include "engine/documents/Json.h"

class Transaction;

/// Invitations of friends into a race room. Each stands for two minutes, and a new one takes the place of the last.
namespace RaceInvites {

void Send(const Transaction& transaction, int inviter, int player, Json room);
Json OpenOnes(const Transaction& transaction, int player);

} // namespace RaceInvites
