#pragma once

#include "backend/data/SharedSettings.h"
#include "core/SingletonBehaviour.h"

class HttpRequest;
class Text;

/// What the backend says when it is asked about maintenance.
struct MaintenanceResponse {
    Maintenance schedule;
    /// It is closed now, whatever the schedule says.
    bool ForceMaintenance = false;

    int GetSecondsUntilMaintenance() const;
    bool IsOver() const;
    /// From the very start, unlike the schedule's own answer.
    bool IsOngoing() const;
    bool ShouldNotify() const;
};

/// Asks about maintenance each time that the main menu loads. It warns of one that is near, closes the races shortly
/// before it, and sends the player to the start-up scene when it begins.
class MaintenanceManager : public SingletonBehaviour<MaintenanceManager> {
public:
    static void Describe(Description<MaintenanceManager>& d);
    void OnAwake() override;
    void OnFrame() override;

    bool CanEnterRaces() const;
    void ShowIncomingMaintenancePopup();
    /// "04:59.00".
    std::string GetFormattedTimeUntilMaintenance() const;

    /// A warning is due, but another popup was open: the home screen shows it later.
    bool ShouldShowIncomingMaintenancePopup = false;
    int disableRacesBeforeMinutes = 5;

private:
    void OnSceneLoaded(Scene scene);
    /// In the menu, unless it has been answered there.
    void Ask();
    void OnAnswer(const HttpRequest& request);

    std::optional<MaintenanceResponse> response;
};

/// Counts down to the maintenance in the popup that warns of it.
class IncomingMaintenancePopupHelper : public Component {
public:
    static void Describe(Description<IncomingMaintenancePopupHelper>& d);
    void OnEnable() override { Start(CountDown()); }

private:
    Routine CountDown();

    Ref<Text> text;
    std::string localizationKey = "MAINTENANCE_ERROR_STARTING";
};
