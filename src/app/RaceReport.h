#pragma once

#include "engine/base/Ref.h"
#include "engine/documents/Json.h"

#include <ctime>

/// Notes for `--report` how the races of a run went.
class RaceReport : public Linked {
public:
    RaceReport();

    /// "states" and "weapons" of all races, and of the last that ended "results" and "kartStepsPerSecond".
    /// Nothing without a race.
    void AddTo(Json& report) const;

private:
    void NoteState();
    void OnRaceStart();
    void OnGameFinished();
    void Count(std::string_view weaponID, std::string_view what);

    Json states = Json::List();
    Json results = Json::List();
    /// For each id: the presses of karts that are driven here, and the hits that took effect.
    Json weapons = Json::Object();
    double startTime = 0;
    /// The processor's time, which a busy machine doesn't stretch.
    std::clock_t startClock = 0;
    double kartStepsPerSecond = 0;
};
