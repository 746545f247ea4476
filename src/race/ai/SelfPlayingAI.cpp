#include "race/ai/SelfPlayingAI.h"

#include "net/game/GameHelper.h"
#include "race/ai/KartAIController.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"

void SelfPlayingAI::OnCreate() {
    object->SurviveLoads();
    RaceController::OnRaceStart.Add(this, &SelfPlayingAI::OnRaceStart);
    RaceController::OnRaceEnd.Add(this, &SelfPlayingAI::OnRaceEnd);
}

void SelfPlayingAI::OnRaceStart() {
    Log::Info(fmt::format("Race starts: {}", ++raceStarts));
    const Ref<KartAIController> driver = GameHelper::Instance()->GetPlayer()->Kart()->Get<KartAIController>();
    driver->SetAIDef(nullptr);
    driver->ActivateAI(true);
}

void SelfPlayingAI::OnRaceEnd() {
    LevelManager::Instance()->LoadMenu();
    GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
}
