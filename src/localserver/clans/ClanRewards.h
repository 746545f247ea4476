#pragma once

#include <string>

class Transaction;
struct Account;

/// The chests that teams have won for their members. Each player gets one for a day, a week or a season, whatever team
/// it is from, and keeps it until they claim it.
namespace ClanRewards {

inline constexpr const char* daily = "DAILY";
inline constexpr const char* weekly = "WEEKLY";
inline constexpr const char* season = "SEASON";

/// `period` is the number of the day, week or season.
void Owe(const Transaction& transaction, int player, const char* type, int period, const std::string& chest);
/// The chest that has waited longest; empty when there is none.
std::string Pending(const Transaction& transaction, int player, const std::string& type);
void Claim(Transaction& transaction, Account& player, const std::string& type);

} // namespace ClanRewards
