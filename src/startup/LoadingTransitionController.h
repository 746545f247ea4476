#pragma once

#include "core/SingletonBehaviour.h"

class CanvasGroup;

/// Covers the screen while a scene loads, and uncovers it when one has. It fades in real time, since a race may be
/// left while the game stands still.
class LoadingTransitionController : public SingletonBehaviour<LoadingTransitionController> {
public:
    static void Describe(Description<LoadingTransitionController>& d);

    void OnAwake() override;

    /// `callback` runs when the screen is covered.
    void LoadingTransitionOpen(Function<void()> callback);
    void LoadingTransitionClose();

    Ref<CanvasGroup> root;

private:
    Routine Fade(float to, Function<void()> callback);
    void OnSceneLoaded(Scene) { LoadingTransitionClose(); }
};
