/*
 * Writes the current lap over the number of laps whenever a lap ends. Laps come from LapCheck for
 * the player's own kart, and in a GHOST game from GhostPlayer as well.
 */
#include "race/ui/LapDisplayController.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/ghosts/GhostPlayer.h"

#include <fmt/format.h>

void LapDisplayController::Describe(Description<LapDisplayController>& d) {
    d.Field("lapCount", &LapDisplayController::lapCount, Mark::Required);
}

void LapDisplayController::OnStart() {
    if (GameManager::gameType == GameType::GHOST)
        GhostPlayer::OnFinishedLap.Add(this, &LapDisplayController::ShowLap);
    LapCheck::OnFinishedLap.Add(this, &LapDisplayController::OnLapCompleted);
    ShowLap(1);
}

void LapDisplayController::OnLapCompleted(const Ref<LapCheck>& sender) {
    if (sender->IsMe())
        ShowLap(sender->GetCompletedLaps() + 1);
}

void LapDisplayController::ShowLap(int lap) {
    const int laps = RaceController::Instance()->LapCount;
    // After the last of 3 laps the caller passes 3 + 1 = 4; the clamp keeps the text at 3/3.
    lapCount->SetText(fmt::format("{}/{}", Clamp(lap, 1, laps), laps));
}
