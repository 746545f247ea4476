#pragma once

#include "ui/popups/PopupManager.h"

#include <span>

/// What keeps the game from starting. The player sees the number.
enum class StartupError {
    Default,
    WaitingOnZestPassManager,
    WaitingOnBackendLogin,
    NoInternet,
    LoginError,
    BackendConnectionError,
    WaitingSocialAuth,
    WaitingShopInitialization,
};

namespace StartupPopups {

/// Its one button tries again. Below the text stands what a player needs to report the trouble: the codes, the
/// backend's own error, their id and the time.
Ref<PopupController> ShowErrorPopup(const std::string& title, const std::string& text,
                                    PopupManager::CloseCallback onRetry, std::span<const StartupError> errors = {});

} // namespace StartupPopups
