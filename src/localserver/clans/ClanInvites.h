#pragma once

#include <string>

class Transaction;
struct Account;

/// Invitations to teams. Each stands above the team's type and the trophies that it asks for.
namespace ClanInvites {

/// With the player 0 it opens the team for a week to whoever knows the code.
void Send(Transaction& transaction, const Account& inviter, int player, const std::string& code);
void Reject(Transaction& transaction, int player, int clan);
bool IsInvited(const Transaction& transaction, int player, int clan, const std::string& code);

} // namespace ClanInvites
