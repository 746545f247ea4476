/*
 * Runs the popup of one leaderboard entry. Watching and racing both go through `FetchGhost`, which
 * asks for the entry's metadata, checks that its ghost can be played and then runs the step that
 * the button chose. Between request and answer the popup may close or get another entry, so the
 * callback checks for both before it touches anything.
 */
#include "race/ghosts/GhostPopupHelper.h"

#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/ghosts/GhostData.h"
#include "social/leaderboards/HighscoreItem.h"
#include "social/profile/ProfileMenuController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

/// Empty if the ghost can't be played here.
Ref<TrackDef> TrackOf(const HighscoreItem& entry) {
    // Both the parsing of the text and the reading of the ghost can throw. Either failure becomes
    // an empty track, which the caller handles like a failed request.
    try {
        const GhostData ghost = GhostDataProcessor::ParseJSON(Json::ParseOrThrow(entry.Metadata));
        return LevelManager::Instance()->GetLevel(ghost.trackName);
    } catch (const JsonError& error) {
        Log::Warning(fmt::format("The ghost of score {} is broken: {}", entry.Id, error.what()));
        return {};
    }
}

} // namespace

void GhostPopupHelper::Describe(Description<GhostPopupHelper>& d) {
    d.Field("watchButton", &GhostPopupHelper::watchButton, Mark::Required);
    d.Field("raceButton", &GhostPopupHelper::raceButton, Mark::Required);
    d.Field("profileButton", &GhostPopupHelper::profileButton, Mark::Required);
    d.Method("OnProfileButton", &GhostPopupHelper::OnProfileButton);
    d.Method("OnWatchButton", &GhostPopupHelper::OnWatchButton);
    d.Method("OnRaceButton", &GhostPopupHelper::OnRaceButton);
}

void GhostPopupHelper::SetData(std::shared_ptr<HighscoreItem> entry) {
    leaderboardData = std::move(entry);
    // `OnDisable` leaves this set, so a popup that is shown again would otherwise ignore its
    // answers.
    cancelRequest = false;
    ToggleButtons(true);
    // Nobody stands behind a ghost that comes with the game.
    profileButton->object->SetActive(leaderboardData->User && leaderboardData->User->Id > 0);
}

void GhostPopupHelper::ToggleButtons(bool interactable) {
    watchButton->SetInteractable(interactable);
    raceButton->SetInteractable(interactable);
    profileButton->SetInteractable(interactable);
}

void GhostPopupHelper::OnWatchButton() {
    Get<PopupController>()
        ->SetHeader(Texts::Of("POPUP_TITLE_LOADING"))
        .SetContentText(Texts::Of("POPUP_GHOST_LOADING"));
    FetchGhost([](const TrackDef& track) {
        MenuStateController::nextStart = Menus::timeTrial;
        LevelManager::Instance()->Load(track.trackID, GameType::GHOST);
    });
}

void GhostPopupHelper::OnRaceButton() {
    FetchGhost([](const TrackDef& track) {
        LevelManager::Instance()->SelectLevel(track);
        MenuStateController::OpenMenu("START_TIME_TRIAL");
    });
}

// Reads `User` unchecked, and relies on `SetData` having hidden the button for entries without
// one.
void GhostPopupHelper::OnProfileButton() {
    ProfileMenuController::FetchAndShow(leaderboardData->User->Id);
}

void GhostPopupHelper::FetchGhost(Function<void(const TrackDef&)> then) {
    // Blocks a second press while the request is under way.
    ToggleButtons(false);
    // The callback holds the entry itself, so it can tell whether `leaderboardData` has been
    // replaced since.
    leaderboardData->GetMetadata([self = Ref(this), entry = leaderboardData, then](bool isThere) {
        // A late answer leaves the buttons alone, since by now they may belong to another entry or
        // another request.
        if (!self || self->cancelRequest || self->leaderboardData != entry)
            return;
        self->ToggleButtons(true);
        const Ref<TrackDef> track = isThere ? TrackOf(*entry) : nullptr;
        if (!track) {
            Log::Warning("ghost GetMetadata error");
            PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_GHOST_LOADFAILED"));
            return;
        }
        // Set before `then` runs, because that step loads or selects the track. A failed fetch
        // returns earlier and leaves the previous entry in place.
        GameManager::timeTrialData = entry;
        PopupManager::Instance()->ClosePopup();
        then(*track);
    });
}
