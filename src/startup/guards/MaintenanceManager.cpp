/*
 * Keeps the backend's latest answer about maintenance and derives from it whether races are open,
 * whether a warning is due and when the game has to reload. A scene load or a login leads to Ask,
 * whose request ends in OnAnswer. Each scene load drops the old answer, so the rest of the class
 * has to cope with having none. The popup's helper holds no time of its own and reads it from the
 * manager.
 */
#include "startup/guards/MaintenanceManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "race/core/LevelManager.h"
#include "startup/guards/GameReloadHandler.h"
#include "ui/popups/PopupManager.h"

int MaintenanceResponse::GetSecondsUntilMaintenance() const {
    // Clamped as a double before the cast, so a distant start can't overflow the int. A start that
    // has passed gives 0, not a negative number.
    return int(std::clamp<double>((schedule.StartTime() - Time::UtcNow()).TotalSeconds(), 0, INT32_MAX));
}

bool MaintenanceResponse::IsOver() const {
    return Time::UtcNow() > schedule.EndTime();
}

bool MaintenanceResponse::IsOngoing() const {
    return schedule.IsOngoing() && Time::UtcNow() > schedule.StartTime();
}

bool MaintenanceResponse::ShouldNotify() const {
    // The seconds stay at 0 after the start, so with a notice of 30 minutes this holds from just
    // under 1800 seconds before the start until the end.
    return schedule.ScheduledMaintenance && !IsOver() &&
           GetSecondsUntilMaintenance() < schedule.MaintenanceNotifyMinutesBeforeStart * 60.0;
}

void MaintenanceManager::Describe(Description<MaintenanceManager>& d) {
    d.Field("disableRacesBeforeMinutes", &MaintenanceManager::disableRacesBeforeMinutes);
}

void MaintenanceManager::OnAwake() {
    Scenes::loaded.Add(this, &MaintenanceManager::OnSceneLoaded);
    Backend::OnLogin.Add(this, [this](bool) { Ask(); });
}

void MaintenanceManager::OnFrame() {
    constexpr int framesBetweenLooks = 100;
    // A look at every 100th frame is enough, about every 1.7 seconds at 60 frames a second.
    // ForceMaintenance plays no part here, since OnAnswer acts on it at once.
    if (Time::Frame() % framesBetweenLooks == 0 && response && response->IsOngoing())
        GameReloadHandler::Instance()->ReloadGame();
}

bool MaintenanceManager::CanEnterRaces() const {
    // Without an answer the races stay open. With the default of 5 minutes they close when 300
    // seconds are left, and stay closed through the maintenance, as the seconds then remain 0.
    return !response || !response->schedule.ScheduledMaintenance || response->IsOver() ||
           response->GetSecondsUntilMaintenance() > disableRacesBeforeMinutes * 60;
}

void MaintenanceManager::ShowIncomingMaintenancePopup() {
    // Cleared whoever calls, so that a warning that was put off isn't shown a second time.
    ShouldShowIncomingMaintenancePopup = false;
    PopupManager::Instance()->OpenPopup("IncomingMaintenancePopup");
}

std::string MaintenanceManager::GetFormattedTimeUntilMaintenance() const {
    return NetUtils::HumanTime(response ? float(response->GetSecondsUntilMaintenance()) : 0);
}

void MaintenanceManager::OnSceneLoaded(Scene) {
    ShouldShowIncomingMaintenancePopup = false;
    // Must go before Ask, which does nothing while an answer is held.
    response.reset();
    Ask();
}

void MaintenanceManager::Ask() {
    if (response || Scenes::ActiveName() != LevelManager::MainMenuScene || !Backend::Instance()->HasServer())
        return;
    // The manager may be gone when the answer arrives, hence the Ref that is tested first. A try
    // that will be sent again is passed over, and its successor brings the answer.
    Backend::Instance()->GetMaintenanceStatus([self = Ref(this)](HttpRequest& request) {
        // An answer that comes late must not break into a race.
        if (self && !request.IsResendPending && LevelManager::Instance()->IsMainMenu())
            self->Guarded("OnAnswer", [&] { self->OnAnswer(request); });
    });
}

void MaintenanceManager::OnAnswer(const HttpRequest& request) {
    // A failure leaves `response` empty, so the next login or menu load asks again.
    const Json* answer = request.IsSuccess() ? request.ResponseJsonObject() : nullptr;
    if (!answer) {
        Log::Error("Could not fetch maintenance status");
        return;
    }
    response = {Read<Maintenance>(*answer), answer->Get<bool>("ForceMaintenance")};
    // For the start-up scene, which reads the game data.
    SharedSettings& settings = Shared::sharedData().Settings;
    settings.Maintenance = response->schedule;
    settings.ForceMaintenance = response->ForceMaintenance;

    // Being closed now outranks a warning. If another popup is open, the warning is only marked as
    // due.
    if (response->ForceMaintenance)
        GameReloadHandler::Instance()->ReloadGame();
    else if (response->ShouldNotify() && PopupManager::Instance()->IsPopupActive())
        ShouldShowIncomingMaintenancePopup = true;
    else if (response->ShouldNotify())
        ShowIncomingMaintenancePopup();
}

void IncomingMaintenancePopupHelper::Describe(Description<IncomingMaintenancePopupHelper>& d) {
    d.Field("text", &IncomingMaintenancePopupHelper::text, Mark::Required);
    d.Field("localizationKey", &IncomingMaintenancePopupHelper::localizationKey);
}

Routine IncomingMaintenancePopupHelper::CountDown() {
    while (true) {
        // The text is put together anew each second, so it follows the manager's answer even if
        // that changes.
        text->SetText(Texts::Of(localizationKey) + " " +
                      MaintenanceManager::Instance()->GetFormattedTimeUntilMaintenance());
        co_await Seconds(1);
    }
}
