#pragma once

#include "engine/time/Routine.h"

class Component;

/// Keeps all started routines and resumes them in the order of their starting. The game starts routines through
/// `Component::Start` and `Program::Start`.
namespace Routines {

/// Runs `routine` up to its first wait. Without an `owner` it belongs to the program.
RoutineHandle Start(Routine routine, Component* owner);
void StopAllOf(const Component& owner);
void StopAll();
void ResumeDue();
void ResumeAtEndOfFrame();

} // namespace Routines
