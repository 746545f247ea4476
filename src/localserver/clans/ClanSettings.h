#pragma once

#include "engine/documents/Json.h"

class Transaction;
struct Account;

/// What the leaders choose about their team: its name, emblem and who may join.
namespace ClanSettings {

/// Founds a team and makes the player its leader. Refuses who has one, or can't pay.
void Found(Transaction& transaction, Account& founder, const Json& wanted);
/// Takes the settings out of a whole record. Only the leader changes the name.
void Change(Transaction& transaction, int player, const Json& wanted);

} // namespace ClanSettings
