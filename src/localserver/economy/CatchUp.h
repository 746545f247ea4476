#pragma once

class Transaction;
struct Account;

/// Brings an account to the transaction's moment: timers, refills, the season, and the members that follow from others.
/// It runs when an account is loaded and again before it is sent, so nothing has to tick in between, and a rule
/// changes only what it is about.
void CatchUp(const Transaction& transaction, Account& player);
