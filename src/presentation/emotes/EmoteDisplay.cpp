/*
 * Makes a copy of an emote's template beneath itself and runs its animation once, in a loop, or
 * straight to the end. AnimateEmote replaces the previous copy, and the Play routine drives the
 * animator that both share.
 */
#include "presentation/emotes/EmoteDisplay.h"

#include "engine/animation/Animator.h"
#include "engine/interface/Image.h"
#include "engine/render/Material.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/VanityAction.h"

// An author may put a picture into it, to see the layout.
void EmoteDisplay::OnCreate() {
    // If an emote was shown before this ran, the first child may be that emote, and it has to
    // stay.
    if (!emoteObject && object->ChildCount() > 0)
        object->Child(0)->Destroy();
}

void EmoteDisplay::AnimateEmote(const VanityAction& emote, float delay, bool forceVisible, Playing playing) {
    if (!visible && !forceVisible)
        return;
    // Play works on the animator that is about to be destroyed, so it has to end first.
    playback.Stop();
    if (emoteObject)
        emoteObject->DestroyNow();
    emoteObject = SceneObject::Create(emote.EmoteTemplate, object);
    emoteAnimator = emoteObject->InChildren<Animator>(Inactive::Include);
    // The new copy comes with the template's own materials, so the remembered one is put on again.
    SetMaterial(material);

    if (playing != Playing::Frozen && object->ActiveInHierarchy()) {
        playback = Start(Play(emote.AnimationTriggerName, delay, playing == Playing::Loop));
        return;
    }
    emoteAnimator->SetTrigger(emote.AnimationTriggerName);
    // The step of zero lets the trigger take effect, so that the length read next is that of the
    // emote's state.
    emoteAnimator->Update(0);
    emoteAnimator->Update(emoteAnimator->Current().length);
    emoteAnimator->SetEnabled(false);
}

void EmoteDisplay::SetMaterial(const Ref<Material>& look) {
    material = look;
    for (const Ref<Image>& image : AllInChildren<Image>(Inactive::Include))
        image->SetMaterial(material);
}

Routine EmoteDisplay::Play(std::string trigger, float delay, bool loops) {
    constexpr float asGoodAsOver = 0.99f;
    while (emoteAnimator->IsActiveAndEnabled()) {
        emoteAnimator->SetTrigger(trigger);
        emoteAnimator->speed = 0;
        emoteAnimator->Update(0);
        co_await RealSeconds(delay);
        emoteAnimator->speed = 1;
        while (emoteAnimator->Current().time < asGoodAsOver)
            co_await NextFrame();
        // Switching the animator off holds the last picture and also ends the loop, whose
        // condition it fails.
        emoteAnimator->SetEnabled(loops);
    }
}
