/*
 * Opens a bubble with an emote and closes it after a time: ShowEmote switches the bubble on and
 * starts HideAfter, which ends in HideEmote unless a newer emote or a direct HideEmote stops it
 * first.
 */
#include "presentation/emotes/EmoteBubble.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/EmoteDisplay.h"

void EmoteBubble::Describe(Description<EmoteBubble>& d) {
    d.Field("emoteAnimator", &EmoteBubble::emoteAnimator, Mark::Required);
    d.Field("emoteDisplay", &EmoteBubble::emoteDisplay, Mark::Required);
    d.Field("delay", &EmoteBubble::delay);
    d.Field("forceVisible", &EmoteBubble::forceVisible);
    d.Field("hidden", &EmoteBubble::hidden);
}

bool EmoteBubble::ShowEmote(const VanityAction& emote, float seconds) {
    if (!object->ActiveInHierarchy())
        return false;
    emoteAnimator->object->SetActive(true);
    emoteAnimator->SetTrigger("Show");
    emoteDisplay->AnimateEmote(emote, delay, forceVisible);
    // Without this the timer of the previous emote would go on and close the new one too early.
    hiding.Stop();
    hiding = Start(HideAfter(seconds));
    return true;
}

void EmoteBubble::HideEmote() {
    hiding.Stop();
    emoteAnimator->object->SetActive(false);
    hidden.Raise();
}

Routine EmoteBubble::HideAfter(float seconds) {
    constexpr float shrinkTime = 0.25f;
    co_await Seconds(seconds);
    emoteAnimator->SetTrigger("Hide");
    co_await Seconds(shrinkTime);
    // HideEmote stops whatever `hiding` holds, and here that would be this very routine.
    hiding = {};
    HideEmote();
}
