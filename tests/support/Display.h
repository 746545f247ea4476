#pragma once

#include "engine/base/Ref.h"
#include "engine/input/Input.h"

#include <string>
#include <string_view>
#include <vector>

class SceneObject;

/// The screen and the keyboard as a player has them.
namespace Display {

/// What the texts say that are active and not faded out, in the order of the tree.
std::vector<std::string> Words();
bool Shows(std::string_view words);
/// Down for one frame, and up for one.
void Press(Key key);
/// The same, when a popup that has come by itself could be read: it hears no key before.
void Answer(Key key);
/// A piece of the race display by its name, shown or not.
Ref<SceneObject> Piece(std::string_view name);

} // namespace Display
