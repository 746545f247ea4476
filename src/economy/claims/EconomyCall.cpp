#include "economy/claims/EconomyCall.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Every reply with a record replaces it, so a doubt ends with the record that it is about.
std::shared_ptr<const User> doubtedRecord;
RoutineHandle catchingUp;
bool wasTurnedAway = false;

Routine CatchUp() {
    constexpr float secondsBetweenTries = 5;
    while (EconomyCall::IsRecordInDoubt() && Backend::HasLoggedIn()) {
        if (OnlineChecker::IsBackendAvailable()) {
            Backend::Instance()->RefreshUser();
            co_await RealSeconds(secondsBetweenTries);
        }
        co_await NextFrame();
    }
}

void DoubtRecord() {
    doubtedRecord = User::Me();
    catchingUp.Stop();
    catchingUp = Backend::Instance()->Start(CatchUp());
}

} // namespace

void EconomyCall::Send(const Sender& send, Function<void(bool)> onOutcome) {
    send([onOutcome = std::move(onOutcome)](HttpRequest& request) mutable {
        if (request.IsResendPending || !onOutcome)
            return;
        wasTurnedAway = request.ResponseCode == 401 || request.Response() == "BANNED";
        if (request.IsError() && !wasTurnedAway)
            DoubtRecord();
        // Taken out, since a failed request is kept for a while, and all that its callback holds with it.
        std::exchange(onOutcome, nullptr)(request.IsSuccess());
    });
}

bool EconomyCall::IsRecordInDoubt() {
    return doubtedRecord == User::Me();
}

void EconomyCall::AskToWait() {
    if (const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance())
        toolTips->OpenToolTip(Texts::Of("WAITINGPOPUP_SERVER_BUSY"));
}

void EconomyCall::ShowError(std::string_view textKey) {
    PopupManager& popups = *PopupManager::Instance();
    if (!(wasTurnedAway && popups.IsPopupActive()) && !popups.IsForcedPopup())
        popups.ErrorPopup(Texts::Of(textKey));
}
