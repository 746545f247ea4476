#include "race/results/ResultsController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/actions/ActionHandler.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "net/room/RoomKeys.h"
#include "race/camera/CameraFollowController.h"
#include "race/camera/ResultsCameraController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/SceneReferences.h"
#include "race/results/RaceEndDisplayController.h"
#include "race/results/ResultItemHelper.h"
#include "race/results/ResultNameHelper.h"
#include "race/results/ResultsEmotes.h"
#include "race/results/ResultsPodium.h"
#include "race/ui/UIController.h"
#include "social/profile/DriverName.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

using enum Tessaly::EasingType;

namespace {

constexpr Vec3 rowOffScreen{1500, 0, 0};

std::optional<std::size_t> OwnIndex() {
    const std::vector<RaceResult>& results = ResultsController::SortedResults;
    const auto own = std::ranges::find_if(results, [](const RaceResult& result) { return result.Player->IsMe; });
    return own == results.end() ? std::nullopt : std::optional<std::size_t>(own - results.begin());
}

void KeepBestTime() {
    const std::vector<RaceResult>& results = ResultsController::SortedResults;
    const std::optional<std::size_t> own = OwnIndex();
    if (!own || !results[*own].HasFinished())
        return;
    const float time = results[*own].TotalTime;
    const std::string track = LevelManager::Instance()->SelectedLevelId();
    const std::string kart = KartManager::Instance()->GetSelectedKart()->kartID;

    std::vector<BackendHighscore>& scores = User::Me()->Highscores;
    BackendHighscore* best = nullptr;
    for (BackendHighscore& score : scores)
        if (score.Leaderboard == track && score.Filter == kart && (!best || score.Score < best->Score))
            best = &score;
    if (best) {
        best->Score = std::min(best->Score, time);
        return;
    }
    scores.push_back({.Leaderboard = track, .Score = time, .Filter = kart});
    Backend::SaveLocalUser();
}

// The race scene stays open under the podium, but its camera and display have done their work.
void PutRaceViewAway() {
    CameraFollowController::Instance()->object->SetActive(false);
    UIController::Instance()->object->SetActive(false);
}

} // namespace

void ResultsController::Describe(Description<ResultsController>& d) {
    d.Field("resultsCamera", &ResultsController::resultsCamera);
    d.Field("podium", &ResultsController::podium);
    d.Field("emotes", &ResultsController::emotes);
    d.Field("environment", &ResultsController::environment);
    d.Field("rotationReference", &ResultsController::rotationReference);
    d.Field("resultItemPrefab", &ResultsController::resultItemPrefab);
    d.Field("resultRoot", &ResultsController::resultRoot);
    d.Field("resultCanvasGroup", &ResultsController::resultCanvasGroup);
    d.Field("collapseImage", &ResultsController::collapseImage);
    d.Field("collapseScrollSpeed", &ResultsController::collapseScrollSpeed);
    d.Field("continueButton", &ResultsController::continueButton);
    d.Field("raceAgainButton", &ResultsController::raceAgainButton);
    d.Field("loadingIndicator", &ResultsController::loadingIndicator);
    d.Field("gameIDField", &ResultsController::gameIDField);
    d.Method("Collapse", &ResultsController::Collapse);
    d.Method("OnContinueButton", &ResultsController::OnContinueButton);
    d.Method("OnRaceAgainButton", &ResultsController::OnRaceAgainButton);
}

void ResultsController::SetResults() {
    SortedResults = RaceResult::Standings(*GameHelper::Instance()->GetRoom());
}

int ResultsController::GetLatestPlayerPlacement() {
    const std::optional<std::size_t> own = OwnIndex();
    return own ? SortedResults[*own].Placement : 6;
}

void ResultsController::OnCreate() {
    instance = this;
}

void ResultsController::OnStart() {
    resultContentRectOffset = {resultRoot->OffsetMin().y, resultRoot->OffsetMax().y};
    resultCanvasGroup->alpha = 0;
    raceAgainButton->SetActive(RaceEndDisplayController::MayRestart());
    ResultsCameraController::PathingFinished.Add(this, &ResultsController::CameraPathingFinished);

    PutRaceViewAway();
    LoadResults();
    Start(FillPodium());
    MoveToPodiumLocation();
    ShowGameID();
    resultsCamera->InitPathing();
}

void ResultsController::Collapse() {
    collapseRoutine.Stop();
    collapseRoutine = Start(Slide());
}

void ResultsController::OnContinueButton() {
    if (std::exchange(continueButtonPressed, true))
        return;
    if (!CustomRaceHelper::IsCustomRace)
        GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);

    if (GameManager::IsOnline() && !Backend::HasLoggedIn()) {
        continueButton->SetActive(false);
        loadingIndicator->SetActive(true);
        Backend::OnLogin.Add(this, &ResultsController::OnLogin);
        return;
    }
    if (GameManager::gameType == GameType::TIME_TRIAL)
        KeepBestTime();
    LevelManager::Instance()->LoadMenu();
}

