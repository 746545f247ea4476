#pragma once

#include <string>

class Transaction;
struct Account;
struct Party;
struct RaceOutcome;

/// A player's way through the party that runs: one challenge after the other, and the lives that lost races cost.
namespace PartyRun {

/// Begins a party for the player, or ends it.
void Update(const Transaction& transaction, Account& player);
/// The chest of the challenge that has been met. The next one begins.
void ClaimChest(Transaction& transaction, Account& player);
void BuyLives(const Transaction& transaction, Account& player, const std::string& currency);

/// A player whom the party doesn't know yet has all lives.
bool HasLives(const Account& player, const Party& party);
void SettleRace(const Transaction& transaction, Account& player, const std::string& partyId,
                const RaceOutcome& outcome);

} // namespace PartyRun
