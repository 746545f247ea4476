#pragma once

#include "progression/quests/QuestData.h"

class Transaction;

/// A team's quest of the day and of the week. The goal grows with the team until it is reached; then every member is
/// owed the chest.
namespace ClanQuests {

/// The quests as the team's record carries them.
Json StateOf(const Transaction& transaction, int clan, int memberCount);
/// Counts what a race has added. Of a player without a team, or for another quest, it counts nothing.
void AddProgress(const Transaction& transaction, int player, const std::vector<QuestData::QuestProgress>& gained);
/// Must be called when somebody has left: fewer need fewer races.
void Update(const Transaction& transaction, int clan);

} // namespace ClanQuests
