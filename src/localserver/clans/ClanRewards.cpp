#include "localserver/clans/ClanRewards.h"

#include "localserver/economy/Loot.h"
#include "localserver/store/Transaction.h"

void ClanRewards::Owe(const Transaction& transaction, int player, const char* type, int period,
                      const std::string& chest) {
    transaction.database.Run("INSERT INTO clanRewards (player, type, period, chest) VALUES (?, ?, ?, ?) "
                             "ON CONFLICT DO UPDATE SET chest = excluded.chest WHERE NOT isClaimed",
                             {player, type, period, chest});
}

std::string ClanRewards::Pending(const Transaction& transaction, int player, const std::string& type) {
    const Database::Row row = transaction.database.Run(
        "SELECT chest FROM clanRewards WHERE player = ? AND type = ? AND NOT isClaimed ORDER BY period",
        {player, type});
    return row.empty() ? "" : row[0];
}

void ClanRewards::Claim(Transaction& transaction, Account& player, const std::string& type) {
    const std::string chest = Pending(transaction, player.Id, type);
    Require(!chest.empty(), "No reward of the team is waiting");
    transaction.database.Run("UPDATE clanRewards SET isClaimed = 1 WHERE player = ? AND type = ? AND period = "
                             "(SELECT min(period) FROM clanRewards WHERE player = ? AND type = ? AND NOT isClaimed)",
                             {player.Id, type, player.Id, type});
    Loot::Grant(transaction, player, chest, "team");
}
