#pragma once

#include "engine/program/Program.h"

#include <string>
#include <vector>

class SceneObject;

/// What the tests of menus and races share: looking a screen over at the size of a window and of a phone. If
/// `VANTOR_PICTURES` names a folder, each look leaves a picture there.
namespace ScreenLook {

/// The game is only drawn if pictures are wanted.
ProgramOptions Options();
/// All that have texts, or the one that `VANTOR_LOOK` names, as in "ru-2400": then only that size is looked at, too.
std::vector<std::string> Languages();
/// For the frames between looks, because a drawn frame that nobody looks at costs by the pixel.
void Shrink();
/// Fails the test for each flaw at or below `root`. `view` names the failures and the pictures.
void Check(const SceneObject& root, const std::string& view);

} // namespace ScreenLook
