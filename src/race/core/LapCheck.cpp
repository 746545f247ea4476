#include "race/core/LapCheck.h"

#include "core/FrameDistributor.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "kart/physics/RespawnPreventionAreas.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "progression/career/FtueCupController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/CheckpointManager.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/core/SceneReferences.h"
#include "race/core/ShortcutDef.h"
#include "services/billboards/BillboardAdController.h"

#include <algorithm>

namespace {

constexpr int splineInterval = 3;
/// How far from the line a kart is looked for at first, in metres.
constexpr float gridReach = 100;
constexpr std::string_view firstRaceTrack = "City_Speedway";

double LapClock() {
    return GameManager::IsOnline() ? GameHelper::Instance()->ServerTimeTcp() : Time::Now();
}

int LapCount() {
    return RaceController::Instance()->LapCount;
}

float SortKey(const Ref<LapCheck>& kart) {
    const float progress = kart && kart->IsRacer() ? kart->GetRaceProgress() : -infinity;
    return std::isnan(progress) ? -infinity : progress;
}

} // namespace

float LapCheck::LapDef::GetCurrentTime() const {
    return static_cast<float>(LapClock() - lapStart);
}

void LapCheck::Describe(Description<LapCheck>& d) {
    d.Field("splineMaxDistance", &LapCheck::splineMaxDistance);
}

int LapCheck::Compare(const Ref<LapCheck>& a, const Ref<LapCheck>& b) {
    const float first = SortKey(a), second = SortKey(b);
    return (first < second) - (first > second);
}

void LapCheck::OnCreate() {
    multiplayerCar = InChildren<MultiplayerCar>();
    physicsHelper = Get<KartPhysicsHelper>();
}

void LapCheck::OnStart() {
    if (const Ref<SceneReferences>& scene = SceneReferences::Instance()) {
        splineSampler = scene->defaultSplineSampler;
        shortcuts = scene->shortcuts;
        respawnPreventionAreas = scene->Get<RespawnPreventionAreas>();
    }
    if (!splineSampler)
        Log::Error("No Splinesampler in scene!!!!");
    // At once, since cameras, drivers and the first sort may ask before its turn comes.
    UpdateSpline();

    RaceController::OnRaceStart.Add(this, &LapCheck::OnRaceStart);
    GameHelper::OnPlayerDataChanged.Add(this, &LapCheck::OnPlayerDataChanged);
    FrameDistributor::Instance()->AddUpdateMethod(this, &LapCheck::UpdateSpline, splineInterval);
    isFirstFTUErace =
        FtueCupController::Instance()->IsFtueCupRace() && LevelManager::Instance()->SelectedLevelId() == firstRaceTrack;
}

void LapCheck::OnDestroy() {
    if (GameHelper::Instance())
        GameHelper::Instance()->ClearKartCache();
}

std::shared_ptr<Player> LapCheck::GetPlayer() const {
    return multiplayerCar ? multiplayerCar->GetPlayer() : nullptr;
}

bool LapCheck::IsMe() const {
    return multiplayerCar && multiplayerCar->IsMe();
}

bool LapCheck::IsLocal() const {
    return multiplayerCar && multiplayerCar->IsLocal();
}

bool LapCheck::IsRacer() const {
    return multiplayerCar && multiplayerCar->GetPlayer() && !multiplayerCar->GetPlayer()->IsGhost;
}

float LapCheck::GetRaceProgressT() const {
    return GetRaceProgress() / LapCount();
}

float LapCheck::GetDistanceToGoal() const {
    return splineLength * (LapCount() - GetRaceProgress());
}

float LapCheck::GetAIRubberbandMultiplier(float range) const {
    return Clamp(GetDistanceToPlayer() / range, -1.0f, 1.0f);
}

float LapCheck::GetRubberbandMultiplier(float range) const {
    return Clamp01((firstProgress - GetRaceProgress()) / range);
}

