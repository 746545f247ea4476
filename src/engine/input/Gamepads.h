#pragma once

union SDL_Event;

/// The pads that are plugged in, all as one. The left stick steers, and each button presses the keys that do in the
/// game what players expect of it. They come and go at any time.
namespace Gamepads {

/// Only a run with a window has them.
void Open();
void Handle(const SDL_Event& event);
/// False if no pad is there to feel it.
bool Rumble(float strength, float seconds);
void Close();

} // namespace Gamepads
