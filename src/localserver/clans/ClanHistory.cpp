#include "localserver/clans/ClanHistory.h"

#include "localserver/store/Database.h"

void ClanHistory::Keep(Database& database, int clan, const std::vector<Entry>& entries) {
    for (const Entry& entry : entries)
        database.Run("INSERT INTO clanMessages (clan, sent, expires, text) VALUES (?, ?, ?, ?)",
                     {clan, entry.sent.ticks, entry.expires.ticks, entry.text});
    database.Run("DELETE FROM clanMessages WHERE clan = ? AND id <= "
                 "(SELECT id FROM clanMessages WHERE clan = ? ORDER BY id DESC LIMIT 1 OFFSET ?)",
                 {clan, clan, mostEntries});
}

std::vector<std::string> ClanHistory::Since(Database& database, int clan, DateTime since, DateTime now) {
    std::vector<std::string> texts;
    for (Database::Row& row :
         database.Rows("SELECT text FROM clanMessages WHERE clan = ? AND sent >= ? AND expires > ? ORDER BY id",
                       {clan, since.ticks, now.ticks}))
        texts.push_back(std::move(row[0]));
    return texts;
}
