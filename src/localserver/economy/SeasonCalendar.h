#pragma once

#include "localserver/store/GameCalendar.h"

class Database;
class Transaction;
struct Account;

/// Seasons follow one another from the day of the server's first player. The end of one sets the best
/// players' trophies back, and leaves a chest for what a player had reached.
namespace SeasonCalendar {

/// The running one, at that moment. A season lasts so many days.
ServerSeason At(Database& database, int days, DateTime now);
const ServerSeason& Current(const Transaction& transaction);
/// Ends the season in which the player was last seen, if it is over. Those that they missed whole bring nothing. An end
/// that came too early, since the clock was ahead, is taken back.
void Update(const Transaction& transaction, Account& player, DateTime lastSeen);
void ClaimChest(Transaction& transaction, Account& player);

} // namespace SeasonCalendar
