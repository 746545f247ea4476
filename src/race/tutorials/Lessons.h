#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

#include <utility>

class Collider;

/// Which race of the first cup teaches what, as `FtueCupController::GetFtueCupRaceIndex` counts them.
namespace LessonRace {

inline constexpr int steeringAndWeapon = 0;
inline constexpr int startAndDrift = 1;
inline constexpr int lightning = 2;

} // namespace LessonRace

/// Tells of a lesson once in a run of the program, however often its race is driven.
class LessonEvent : public Event<> {
public:
    void RaiseOnce() {
        if (!std::exchange(wasSent, true))
            Raise();
    }

private:
    bool wasSent = false;
};

bool IsOfOwnKart(const Collider& collider);
