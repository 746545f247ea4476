#pragma once

#include "engine/time/Routine.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameType.h"

struct Options;

/// Does what the options say about racing: starts a race as the menu would, and lets the computer drive.
class CommandLineRace : public Linked {
public:
    /// The game must have begun.
    explicit CommandLineRace(const Options& options);

    /// False, with a line in the log, if the race that is asked for can't be started.
    bool Start();
    /// No online race came about.
    bool HasFailed() const { return hasFailed; }

private:
    bool StartLevel(int levelID);
    bool StartRaceOf(GameType type);
    Routine FindMatch();
    void Fail(std::string_view why);
    void AnswerLessons();
    void HoldThrottle(float throttle, bool isHeld);
    static Routine WatchToTheEnd(bool endsProgram);

    const Options& options;
    std::optional<Autopilot> autopilot;
    bool hasFailed = false;
};
