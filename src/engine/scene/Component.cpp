/*
 * Hands a component's switching, destruction and routines on to Life and Routines, and holds back
 * calls that would change nothing.
 */
#include "engine/scene/Component.h"

#include "engine/base/Log.h"
#include "engine/scene/Life.h"
#include "engine/time/Routines.h"

void Component::SetEnabled(bool on) {
    if (on != switchedOn)
        Life::SetEnabled(*this, on);
}

// A component without an object counts as destroyed.
bool Component::IsDestroyed() const {
    return life.destroyed || !object || object->IsDestroyed();
}

void Component::Destroy() {
    Life::Destroy(*this);
}

void Component::DestroyNow() {
    Life::Release(*this);
}

RoutineHandle Component::Start(Routine routine) {
    if (!Life::IsOnLivingObject(*this)) {
        Log::Error(fmt::format("{} can't start a routine: its object \"{}\" is not active", Type().name,
                               object ? object->Path() : ""));
        return {};
    }
    // Set before the call, because the routine already runs up to its first wait inside it and may
    // call StopAll, which does nothing without this mark.
    life.hadRoutines = true;
    return Routines::Start(std::move(routine), this);
}

void Component::StopAll() {
    if (std::exchange(life.hadRoutines, false))
        Routines::StopAllOf(*this);
}

void Component::LogCaught(const char* callbackName) const {
    Log::CaughtException(fmt::format("{} of {} on \"{}\"", callbackName, Type().name, object ? object->Path() : ""));
}
