/*
 * Fills the goal rows of a career level and lights their medals. During the race the late frame
 * polls the rows and lights a medal once its count is full; at the finish and on the results
 * screen a routine lights what RaceGoalManager has judged instead. Rows remember their last count
 * and whether they are lit, so repeated calls change nothing.
 */
#include "race/goals/RaceGoalDisplay.h"

#include "core/widgets/FlyIn.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "net/transport/NetUtils.h"
#include "presentation/sound/SoundManager.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "race/goals/RaceGoalManager.h"
#include "race/ui/UIController.h"

#include <algorithm>

void RaceGoalRow::Describe(Description<RaceGoalRow>& d) {
    d.Field("medal", &RaceGoalRow::medal, Mark::Required);
    d.Field("label", &RaceGoalRow::label, Mark::Required);
    d.Field("count", &RaceGoalRow::count, Mark::Required);
    d.Field("unlitColor", &RaceGoalRow::unlitColor);
}

void RaceGoalRow::SetGoal(Ref<CareerGoalDef> shown) {
    goal = std::move(shown);
    object->SetActive(bool(goal));
    label->SetText(goal ? goal->GetText() : "");
    medal->SetColor(unlitColor);
}

/// The ghost may be out of sight, or not have appeared yet.
void RaceGoalRow::ShowTimeToBeat() {
    // The ghost's time is written once. This runs every frame of a race, and a text that is
    // already there ends it early.
    if (!count->GetText().empty())
        return;
    if (const std::optional<float> time = RaceGoalManager::Instance()->GetGhostTime())
        count->SetText(NetUtils::HumanTime(*time));
}

bool RaceGoalRow::ShowCount() {
    if (goal && goal->goalType == CareerGoalType::GHOST)
        ShowTimeToBeat();
    const std::optional<int> progress = goal ? RaceGoalManager::Instance()->GetGoalProgress(*goal) : std::nullopt;
    if (!progress)
        return false;
    // Progress may pass what is required: 7 of 5 shows as 5/5, and the equality at the end still
    // reports a full count.
    const int counted = std::min(*progress, goal->requiredValue);
    // shownCount starts at -1, so a count of 0 is written too; afterwards only a change touches
    // the text.
    if (std::exchange(shownCount, counted) != counted)
        count->SetText(fmt::format("{}/{}", counted, goal->requiredValue));
    return counted == goal->requiredValue;
}

void RaceGoalRow::LightMedal() {
    // A full count calls this every frame, but the medal pulses only the first time.
    if (std::exchange(isLit, true))
        return;
    medal->SetColor(Color::white);
    Pulse(medal->object);
}

void RaceGoalDisplay::Describe(Description<RaceGoalDisplay>& d) {
    d.Field("board", &RaceGoalDisplay::board, Mark::Required);
    d.Field("moment", &RaceGoalDisplay::moment);
    d.Field("rows", &RaceGoalDisplay::rows);
    d.Field("passedRoot", &RaceGoalDisplay::passedRoot);
    d.Field("failedRoot", &RaceGoalDisplay::failedRoot);
}

void RaceGoalDisplay::OnStart() {
    const Ref<CareerLevelDef> level = GameManager::careerLevel;
    if (!level || FtueCupController::Instance()->IsFtueCupRace()) {
        SetEnabled(false);
        return;
    }
    // Row order is goal order, race goal first. The scene must supply a row for each goal, since
    // at() throws otherwise.
    for (std::size_t medal = 0; medal < CareerLevelDef::goalCount; ++medal)
        rows.at(medal)->SetGoal(level->Goals()[medal]);

    if (moment == Moment::Race) {
        board->SetActive(true);
    } else if (moment == Moment::Results) {
        Start(ShowVerdict());
    } else {
        RaceController::OnRaceEnd.Add(this, [this] { Start(ShowVerdict()); });
        UIController::OnRaceFinishedButton.Add(this, [this] { object->SetActive(false); });
    }
}

void RaceGoalDisplay::OnLateFrame() {
    if (moment != Moment::Race)
        return;
    for (const Ref<RaceGoalRow>& row : rows)
        if (row->ShowCount())
            row->LightMedal();
}

Routine RaceGoalDisplay::ShowVerdict() {
    constexpr float secondsForEachMedal = 0.45f;
    // The race is judged by another listener to its end.
    co_await NextFrame();
    const GoalStates earned = RaceGoalManager::Instance()->GetLastRaceGoals();
    if (moment == Moment::Finish) {
        passedRoot->SetActive(earned[0]);
        failedRoot->SetActive(!earned[0]);
    }
    // The returned fullness is ignored here: an extra goal may stand at 5/5 and stay unlit because
    // the race goal was missed.
    for (const Ref<RaceGoalRow>& row : rows)
        row->ShowCount();
    board->SetActive(true);

    for (std::size_t medal = 0; medal < earned.size(); ++medal) {
        if (!earned[medal])
            continue;
        if (moment == Moment::Finish) {
            // The wait comes before each earned medal, so three of them light after 0.45, 0.9 and
            // 1.35 seconds. On the results screen they light together.
            co_await Seconds(secondsForEachMedal);
            SoundManager::PlaySound2D("COIN_COLLECT");
        }
        rows[medal]->LightMedal();
    }
}
