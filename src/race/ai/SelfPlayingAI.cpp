#include "race/ai/SelfPlayingAI.h"

#include "backend/client/OnlineChecker.h"
#include "core/Menus.h"
#include "engine/render/Debug.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "net/servers/ServerHelper.h"
#include "race/ai/KartAIController.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "ui/menu/MenuStateController.h"

void SelfPlayingAI::OnCreate() {
    object->SurviveLoads();
    RaceController::OnRaceStart.Add(this, &SelfPlayingAI::OnRaceStart);
    RaceController::OnRaceEnd.Add(this, &SelfPlayingAI::OnRaceEnd);
    MatchmakingHelper::OnAllPlayersJoined.Add(
        this, [this](const MatchmakingResult&) { mmTimelimitReached += MatchmakingHelper::HasTimelimitReached(); });
    LevelManager::OnLevelLoaded.Add(this, [this] { sceneLoadedAt = Time::Now(); });
}

void SelfPlayingAI::OnFrame() {
    constexpr double timeInMenu = 5;
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (!menu || Time::Now() - sceneLoadedAt < timeInMenu || menu->IsChanging() ||
        menu->IsMenuStateOpen(Menus::matchmaking))
        return;
    if (OnlineChecker::IsBackendConnected() && ServerHelper::Instance()->BestServer()) {
        Log::Error("Open matchmaking menu");
        MenuStateController::OpenMenu(Menus::matchmaking);
    }
}

void SelfPlayingAI::OnDrawDebug() {
    Debug::Label({20, 330}, fmt::format("Race starts: {}", raceStarts), Color::red);
    Debug::Label({20, 300}, fmt::format("Matchmaking timelimit reached: {}", mmTimelimitReached), Color::red);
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
