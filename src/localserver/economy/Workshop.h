#pragma once

#include <string>

struct Account;
struct SharedData;

/// A player's karts and parts: how they are gained and improved. What can't be done or paid is refused.
namespace Workshop {

/// The last one unlocks the kart, and the record then announces it. Gives how many of them the kart still needed.
int AddBlueprints(const SharedData& data, Account& player, const std::string& kartId, int count);
/// Only the last blueprint of a kart is for sale, and none of those on the trophy road.
void BuyBlueprint(const SharedData& data, Account& player, const std::string& kartId);
void LevelUpKart(const SharedData& data, Account& player, const std::string& kartId);

void AddParts(Account& player, const std::string& partName, int count);
/// The step's experience goes to the first kart, which can gain a level by it.
void UpgradePart(const SharedData& data, Account& player, const std::string& partName);

/// Works out what the record's karts only repeat: every part fits every kart, and a kart that is owned stays so when
/// the game data asks for more blueprints.
void UpdateKarts(const SharedData& data, Account& player);

} // namespace Workshop
