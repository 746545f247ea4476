#pragma once

#include <string>
#include <vector>

class SceneObject;

/// What a player would see to be wrong at or below `root`, one sentence each: a text that is cut or runs out of its
/// box, a row or column that holds too much, a control that is off the screen or covered.
std::vector<std::string> FindFlaws(const SceneObject& root);
