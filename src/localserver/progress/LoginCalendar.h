#pragma once

#include "engine/documents/Json.h"

class Transaction;
struct Account;

/// A chest for each day of a week. Days begin at midnight where the server stands; a guest's clock may be a day off.
namespace LoginCalendar {

/// The running week; a new one begins when the last is over.
Json Status(const Transaction& transaction, Account& player);
/// Of a day that has come, counted from 0. Days that were missed can be claimed later on.
void Claim(Transaction& transaction, Account& player, int day);

} // namespace LoginCalendar
