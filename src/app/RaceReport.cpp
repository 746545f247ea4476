/*
 * Listens to the events of races and turns them into the race part of the report. The constructor
 * subscribes to them all; from then on states and weapon counts grow over the whole run, while the
 * results and the speed are replaced whenever a game finishes. AddTo only copies what has been
 * gathered, except for the goals, which it asks for at that moment.
 */
#include "app/RaceReport.h"

#include "engine/describe/Description.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/drops/WeaponIds.h"

namespace {

Json DescribeGoals(const CareerLevelDef& level) {
    const GoalStates earned = RaceGoalManager::Instance()->GetLastRaceGoals();
    Json goals = Json::List();
    // The index joins two lists: earned[medal] belongs to the level's goal at the same place. A
    // place without a goal is left out.
    for (std::size_t medal = 0; medal < earned.size(); ++medal)
        if (const Ref<CareerGoalDef> goal = level.Goals()[medal])
            goals.Append(Json::Object({{"goal", goal->GetText()}, {"earned", earned[medal]}}));
    return goals;
}

} // namespace

RaceReport::RaceReport() {
    RaceController::OnWaitingForPlayers.Add(this, &RaceReport::NoteState);
    RaceController::OnCountdownStart.Add(this, &RaceReport::NoteState);
    RaceController::OnRaceStart.Add(this, &RaceReport::OnRaceStart);
    LapCheck::OnOwnPlayerFinished.Add(this, [this](Ref<LapCheck>) { NoteState(); });
    RaceController::OnRaceEnd.Add(this, &RaceReport::NoteState);
    GameHelper::OnGameFinished.Add(this, &RaceReport::OnGameFinished);
    // Each known weapon starts with zeros, so one that was never used still shows up. Count relies
    // on this: it drops an id that has no entry.
    for (const std::string_view id : WeaponIds::all)
        weapons.Set(id, Json::Object({{"used", 0}, {"hits", 0}}));
    WeaponController::OnWeaponUsed.Add(this, [this](const std::string& id, bool) { Count(id, "used"); });
    DamageController::OnTakeDamage.Add(
        this, [this](std::uint32_t, std::uint32_t, const std::string& id) { Count(id, "hits"); });
}

void RaceReport::Count(std::string_view weaponID, std::string_view what) {
    if (Json* counts = weapons.Find(weaponID))
        counts->Set(what, counts->Get<int>(what) + 1);
}

void RaceReport::AddTo(Json& report) const {
    // No noted state means that there was no race, and the report then gets none of these keys.
    if (states.Size() == 0)
        return;
    report.Set("states", states);
    report.Set("results", results);
    if (GameManager::careerLevel)
        report.Set("goals", DescribeGoals(*GameManager::careerLevel));
    report.Set("weapons", weapons);
    report.Set("kartStepsPerSecond", RoundToInt(kartStepsPerSecond));
}

void RaceReport::NoteState() {
    const Json state = EnumName(RaceController::Instance()->raceState);
    // Several events can find the race in the same state; only a change from the last entry is
    // added, with the time it was first seen.
    if (states.Size() == 0 || states.Items().back()["state"] != state)
        states.Append(Json::Object({{"state", state}, {"at", Time::Now()}}));
}

void RaceReport::OnRaceStart() {
    NoteState();
    startTime = Time::Now();
    startClock = std::clock();
}

void RaceReport::OnGameFinished() {
    // Game time divided by the fixed step gives the steps of one kart. With 60 s, a step of 0.02
    // s, 8 karts and 12 s of processor time: 3000 * 8 / 12 = 2000.
    const double steps = (Time::Now() - startTime) / Time::FixedStep();
    const double seconds = static_cast<double>(std::clock() - startClock) / CLOCKS_PER_SEC;
    // If the clock shows no time spent, the earlier figure stays, since a division by zero would
    // make it useless.
    if (seconds > 0)
        kartStepsPerSecond = steps * static_cast<double>(GameHelper::Instance()->Karts().size()) / seconds;

    results = Json::List();
    for (const RaceResult& result : ResultsController::SortedResults)
        results.Append(Json::Object({{"place", result.Placement},
                                     {"name", result.Player->Username()},
                                     {"time", result.TotalTime},
                                     {"laps", Write(result.LapTimes)}}));
}
