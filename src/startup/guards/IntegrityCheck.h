#pragma once

#include "core/SingletonBehaviour.h"

#include <optional>
#include <string>

/// Shows the player what the backend has ruled about them: an old version, a login that no longer counts, a ban.
class IntegrityCheck : public SingletonBehaviour<IntegrityCheck> {
public:
    void OnAwake() override;
    void OnFrame() override;

    /// For the rest of the run.
    bool IsBanned() const { return isBanned; }
    /// One of its popups stands until the player has answered it, if they can.
    bool HasVerdict() const { return isBanned || isUpdateForced || refusalCode; }
    /// Of the game or of the server: they can't play together.
    static bool IsUpdateRequired();

    /// The forced one can't be closed. Its button leads to the store, or out of the game where that can't help.
    void ShowUpdatePopup(bool force);
    /// Away from Android it is the game data's link "Store", and empty without one.
    static std::string GetMarketURL();
    static void OpenStore();

private:
    void OnBackendUpdate();
    void OnUnauthorized(const std::string& code);
    void OnBanned();
    void LogInAfresh();

    /// Each does nothing while its popup shows.
    static void ShowBannedPopup();
    static void ShowForcedUpdatePopup();
    void ShowUnauthorizedPopup();

    bool isBanned = false;
    bool isUpdateForced = false;
    /// From a refused token until the player logs in afresh.
    std::optional<std::string> refusalCode;
    bool mayShowUpdatePopup = true;
};
