#pragma once

#include <string>
#include <vector>

/// The numbers of trophies that the forms about clans offer, from 0 to 25,000 in steps that grow.
std::vector<int> TrophySteps();
std::vector<std::string> TrophyTexts();
/// Of that number, or of the first one.
int IndexOfStep(int trophies);
