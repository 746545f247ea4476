#include "matchmaking/screen/MatchmakingButtonHelper.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "core/widgets/AnimatedButton.h"
#include "economy/claims/EconomyCall.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "startup/guards/MaintenanceManager.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuPlace.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

void MatchmakingButtonHelper::Describe(Description<MatchmakingButtonHelper>& d) {
    d.Field("menuLink", &MatchmakingButtonHelper::menuLink, Mark::Required);
    d.Field("pressCareerRaceOnlyOnce", &MatchmakingButtonHelper::pressCareerRaceOnlyOnce);
    d.Field("QueueToJoin", &MatchmakingButtonHelper::QueueToJoin);
    d.Field("maintenanceErrorLocalizationKey", &MatchmakingButtonHelper::maintenanceErrorLocalizationKey);
    d.Method("OnPress", &MatchmakingButtonHelper::OnPress);
}

void MatchmakingButtonHelper::OnPress() {
    SetInteractable(false);
    const Ref<PopupController> popup = PopupManager::Instance()->CurrentOpenPopup();
    const RoutineHandle waiting = Start(AskToWait());
    Backend::Instance()->OnlineCheck(
        [self = Ref(this), popup, place = MenuPlace(), waiting](const HttpRequest& request) {
            // A late answer begins no race on the next visit, either.
            if (!self || place.IsLeft() || !waiting.Running() || request.IsResendPending)
                return;
            waiting.Stop();
            // The player may have opened something else meanwhile.
            if (PopupManager::Instance()->CurrentOpenPopup() == popup && !TopLayer::IsOpen())
                self->OnChecked();
            else
                self->SetInteractable(true);
        });
}

/// A silent server is given up only after half a minute.
Routine MatchmakingButtonHelper::AskToWait() {
    constexpr float patience = 2, pause = 6;
    co_await Seconds(patience);
    for (;; co_await Seconds(pause))
        EconomyCall::AskToWait();
}

void MatchmakingButtonHelper::OnChecked() {
    const std::string obstacle = !OnlineChecker::IsBackendConnected() ? "ERRORPOPUP_MATCHMAKING_CONNECTIONFAILED"
                                 : !MaintenanceManager::Instance()->CanEnterRaces() ? maintenanceErrorLocalizationKey
                                                                                    : "";
    SetInteractable(!obstacle.empty() || !pressCareerRaceOnlyOnce);
    if (!obstacle.empty()) {
        PopupManager::Instance()->ErrorPopup(Texts::Of(obstacle));
        return;
    }
    GameHelper::Instance()->useDefaultSettings = true;
    MatchmakingHelper::Instance()->SetQueue(QueueToJoin);
    menuLink->ActivateLink();
}

void MatchmakingButtonHelper::SetInteractable(bool interactable) const {
    Get<AnimatedButton>()->SetInteractable(interactable);
}
