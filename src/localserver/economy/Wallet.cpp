#include "localserver/economy/Wallet.h"

#include "localserver/store/Account.h"
#include "localserver/store/Refusal.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int64_t secondsPerHour = 3600;

int CapOf(const BackendBalance& balance) {
    return balance.MaxAmount > 0 ? balance.MaxAmount : INT_MAX;
}

void AddUpToCap(BackendBalance& balance, int64_t amount) {
    if (balance.Amount < CapOf(balance))
        balance.Amount = int(std::min<int64_t>(balance.Amount + amount, CapOf(balance)));
}

} // namespace

void Wallet::Charge(Account& player, std::string_view currency, int amount) {
    int& balance = player.Balance(currency);
    Require(amount >= 0 && balance >= amount, "Not enough " + std::string(currency));
    balance -= amount;
}

void Wallet::Credit(Account& player, std::string_view currency, int amount) {
    const auto balance = std::ranges::find(player.Balances, currency, &BackendBalance::Name);
    Require(balance != player.Balances.end(), "There is no such currency");
    AddUpToCap(*balance, amount);
}

void Wallet::Renew(Account& player, const std::vector<BackendBalance>& current) {
    for (const BackendBalance& rules : current) {
        const auto balance = std::ranges::find(player.Balances, rules.Name, &BackendBalance::Name);
        if (balance == player.Balances.end()) {
            player.Balances.push_back(rules);
            continue;
        }
        balance->HoursPerUnit = rules.HoursPerUnit;
        balance->DebugSecondsPerUnit = rules.DebugSecondsPerUnit;
        balance->AmountPerUnit = rules.AmountPerUnit;
        balance->MaxAmount = rules.MaxAmount;
    }
}

void Wallet::Refill(Account& player, int seconds) {
    for (BackendBalance& balance : player.Balances) {
        const int64_t period =
            balance.DebugSecondsPerUnit > 0 ? balance.DebugSecondsPerUnit : balance.HoursPerUnit * secondsPerHour;
        if (period <= 0)
            continue;
        const int64_t waited = int64_t{balance.SecondsSince} + seconds;
        AddUpToCap(balance, waited / period * balance.AmountPerUnit);
        balance.SecondsSince = balance.Amount < CapOf(balance) ? int(waited % period) : 0;
    }
}
