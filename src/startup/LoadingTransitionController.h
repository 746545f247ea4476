#pragma once

#include "core/SingletonBehaviour.h"

class CanvasGroup;
class Text;

/// Covers the screen with a hint while a scene loads, and uncovers it when one has. It fades in real time, since a race
/// may be left while the game stands still.
class LoadingTransitionController : public SingletonBehaviour<LoadingTransitionController> {
public:
    static void Describe(Description<LoadingTransitionController>& d);

    void OnAwake() override;

    /// `callback` runs when the screen is covered.
    void LoadingTransitionOpen(Function<void()> callback);
    /// `callback` runs when it is uncovered; not at all if it wasn't covered.
    void LoadingTransitionClose(Function<void()> callback = {});

    /// The screen stays covered until `preparation` is over, which goes on in the scene that has just been loaded.
    void StayFor(RoutineHandle preparation) { awaited = std::move(preparation); }

    Ref<CanvasGroup> transitionRoot;
    Ref<Text> hintText;

private:
    Routine Fade(float to, Function<void()> callback);
    void OnSceneLoaded(Scene) { LoadingTransitionClose(); }

    RoutineHandle awaited;
};
