#pragma once

#include "progression/quests/QuestData.h"

class Transaction;

/// A team's quest of the day and of the week. Whoever else joins in raises the goal by no more than a first race
/// brings, so that it never moves away, and on the week's last day by nothing. Once it is reached, every member is owed
/// the chest.
namespace ClanQuests {

/// The quests as the team's record carries them.
Json StateOf(const Transaction& transaction, int clan);
/// Counts what a race has added. Of a player without a team, or for another quest, it counts nothing.
void AddProgress(const Transaction& transaction, int player, const std::vector<QuestData::QuestProgress>& gained);

} // namespace ClanQuests
