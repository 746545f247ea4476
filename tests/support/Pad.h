#pragma once

#include "engine/math/Vectors.h"

#include <SDL2/SDL_gamecontroller.h>

/// A pad, as the window library tells of one.
namespace Pad {

void Hold(SDL_GameControllerButton button);
void Release(SDL_GameControllerButton button);
/// Down for one frame, and up for one.
void Press(SDL_GameControllerButton button);
/// The left one: x to the right, y up, from -1 to 1.
void PushStick(Vec2 place);

} // namespace Pad
