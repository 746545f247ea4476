#pragma once

#include "engine/documents/Json.h"

class Transaction;
struct Account;

/// Who is friends with whom, and who has asked to be.
namespace Friends {

enum class List { Friends, Incoming, Pending };

bool AreFriends(const Transaction& transaction, int player, int other);
/// What others see of each but kart and driver, which only a profile shows.
Json Of(const Transaction& transaction, int player, List list);
/// Nothing for an unknown player.
Json Card(const Transaction& transaction, int player);

/// Two who have both asked are friends at once.
void Ask(Transaction& transaction, int player, int other);
void Confirm(Transaction& transaction, int player, int other);
/// Ends a request or a friendship, whoever began it.
void Decline(Transaction& transaction, int player, int other);

/// What stands in the player's invite links. It is drawn once, and tells nothing about the player.
std::string CodeOf(Transaction& transaction, int player);
/// Whoever shares the code wants its holders as friends. Gives the new friend's id.
int AddByCode(Transaction& transaction, int player, const std::string& code);

} // namespace Friends
