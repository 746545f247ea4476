/*
 * Fades a cover with a random hint in and out around a scene load. Opening is asked for by the
 * caller, while closing also happens by itself whenever a scene has loaded. Both stop what is
 * running before they start `Fade`, so only one fade at a time changes the alpha.
 */
#include "startup/LoadingTransitionController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "startup/HintManager.h"

void LoadingTransitionController::Describe(Description<LoadingTransitionController>& d) {
    d.Field("transitionRoot", &LoadingTransitionController::transitionRoot, Mark::Required);
    d.Field("hintText", &LoadingTransitionController::hintText, Mark::Required);
}

void LoadingTransitionController::OnAwake() {
    transitionRoot->object->SetActive(false);
    Scenes::loaded.Add(this, &LoadingTransitionController::OnSceneLoaded);
}

void LoadingTransitionController::LoadingTransitionOpen(Function<void()> callback) {
    // Also drops the callback of a fade that hasn't ended.
    StopAll();
    hintText->SetText(Texts::Of(HintManager::Instance()->GetRandomHint().descriptionText));
    // A cover that is still fading out keeps its alpha, so it comes back from there without a
    // jump.
    if (!transitionRoot->object->ActiveSelf())
        transitionRoot->alpha = 0;
    transitionRoot->object->SetActive(true);
    Start(Fade(1, std::move(callback)));
}

void LoadingTransitionController::LoadingTransitionClose(Function<void()> callback) {
    if (!transitionRoot->object->ActiveSelf())
        return;
    StopAll();
    // The root is switched off before the callback runs, so the callback may open the cover again.
    Start(Fade(0, [this, callback = std::move(callback)] {
        transitionRoot->object->SetActive(false);
        if (callback)
            callback();
    }));
}

Routine LoadingTransitionController::Fade(float to, Function<void()> callback) {
    constexpr float seconds = 0.15f;
    // The frame after a load is long, and would swallow the whole fade.
    constexpr float longestStep = 0.04f;
    do {
        // Only uncovering waits for the preparation; covering goes on regardless. It is asked
        // before each step, so a preparation set during the fade halts it.
        co_await Until([&] { return to > 0 || !awaited.Running(); });
        // A step is at most 0.04 / 0.15, about 0.27, so a full fade takes at least four steps
        // however long the frames are.
        transitionRoot->alpha =
            MoveTowards(transitionRoot->alpha, to, std::min(Time::RealDelta(), longestStep) / seconds);
    } while (transitionRoot->alpha != to);
    if (callback)
        callback();
}
