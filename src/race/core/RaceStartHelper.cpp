#include "race/core/RaceStartHelper.h"

#include "backend/data/Shared.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "net/transport/PingData.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"

namespace {

GameHelper& Helper() {
    return *GameHelper::Instance();
}

const BackendRaceSettings& Timing() {
    return Shared::sharedData().Settings.Race;
}

} // namespace

void RaceStartHelper::Init() {
    inited = true;
    SetReady();
    canStartCountdown = false;
    SetStartAt(GetStartTime() + Timing().IntroTime);
}

void RaceStartHelper::Update() {
    if (!inited || StartAt() <= 0)
        return;
    if (!canStartCountdown)
        canStartCountdown = TimeLeft() <= Timing().CountdownTime;
    else if (!canStartRace)
        canStartRace = FtueCupController::Instance()->IsFtueCustomizationDone() && TimeLeft() <= 0;
}

void RaceStartHelper::TrySkipIntro() {
    if (skipped || canStartCountdown || canStartRace)
        return;
    if (!GameManager::IsOnline()) {
        canStartCountdown = true;
        SetStartAt(GetStartTime());
    }
    skipped = true;
}

double RaceStartHelper::StartAt() const {
    const double startTime = Helper().GetRoom()->DataNumber("startTime", 0);
    return HasAllPlayersSkipped() && SkipStartAt() > 0 ? std::min(SkipStartAt(), startTime) : startTime;
}

void RaceStartHelper::SetStartAt(double time) {
    if (!GameManager::IsOnline())
        Helper().UpdateRoomData("startTime", time);
}

double RaceStartHelper::SkipStartAt() const {
    return Helper().GetRoom()->DataNumber("startTimeSkip", 0);
}

void RaceStartHelper::SetSkipStartAt(double time) {
    if (Helper().GetPlayer()->IsMaster())
        Helper().UpdateRoomData("startTimeSkip", time);
    else
        Log::Error("Cannot set startTimeSkip because not master");
}

double RaceStartHelper::TimeLeft() const {
    return StartAt() - Helper().ServerTimeTcp();
}

void RaceStartHelper::SetReady() {
    for (const std::shared_ptr<Player>& member : std::vector(Helper().GetCurrentRoomPlayers())) {
        if (member->IsMe)
            Helper().UpdateClientData(RoomKeys::isReady, true);
        else if (member->IsLocal())
            member->ClientData.Set(RoomKeys::isReady, true);
    }
    Helper().UpdateBotData();
}

bool RaceStartHelper::IsAllPlayersReady() const {
    return !GameManager::IsOnline() || Helper().GetRoom()->CheckBooleanOnPlayers(RoomKeys::isReady);
}

bool RaceStartHelper::HasAllPlayersSkipped() const {
    return GameManager::IsOnline() && Helper().GetRoom()->CheckBooleanOnPlayers("skipIntro");
}

double RaceStartHelper::GetStartTime() const {
    const PingData* ping = Extensions::GetPing(&Helper().netClient);
    return Helper().ServerTimeTcp() + Timing().CountdownTime + (ping ? 2 * ping->Latency() : 0);
}
