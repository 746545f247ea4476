#pragma once

union SDL_Event;

/// The accelerometer of a phone or tablet, from which `Input` learns the way down. It is only open, and only draws
/// power, while it is switched on. A run without a window has none.
namespace GravitySensor {

bool Exists();
void Switch(bool on);
/// Takes its readings, and the turns of the screen that tell how to read them.
void Handle(const SDL_Event& event);
void Reset();

} // namespace GravitySensor
