/*
 * Writes the race clock to a label a few times per second instead of in each frame. A timer
 * gathers frame time, and once it reaches the interval the label gets the challenge time or the
 * elapsed time.
 */
#include "race/ui/TimeDisplayController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"

void TimeDisplayController::Describe(Description<TimeDisplayController>& d) {
    d.Field("updatesPerSecond", &TimeDisplayController::updatesPerSecond);
}

void TimeDisplayController::OnStart() {
    timeLabel = InChildren<Text>();
    // So that several clocks don't all change in the same frame.
    updateTimer = Random::looks.Float(0, 1 / updatesPerSecond);
}

void TimeDisplayController::OnLateFrame() {
    updateTimer += Time::Delta();
    // At 10 updates per second the interval is 0.1 seconds; the rate has to be above zero.
    if (updateTimer < 1 / updatesPerSecond)
        return;
    updateTimer = 0;

    const RaceController& race = *RaceController::Instance();
    timeLabel->SetText(
        NetUtils::HumanTime(IsChallenge(GameManager::gameType) ? race.GetChallengeTime() : race.GetElapsedTime()));
}
