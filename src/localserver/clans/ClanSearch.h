#pragma once

#include "engine/documents/Json.h"

class Transaction;
struct Account;
struct ClanSearchRequest;

namespace ClanSearch {

/// A page of the teams that fit the filter of the game's team browser.
Json Find(const Transaction& transaction, const Account& searcher, const ClanSearchRequest& filter);

} // namespace ClanSearch
