#pragma once

#include "progression/quests/QuestData.h"

class Transaction;
struct Account;
struct SharedData;

/// The quests in a player's record. Races advance them, by the game's word; the server deals, pays and replaces them.
namespace QuestBook {

/// In the order of the record's lists.
enum class Kind { Daily, Pass, Party };

std::vector<QuestData::QuestSlot>& ListOf(Account& player, Kind kind);

/// Deals what is due: a daily quest some hours after its forerunner was claimed, those of the pass each week. Only for
/// the player who asks: it draws, and being looked at must not change what comes.
void Update(Transaction& transaction, Account& player);

/// Counts what races have added. Quests that the player has no more are left out: they may have been exchanged since.
void AddProgress(const SharedData& data, Account& player, const std::vector<QuestData::QuestProgress>& gained);

void ClaimDaily(Transaction& transaction, Account& player, int slot);
void ClaimOfPass(const Transaction& transaction, Account& player, int slot);
/// One of three chests, which come one after the other.
void ClaimDailyChest(Transaction& transaction, Account& player);

/// For a token, another quest.
void Exchange(Transaction& transaction, Account& player, int slot);
/// For a token, the quest that a claimed one's place still waits for.
void SkipWait(Transaction& transaction, Account& player, int slot);

/// Pays for what the pass asked and the player has done, before those quests go.
void PayWeek(const SharedData& data, Account& player);

} // namespace QuestBook