void ResultsController::OnRaceAgainButton() {
    if (std::exchange(continueButtonPressed, true))
        return;
    if (GameManager::gameType == GameType::TIME_TRIAL)
        KeepBestTime();
    UIController::OnRestartButton.Raise();
}

void ResultsController::LoadResults() {
    OnLoadResults.Raise();
    for (const RaceResult& result : SortedResults) {
        const Ref<ResultItemHelper> row = CreateFrom(resultItemPrefab, resultRoot->object);
        row->SetData(result);
        row->moveRoot->SetAnchoredPosition(rowOffScreen.XY());
        resultItems.push_back(row);
        emotes->AddDriver(result.Player, row);
    }
    namePlates.resize(resultItems.size());
}

// Dressing a driver takes a whole frame. The loading picture still fades out, and hides that they come one by one.
Routine ResultsController::FillPodium() {
    const std::vector<RaceResult> results = SortedResults;
    for (std::size_t place = 0; place < results.size(); ++place) {
        co_await NextFrame();
        Guarded("SpawnCharacter", [&] {
            namePlates[place] = podium->SpawnCharacter(place, results[place].Player);
            emotes->GivePlate(place, namePlates[place]);
        });
    }
    podium->AllowGestures();
    co_await NextFrame();
    if (!results.empty())
        Guarded("SpawnCar", [&] { podium->SpawnCar(*results.front().Player); });
}

void ResultsController::MoveToPodiumLocation() {
    const Ref<Transform>& location = SceneReferences::Instance()->podiumLocation;
    if (!location)
        return;
    // About the vertical only: the shortest turn between opposite directions could stand the podium on its head.
    podiumRotation = {0, location->Euler().y - rotationReference->Euler().y, 0};
    transform->SetPose(location->Position(), Quat::FromEuler(podiumRotation) * transform->Rotation());
}

void ResultsController::ShowGameID() {
    const Json& id = GameHelper::Instance()->GetRoom()->RoomData[RoomKeys::gameId];
    const std::string text = id.IsText() ? id.AsText() : id.Text();
    gameIDField->SetText(id.IsNull() || text.size() < 2 ? "" : " ID: " + text);
}

void ResultsController::CameraPathingFinished() {
    emotes->Begin();
    if (LevelManager::Instance()->IsFtueLevel())
        AskForName();
    else
        ShowScores();
}

void ResultsController::AskForName() {
    const auto show = [self = Ref(this)](const std::string& name) {
        if (self)
            self->ShowOwnName(name);
    };
    DriverName::Ask(User::Me()->Username, show, [self = Ref(this)] {
        if (self)
            self->ShowScores();
    });
    NamePopUpShown.Raise();
}

void ResultsController::ShowOwnName(const std::string& name) {
    const std::optional<std::size_t> own = OwnIndex();
    if (!own)
        return;
    resultItems.at(*own)->name->SetText(name);
    if (const Ref<ResultNameHelper>& plate = namePlates.at(*own))
        plate->RefreshNameInFtue(name);
}

void ResultsController::ShowScores() {
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(resultCanvasGroup->object, 1, 1, SINE_IN);
    actions.ScaleTo(resultCanvasGroup->object, Vec3::one * 1.2f, Vec3::one, 1, SINE_IN_OUT);

    float delay = 1;
    for (const Ref<ResultItemHelper>& row : resultItems) {
        actions.Delay(delay)->MoveTo(row->moveRoot->object, rowOffScreen, Vec3::zero, 0.4f, SINE_OUT);
        delay += 0.25f;
    }
}

Routine ResultsController::Slide() {
    // Small screens have more units than pixels.
    const float away = std::max(static_cast<float>(Screen::Height()), Screen::Height() * Canvas::UnitsPerPixel());
    const Vec2 from{resultRoot->OffsetMin().y, resultRoot->OffsetMax().y};
    const Vec2 to = isCollapsed ? resultContentRectOffset : resultContentRectOffset - Vec2::one * away;
    const float seconds = std::abs(to.x - from.x) / away / collapseScrollSpeed;
    isCollapsed = !isCollapsed;
    collapseImage->SetLocalScale(Scale(collapseImage->LocalScale(), {1, -1, 1}));

    for (float elapsed = 0;; elapsed += Time::Delta()) {
        const float share = elapsed < seconds ? elapsed / seconds : 1;
        const Vec2 offsets = Lerp(from, to, share);
        resultRoot->SetOffsets({resultRoot->OffsetMin().x, offsets.x}, {resultRoot->OffsetMax().x, offsets.y});
        podium->SetNameAlpha(isCollapsed ? share : 1 - share);
        if (share == 1)
            co_return;
        co_await NextFrame();
    }
}

void ResultsController::OnLogin(bool success) {
    if (!success)
        return;
    Backend::OnLogin.Remove(this, &ResultsController::OnLogin);
    LevelManager::Instance()->LoadMenu();
}
