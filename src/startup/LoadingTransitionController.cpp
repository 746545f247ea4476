#include "startup/LoadingTransitionController.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/time/Time.h"

void LoadingTransitionController::Describe(Description<LoadingTransitionController>& d) {
    d.Field("root", &LoadingTransitionController::root);
}

void LoadingTransitionController::OnAwake() {
    root->object->SetActive(false);
    Scenes::loaded.Add(this, &LoadingTransitionController::OnSceneLoaded);
}

void LoadingTransitionController::LoadingTransitionOpen(Function<void()> callback) {
    StopAll();
    if (!root->object->ActiveSelf())
        root->alpha = 0;
    root->object->SetActive(true);
    Start(Fade(1, std::move(callback)));
}

void LoadingTransitionController::LoadingTransitionClose() {
    if (!root->object->ActiveSelf())
        return;
    StopAll();
    Start(Fade(0, [this] { root->object->SetActive(false); }));
}

Routine LoadingTransitionController::Fade(float to, Function<void()> callback) {
    constexpr float seconds = 0.15f;
    // The frame after a load is long, and would swallow the whole fade.
    constexpr float longestStep = 0.04f;
    do {
        co_await NextFrame();
        root->alpha = MoveTowards(root->alpha, to, std::min(Time::RealDelta(), longestStep) / seconds);
    } while (root->alpha != to);
    if (callback)
        callback();
}