int LapCheck::GetCompletedLaps() const {
    const bool isCountedHere = multiplayerCar && (!multiplayerCar->GetPlayer() || multiplayerCar->IsLocal());
    return isCountedHere ? static_cast<int>(GetLaps().size()) : cachedCompletedLaps;
}

bool LapCheck::IsFinalLap() const {
    return GetCompletedLaps() == LapCount() - 1;
}

float LapCheck::GetTotalTime() const {
    float total = 0;
    for (const LapDef& lap : GetLaps())
        total += lap.GetLapTime();
    return total;
}

float LapCheck::GetCurrentTotalTime() const {
    return GetTotalTime() + (currentLap ? currentLap->GetCurrentTime() : 0);
}

void LapCheck::UpdatePosition(int newPosition) {
    if (newPosition == currentPosition)
        return;
    const int oldPosition = std::exchange(currentPosition, newPosition);
    const int gained = oldPosition - newPosition;
    OnPositionChanged.Raise(newPosition + 1, gained);
    if (!IsMe() || oldPosition < 0)
        return;
    if (gained > 0)
        ++overtakes;
    OnOwnPositionChanged.Raise(newPosition + 1, gained);
}

bool LapCheck::IsOnPodium() const {
    const auto isRacing = [](const std::shared_ptr<Player>& driver) { return !driver->IsGhost; };
    const auto racers = std::ranges::count_if(GameHelper::Instance()->GetCurrentRoomPlayers(), isRacing);
    return currentPosition >= 0 && currentPosition < std::min<std::ptrdiff_t>(3, racers - 1);
}

MySplineResult LapCheck::GetSplinePosition(float min, float max, Vec3 position) const {
    return splineSampler->Project(position, Clamp01(min < 0 ? min + 1 : min), Clamp01(max > 1 ? max - 1 : max));
}

MySplineResult LapCheck::GetRespawnResult() const {
    float otherPlace = 0;
    if (!respawnPreventionAreas || respawnPreventionAreas->CanSpawn(result.GetPercent(), otherPlace))
        return result;
    return splineSampler->Evaluate(otherPlace);
}

void LapCheck::UpdateSpline() {
    if (!splineSampler)
        return;
    float reach = splineMaxDistance;
    if (!std::exchange(splineInit, true)) {
        splineLength = splineSampler->SplineLength();
        Log::Info(fmt::format("spline length:{}", splineLength));
        reach = gridReach;
    }
    const Vec3 position = transform->Position();
    // Round the last place on the spline, not round the lap fraction: that may lie far outside 0 to 1.
    const float last = result.GetPercent();
    result = GetSplinePosition(last - reach / splineLength, last + reach / splineLength, position);
    FollowShortcut(position);

    // The checkpoints say which lap it is, so a kart on the other side of the line still belongs to that lap.
    previousValue = result.GetPercent();
    if (TargetCheckpoint == 1 && previousValue > 0.5f)
        previousValue -= 1;
    else if (TargetCheckpoint == 0 && previousValue < 0.5f)
        previousValue += 1;
}

void LapCheck::FollowShortcut(Vec3 position) {
    currentShortcut = nullptr;
    const auto shortcut =
        std::ranges::find_if(shortcuts, [&](const auto& each) { return each->Covers(previousValue); });
    if (shortcut == shortcuts.end())
        return;
    const MySplineResult nearest = (*shortcut)->sampler->Project(position);
    if (SquaredDistance(position, nearest.GetPosition()) >= SquaredDistance(position, result.GetPosition()))
        return;
    currentShortcut = *shortcut;
    result = splineSampler->Evaluate(currentShortcut->GetSplineProgress(nearest.GetPercent()));
}

