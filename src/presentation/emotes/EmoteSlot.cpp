/*
 * Shows one chosen emote or an empty place, and reports a press on its clear button to whoever
 * listens.
 */
#include "presentation/emotes/EmoteSlot.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/VanityAction.h"

void EmoteSlot::Describe(Description<EmoteSlot>& d) {
    d.Field("clearButton", &EmoteSlot::clearButton, Mark::Required);
    d.Field("emoteVisual", &EmoteSlot::emoteVisual, Mark::Required);
    d.Method("Animate", &EmoteSlot::Animate);
    d.Method("ClearSlot", &EmoteSlot::ClearSlot);
}

void EmoteSlot::ShowEmoteInSlot(const Ref<VanityAction>& emote) {
    currentEmote = emote;
    emoteVisual->object->SetActive(true);
    clearButton->SetActive(true);
    // Has to follow the activation: an inactive display would jump to the emote's end instead of
    // playing it.
    Animate();
}

void EmoteSlot::ShowEmpty() {
    currentEmote = {};
    emoteVisual->object->SetActive(false);
    clearButton->SetActive(false);
}

void EmoteSlot::Animate() {
    if (currentEmote)
        emoteVisual->AnimateEmote(*currentEmote);
}

void EmoteSlot::ClearSlot() {
    // Listeners hear of it while the slot still has its emote.
    OnClearPressed.Raise();
    ShowEmpty();
}
