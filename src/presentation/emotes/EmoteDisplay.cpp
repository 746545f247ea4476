#include "presentation/emotes/EmoteDisplay.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/VanityAction.h"

void EmoteDisplay::Describe(Description<EmoteDisplay>& d) {
    d.Field("emoteAnimator", &EmoteDisplay::emoteAnimator);
    d.Field("image", &EmoteDisplay::image);
    d.Field("hidden", &EmoteDisplay::hidden);
    d.Method("HideEmote", &EmoteDisplay::HideEmote);
}

void EmoteDisplay::ShowEmote(const VanityAction& emote, float seconds) {
    if (!object->ActiveInHierarchy())
        return;
    image->SetSprite(emote.ActionSprite);
    emoteAnimator->object->SetActive(true);
    emoteAnimator->SetTrigger("Show");
    hiding.Stop();
    hiding = Start(HideAfter(seconds));
}

void EmoteDisplay::HideEmote() {
    hiding.Stop();
    emoteAnimator->object->SetActive(false);
    hidden.Raise();
}

Routine EmoteDisplay::HideAfter(float seconds) {
    constexpr float shrinkTime = 0.25f;
    co_await Seconds(seconds);
    emoteAnimator->SetTrigger("Hide");
    co_await Seconds(shrinkTime);
    hiding = {};
    HideEmote();
}