void LapCheck::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase == Phase::Exit || (phase == Phase::Stay && other != enteredDuringReset) ||
        other->object->tag != "checkpoint")
        return;
    // Where a kart rolls during its reset doesn't count; the checkpoint does if the kart is put down inside it.
    const Ref<CameraFollowController>& camera = CameraFollowController::Instance();
    enteredDuringReset = IsMe() && camera && camera->isReseting ? other : nullptr;
    if (!enteredDuringReset)
        PassCheckpoint(other->object);
}

void LapCheck::PassCheckpoint(const Ref<SceneObject>& checkpoint) {
    const CheckpointManager& checkpoints = *CheckpointManager::Instance();
    const int nextTarget = checkpoints.CheckCheckpoint(checkpoint, TargetCheckpoint);
    if (isFirstFTUErace && IsMe() && RaceController::Instance()->raceState == RaceState::RACE)
        ReportFirstRace(nextTarget);

    if (nextTarget >= 0) {
        TargetCheckpoint = nextTarget;
        if (nextTarget == 1)
            OnStartLap();
        UpdateRaceProgress();
    } else if (checkpoints.IsFirstCheckpoint(checkpoint)) {
        OnPlayerCrossFinishLine.Raise(this);
    }
}

void LapCheck::ReportFirstRace(int nextTarget) {
    constexpr int lastLabel = 5, lapsReported = 2;
    if (nextTarget == 1)
        ++FTUElap;
    const int label = nextTarget == 0 ? lastLabel : std::max(nextTarget, 1);
    if (FTUElap == 2 && label == 1)
        FinishedFirstLap.Raise(GetCurrentTotalTime());
    if (FTUElap <= lapsReported)
        CrossedCheckpoint.Raise(fmt::format("{}.{}", FTUElap, label));
}

void LapCheck::OnRaceStart() {
    UpdateRaceProgress();
    OnStartLap();
}

void LapCheck::OnStartLap() {
    if (playerResult.finished)
        return;
    double start = LapClock();
    if (currentLap)
        OnLapEnd();
    else if (GameManager::IsOnline())
        start = GameHelper::Instance()->GetRoom()->DataNumber("startTime", start);
    positionOnLapStart = currentPosition;
    currentLap = LapDef{.lapStart = start};
    UpdateSpline();
}

void LapCheck::OnLapEnd() {
    currentLap->lapEnd = LapClock();
    playerResult.completedLaps.push_back(*currentLap);
    OnFinishedLap.Raise(this);
    CheckFinish();
    if (!IsMe())
        return;
    if (GetCompletedLaps() == LapCount())
        OnOwnPlayerFinished.Raise(this);
    else
        BillboardAdController::RequestBillboardAds();
}

void LapCheck::CheckFinish() {
    const RaceState state = RaceController::Instance()->raceState;
    const bool isRacing = state == RaceState::RACE || state == RaceState::WAITING_FOR_RESULTS;
    if (!isRacing || GetCompletedLaps() != LapCount())
        return;
    playerResult.totalTime = GetTotalTime();
    playerResult.finished = true;
    OnPlayerFinished.Raise(this);
}

void LapCheck::UpdateRaceProgress() {
    if (!IsLocal())
        return;
    Player& player = *GetPlayer();
    player.ClientData.Set("LapsCompleted", GetCompletedLaps());
    player.ClientData.Set("TargetCheckPoint", TargetCheckpoint);
    GameHelper::Instance()->SendDataOf(player);
}

void LapCheck::OnPlayerDataChanged(std::shared_ptr<Player> player) {
    if (player != GetPlayer() || player->IsLocal())
        return;
    TargetCheckpoint = player->DataInt("TargetCheckPoint", TargetCheckpoint);
    cachedCompletedLaps = player->DataInt("LapsCompleted", static_cast<int>(GetLaps().size()));
    // The word of a lap mostly comes before the shown kart is at the line, which then no longer counts. This device
    // needs a bot's laps all the same: it goes on from them if it becomes master.
    if (player->IsBot && currentLap && cachedCompletedLaps == std::ssize(GetLaps()) + 1)
        OnStartLap();
}
