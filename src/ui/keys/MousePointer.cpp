#include "ui/keys/MousePointer.h"

#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "race/core/RaceController.h"

void MousePointer::OnLateFrame() {
    constexpr double restTime = 1.5;
    const Pointer mouse = Input::Primary();
    if (std::exchange(lastPlace, mouse.position) != mouse.position || mouse.held || !RaceController::IsDriving())
        shownUntil = Time::RealNow() + restTime;
    Screen::ShowPointer(Time::RealNow() < shownUntil);
}
