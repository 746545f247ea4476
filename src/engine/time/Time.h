#pragma once

#include "engine/time/DateTime.h"

/// The clocks, in seconds since the program began.
namespace Time {

/// Game seconds in a real second. At 0 there are no fixed steps. It outlives scenes.
inline float scale = 1;

/// Game time: the frame's, or inside a fixed step the step's.
double Now();
/// Game time since the last frame, or inside a fixed step the step's length.
float Delta();
double RealNow();
float RealDelta();
float FixedStep();
/// The game time of the latest fixed step.
double LastStep();
/// How far the frame lies between the latest fixed step and the next, from 0 to 1.
float StepFraction();
int Frame();

DateTime UtcNow();
/// For tests: the calendar goes on from `now`, by the real time of the frames.
void SetUtcNow(DateTime now);

} // namespace Time
