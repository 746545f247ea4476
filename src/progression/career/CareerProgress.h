#pragma once

#include <string>

struct NodeData;

/// What the player's medals have opened. Cups go by their index in the career.
namespace CareerProgress {

/// The first cup, and each whose predecessor's last level has a medal.
bool IsCupOpen(int cupIndex);
/// Whether a player who has reached this node of the cup's map can go on behind it.
bool LetsPass(const NodeData& node, int cupIndex);
bool IsClaimed(const std::string& chest);

} // namespace CareerProgress
