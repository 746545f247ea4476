#pragma once

#include "backend/data/DailyDeals.h"

class Transaction;
struct Account;

/// The deals of the day, which are drawn for each player. They change only when the player asks for them: a deal that
/// the game still shows after midnight is sold as it is shown.
namespace Deals {

/// New ones if the day is over, and with them what else is on offer.
DailyDealResponse Current(Transaction& transaction, Account& player);
/// New "props" or "parts", each once a day.
void Reset(Transaction& transaction, Account& player, const std::string& kind);
void BuyPart(Transaction& transaction, Account& player, int index);

/// The kart whose parts are on offer now.
const std::string& OfferKart(const Transaction& transaction);

} // namespace Deals
