#pragma once

#include <string>
#include <vector>

// The ids of the tutorials that a player has earned and not yet finished, oldest first and each once. They are saved
// with every change, so a tutorial that was cut short comes again.
namespace TutorialQueue {

/// What isn't a list counts as an empty one.
std::vector<std::string> Entries();
void Add(const std::string& id);
void Remove(const std::string& id);

} // namespace TutorialQueue
