#pragma once

#include "engine/base/Ref.h"
#include "engine/documents/Json.h"

#include <ctime>

/// Notes for `--report` how the races of a run went.
class RaceReport : public Linked {
public:
    RaceReport();

    /// "states" of all races, and of the last that ended "results" and "kartStepsPerSecond". Nothing without a race.
    void AddTo(Json& report) const;

private:
    void NoteState();
    void OnRaceStart();
    void OnGameFinished();

    Json states = Json::List();
    Json results = Json::List();
    double startTime = 0;
    /// The processor's time, which a busy machine doesn't stretch.
    std::clock_t startClock = 0;
    double kartStepsPerSecond = 0;
};
