#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/time/DateTime.h"

/// Starts the game over from the start-up scene: when somebody asks, and after a long time in the background.
class GameReloadHandler : public SingletonBehaviour<GameReloadHandler> {
public:
    /// The start-up scene has been asked for.
    static inline Event<> OnGameReloaded;
    /// Each comes twice on a device that reports both focus and pause.
    static inline Event<> OnGameBackgrounded;
    static inline Event<> OnGameForegrounded;

    static void Describe(Description<GameReloadHandler>& d);

    void OnPause(bool paused) override { paused ? OnBackgrounded() : OnForegrounded(); }

    /// With a fresh login. Does nothing in the start-up scene.
    void ReloadGame();

    double reloadAfterMinutes = 5;

private:
    void OnBackgrounded();
    void OnForegrounded();
    void SpareForAd();

    std::optional<DateTime> applicationBackgroundedTime;
};
