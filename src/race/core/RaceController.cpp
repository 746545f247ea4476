#include "race/core/RaceController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/RoomKeys.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "race/results/ResultsController.h"
#include "race/ui/RaceIntroController.h"
#include "race/ui/UIController.h"
#include "services/ads/AdManager.h"
#include "ui/keys/KeyShortcut.h"
#include "ui/popups/PopupManager.h"
#include "weapons/pickups/BaseCollectable.h"

namespace {

constexpr const char* podiumCall = "PlayerEnterPodium";
/// A frame that hangs doesn't cost a challenge its time.
constexpr float longestClockStep = 0.033f;
constexpr int defaultOnlineLaps = 3;
/// The server waits half as long for the slowest device. If it is silent for longer, the connection is lost.
constexpr float longestWaitForPlayers = 30;

/// Pick-ups hang on the kart that took them until they come back, so they must leave it before it goes.
void ReleasePickUps(const SceneObject& kart) {
    for (const Ref<BaseCollectable>& item : kart.AllInChildren<BaseCollectable>(Inactive::Include)) {
        item->object->SetParent(nullptr);
        Log::Info("Moved item from destroyed kart: " + item->object->name);
    }
}

} // namespace

void RaceController::Describe(Description<RaceController>& d) {
    d.Field("LapCount", &RaceController::LapCount);
    d.Field("waitingForResultsTimeout", &RaceController::waitingForResultsTimeout);
}

std::string RaceController::Whereabouts() {
    const std::string scene = "Scene: " + Scenes::ActiveName();
    return Instance() ? scene + ", RaceState: " + EnumName(Instance()->raceState) : scene;
}

void RaceController::OnAwake() {
    if (PopupManager::Instance())
        PopupManager::Instance()->ClosePopup(true);
    AdManager::SetCanShowInterstitialAd(true);
    raceIntro = Scenes::FindFirst<RaceIntroController>();
    // A race that fails has none, and must not be judged by those of the last one.
    ResultsController::SortedResults.clear();

    LapCheck::OnPlayerFinished.Add(this, &RaceController::OnPlayerFinished);
    LapCheck::OnPlayerCrossFinishLine.Add(this, &RaceController::OnPlayerCrossFinishLine);
    GameHelper::OnPlayerDataChanged.Add(this, &RaceController::OnPlayerDataChanged);
    GameHelper::OnGameFinished.Add(this, &RaceController::EndRace);
    GameHelper::OnPlayerLeft.Add(this, &RaceController::OnPlayerLeft);
    // The start must not wait for bots whose master has left before it was ready.
    GameHelper::OnMasterChanged.Add(this, [this](const std::shared_ptr<Player>&) {
        if (isStarting)
            startHelper.SetReady();
    });
    GameHelper::Instance()->rpcHelper.Hook(this, &RaceController::PlayerEnterPodium, podiumCall);
    UIController::OnRaceFinishedButton.Add(this, &RaceController::PodiumButton);

    SetUpLaps();
    limit = static_cast<float>(Shared::sharedData().Settings.FinishTimeLimit);
}

void RaceController::SetUpLaps() {
    const GameType type = GameManager::gameType;
    if (type == GameType::MULTIPLAYER) {
        LapCount = GameHelper::Instance()->GetRoom()->DataInt(RoomKeys::lapCount, defaultOnlineLaps);
    } else if (IsCareerLevel(type)) {
        LapCount = GameManager::careerLevel->lapCount;
        ClearChallengeTimes(GameManager::careerLevel->startTime);
    } else if (type == GameType::SINGLE_PLAYER && SinglePlayerMenuController::settings) {
        LapCount = SinglePlayerMenuController::settings->lapCount;
    }
}

void RaceController::OnFrame() {
    if (isStarting)
        UpdateStart();
    if (raceState == RaceState::RACE)
        UpdateClock();
    if (raceState == RaceState::WAITING_FOR_RESULTS)
        UpdateWaitForResults();
}

bool RaceController::IsDriving() {
    const Ref<RaceController>& race = Instance();
    return race && (race->raceState == RaceState::STARTING || race->raceState == RaceState::RACE) &&
           FtueCupController::Instance()->IsFtueCustomizationDone() && !PopupManager::Instance()->IsPopupActive();
}

void RaceController::InitRace() {
    raceState = RaceState::WAITING_FOR_PLAYERS;
    ownFinishTime.reset();
    isStarting = true;
    // Before the intro, so that the race starts even if that fails.
    startHelper.Init();
    raceIntro->StartRaceIntro();
    if (GameManager::IsOnline())
        Start([this]() -> Routine {
            co_await Seconds(longestWaitForPlayers);
            if (isStarting && startHelper.StartAt() <= 0)
                GameHelper::Instance()->Disconnect(DisconnectReason::ERROR);
        });
}

void RaceController::UpdateStart() {
    startHelper.Update();
    if (!countdownStarted) {
        OnWaitingForPlayers.Raise();
        if (startHelper.CanStartCountdown()) {
            countdownStarted = true;
            raceIntro->SkipIntro(static_cast<float>(startHelper.TimeLeft()), false);
            raceState = RaceState::STARTING;
            OnCountdownStart.Raise();
        } else if (IsSkipPressed()) {
            raceIntro->WaitingForPlayers();
            startHelper.TrySkipIntro();
        }
    }
    if (startHelper.CanStartRace() && FtueCupController::Instance()->IsFtueCustomizationDone()) {
        StartRace();
        raceIntro->ForceGo();
    }
}

