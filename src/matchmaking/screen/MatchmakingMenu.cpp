#include "matchmaking/screen/MatchmakingMenu.h"

#include "backend/client/OnlineChecker.h"
#include "backend/data/Shared.h"
#include "core/Menus.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

/// Beyond the time that the matchmaker may take.
constexpr float searchGrace = 2;
constexpr int mostRetries = 3;

bool IsSearchReal() {
    return FtueCupController::Instance()->IsFtueCupFinished();
}

} // namespace

void MatchmakingMenu::Describe(Description<MatchmakingMenu>& d) {
    d.Field("text", &MatchmakingMenu::text, Mark::Required);
    d.Field("header", &MatchmakingMenu::header, Mark::Required);
    d.Field("matchmakingRoot", &MatchmakingMenu::matchmakingRoot, Mark::Required);
    d.Method("FakeRace", &MatchmakingMenu::FakeRace);
}

void MatchmakingMenu::OnEnable() {
    MatchmakingHelper::OnMatchFound.Add(this, &MatchmakingMenu::OnMatchFound);
    MatchmakingHelper::OnDisconnected.Add(this, &MatchmakingMenu::OnDisconnected);
    GameHelper::OnDisconnected.Add(this, &MatchmakingMenu::OnDisconnected);
    GameHelper::OnConnectionFailed.Add(this, &MatchmakingMenu::OnRoomUnreachable);
    MenuStateController::OnBackButton.Add(this, &MatchmakingMenu::OnBackButton);

    matchFound = false;
    MatchmakingHelper& matchmaking = *MatchmakingHelper::Instance();
    matchmaking.EnsureQueue();
    if (OnlineChecker::IsBackendConnected())
        StartMatchmaking(true);
    else
        Log::Info("Don't start matchmaking because offline (will be redirected from menu)");

    const Party* party =
        matchmaking.Queue() == MatchmakingHelper::rankedQueue ? nullptr : PartyHelper::GetCurrentParty();
    const char* modeKey = IsSearchReal() ? "TITLE_LEAGUE_RACE" : "HUB_FIRST_CUP";
    header->SetText(Texts::Of(party ? party->LocalizedName : modeKey));
}

void MatchmakingMenu::OnDisable() {
    MatchmakingHelper::OnMatchFound.Remove(this, &MatchmakingMenu::OnMatchFound);
    MatchmakingHelper::OnDisconnected.Remove(this, &MatchmakingMenu::OnDisconnected);
    GameHelper::OnDisconnected.Remove(this, &MatchmakingMenu::OnDisconnected);
    GameHelper::OnConnectionFailed.Remove(this, &MatchmakingMenu::OnRoomUnreachable);
    MenuStateController::OnBackButton.Remove(this, &MatchmakingMenu::OnBackButton);
    if (MatchmakingHelper::Instance())
        MatchmakingHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
    matchmakingRoot->SetActive(false);
}

void MatchmakingMenu::OnPause(bool paused) {
    // From a race whose track is loading there is no way back: its room must not be left.
    if (paused && !LevelManager::Instance()->IsLoading())
        MenuStateController::Instance()->BackInHierarchy();
}

void MatchmakingMenu::StartMatchmaking(bool resetTimer) {
    matchmakingRoot->SetActive(true);
    if (resetTimer) {
        retryTimes = 0;
        MatchMakingTime = 0;
    }
    RoomSetupTime = 0;
    if (IsSearchReal())
        MatchmakingHelper::Instance()->Connect();
    else
        FakeRace();
}

void MatchmakingMenu::OnFrame() {
    MatchMakingTime += Time::Delta();
    if (matchFound || !matchmakingRoot->ActiveSelf())
        return;
    text->SetText(fmt::format("{}\n{} {:.2f}", Texts::Of("MATCHMAKING_UI_SEARCH"), Texts::Of("MATCHMAKING_UI_QUEUE"),
                              MatchMakingTime));

    GameHelper& game = *GameHelper::Instance();
    // A server that has fallen silent doesn't even let the player in.
    const bool awaitsGrid = game.IsMultiplayerRoom() && !game.IsSpawnOrderSet() &&
                            (!game.GetRoom()->HasJoinedRoom || MatchmakingHelper::Instance()->AllPlayersJoined());
    RoomSetupTime = awaitsGrid ? RoomSetupTime + Time::Delta() : 0;
    if (HasTimedOut())
        SearchAgain();
}

bool MatchmakingMenu::HasTimedOut() const {
    const float allowed = Shared::sharedData().Settings.Matchmaking.WaitTime * static_cast<float>(retryTimes + 1);
    return GameHelper::Instance()->IsMultiplayerRoom() ? RoomSetupTime > allowed
                                                       : MatchMakingTime > allowed + searchGrace;
}

void MatchmakingMenu::SearchAgain() {
    if (IsSearchReal()) {
        MatchmakingHelper& matchmaking = *MatchmakingHelper::Instance();
        const std::string queue = matchmaking.Queue();
        if (GameHelper::Instance()->IsMultiplayerRoom())
            Log::Warning("Room setup taking too long, reconnect");
        EndSearch();
        if (++retryTimes > mostRetries) {
            matchmaking.Cancel();
            OnRoomUnreachable();
            return;
        }
        matchmaking.SetQueue(queue);
        // Going back has emptied the queue while the screen still fades.
        if (queue.empty())
            return;
    }
    StartMatchmaking(false);
}

/// At once, not when the screen has faded: a match that comes in between would start its race.
void MatchmakingMenu::EndSearch() {
    MatchmakingHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
    GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
}

void MatchmakingMenu::ShowMatchFound() {
    matchFound = true;
    text->SetText(Texts::Of("MATCHMAKING_UI_MATCH_FOUND"));
}

void MatchmakingMenu::OnDisconnected(DisconnectReason reason) {
    matchFound = false;
    if (reason == DisconnectReason::GRACEFUL)
        return;
    // While the screen fades, nobody is to search again.
    MatchMakingTime = RoomSetupTime = 0;
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONNECTION_FAILED"));
    MenuStateController::OpenMenu(MenuStateController::defaultMenuState);
}

void MatchmakingMenu::FakeRace() {
    StopAll();
    Start(PretendToSearch());
}

Routine MatchmakingMenu::PretendToSearch() {
    GameManager::careerLevel = FtueCupController::Instance()->GetNextLevel();
    LevelManager::selectedCup = FtueCupController::Instance()->GetFtueCup();
    co_await RealSeconds(Random::looks.Float(3, 5));
    ShowMatchFound();
    co_await RealSeconds(Random::looks.Float(1, 2));
    MenuStateController::OpenMenu(Menus::startCareerRace);
}
