#pragma once

/// Moves the clocks that `Time` shows. Only the program's frame calls it.
namespace Clock {

void Reset(double fixedStep);
void BeginFrame(double realSeconds);
/// Enters the next fixed step if one is due, else returns to the frame's time.
bool NextFixedStep();

} // namespace Clock