void RaceController::OnCustomizationDone() {
    startHelper.SetStartAt(startHelper.GetStartTime());
    raceIntro->SkipIntro(static_cast<float>(Shared::sharedData().Settings.Race.CountdownTime), true);
}

void RaceController::StartRace() {
    elapsedTime = 0;
    RaceFailed = false;
    isStarting = false;
    raceState = RaceState::RACE;
    OnRaceStart.Raise();
    GameManager::Instance()->StartEngines();
    User::Me()->CacheZestPassFreeTokens();
    UIController::Instance()->EnableResetOnStart();
}

void RaceController::UpdateClock() {
    // In any other race the clock keeps up on a slow device too, or it would show another time than the results.
    const bool isChallenge = IsChallenge(GameManager::gameType);
    elapsedTime += isChallenge ? Clamp(Time::Delta(), 0.0f, longestClockStep) : Time::Delta();
    if (isChallenge && GetChallengeTime() < 0) {
        GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
        EndRace();
        FailRace();
    }
}

void RaceController::UpdateWaitForResults() {
    if (ownFinishTime && Time::Now() - *ownFinishTime > waitingForResultsTimeout) {
        ownFinishTime.reset();
        PopupManager::Instance()->OpenPopup("RaceResultsTimeoutPopup");
    }
}

void RaceController::EndRace() {
    raceState = RaceState::FINISHED;
    OnRaceEnd.Raise();
}

void RaceController::FailRace() {
    RaceFailed = true;
    raceState = RaceState::FINISHED;
    OnRaceFailed.Raise();
}

void RaceController::AddChallengeTime(float count, GameType type) {
    if (type == GameType::DRIFT_CHALLENGE) {
        collectedTime += count * Time::FixedStep();
    } else if (type == GameType::CHALLENGE) {
        collectedTime += count;
        OnTimeAdded.Raise(count);
    }
}

void RaceController::ClearChallengeTimes(float startTime) {
    collectedTime = 0;
    challengeStartTime = startTime;
    elapsedTime = 0;
    Log::Info(fmt::format("setup career challenge: {}", startTime));
}

float RaceController::RaceTimeLeft() const {
    GameHelper& helper = *GameHelper::Instance();
    if (raceState != RaceState::RACE || firstFinishTime == 0 || helper.GetRoom()->HasPlayerFinished())
        return -1;
    return static_cast<float>(limit - (helper.ServerTimeTcp() - firstFinishTime));
}

void RaceController::SendTime(const LapCheck& lapCheck, std::optional<float> overrideTime) {
    Json lapTimes = Json::List();
    for (const LapCheck::LapDef& lap : lapCheck.GetLaps())
        lapTimes.Append(lap.GetLapTime());
    const std::shared_ptr<Player> player = lapCheck.GetPlayer();
    player->ClientData.Set(RoomKeys::totalTime,
                           overrideTime > 0.0f ? *overrideTime : lapCheck.GetPlayerResult().totalTime);
    player->ClientData.Set("LapTimes", std::move(lapTimes));
    if (GameManager::IsOnline())
        GameHelper::Instance()->SendDataOf(*player);
}

void RaceController::OnPlayerFinished(Ref<LapCheck> lapCheck) {
    if (!lapCheck->IsLocal())
        return;
    SendTime(*lapCheck);
    if (lapCheck->IsMe()) {
        raceState = RaceState::WAITING_FOR_RESULTS;
        ownFinishTime = Time::Now();
        UIController::Instance()->DisableUIOnEnd();
    }
}

void RaceController::OnPlayerCrossFinishLine(Ref<LapCheck> lapCheck) {
    if (lapCheck->IsMe())
        HasPlayerCrossedStartLine = true;
}

// Once somebody has finished, the race may be ended at any moment: all who are driven here tell their laps so far.
void RaceController::OnPlayerDataChanged(std::shared_ptr<Player> player) {
    const std::shared_ptr<Room> room = GameHelper::Instance()->GetRoom();
    if (!room->HasPlayerFinished(*player))
        return;
    if (firstFinishTime == 0)
        firstFinishTime = GameHelper::Instance()->ServerTimeTcp();
    for (const std::shared_ptr<Player>& member : room->Clients)
        if (member->IsLocal() && member->Kart() && member->DataNumber(RoomKeys::totalTime, -1) < 0)
            SendTime(*member->Kart()->Get<LapCheck>());
}

void RaceController::OnPlayerLeft(std::shared_ptr<Player> player) {
    const Ref<SceneObject> kart = player->Kart();
    if (!kart)
        return;
    ReleasePickUps(*kart);
    kart->Destroy();
}

void RaceController::PodiumButton() {
    GameHelper::Instance()->Send(RPCHelper::CreateRPC(podiumCall, {std::int32_t{User::Me()->Id}}));
}

void RaceController::PlayerEnterPodium(const RPCHelper::Arguments& arguments) {
    const std::int32_t* userId = arguments.empty() ? nullptr : arguments.front().As<std::int32_t>();
    if (!userId)
        return;
    for (const Ref<MultiplayerCar>& car : GameManager::Instance()->MultiplayerCars()) {
        // Anybody can send any id, and nobody may take a kart out of the race that is driven here.
        if (const std::shared_ptr<User>& user = car->GetPlayer()->User;
            user && user->Id == *userId && !car->IsLocal()) {
            ReleasePickUps(*car->object);
            car->DisableKart();
            return;
        }
    }
}
