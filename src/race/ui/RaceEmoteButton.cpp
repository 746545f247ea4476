#include "race/ui/RaceEmoteButton.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "presentation/emotes/EmoteBubble.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityAction.h"

void RaceEmoteButton::Describe(Description<RaceEmoteButton>& d) {
    d.Field("emoteSelectorButton", &RaceEmoteButton::emoteSelectorButton);
    d.Field("emoteSelector", &RaceEmoteButton::emoteSelector);
    d.Field("emoteBubble", &RaceEmoteButton::emoteBubble);
    d.Field("emoteCooldownImage", &RaceEmoteButton::emoteCooldownImage);
    d.Field("emoteCooldownLength", &RaceEmoteButton::emoteCooldownLength);
    d.Method("OpenEmoteSelector", &RaceEmoteButton::OpenEmoteSelector);
    d.Method("HideEmote", &RaceEmoteButton::HideEmote);
}

void RaceEmoteButton::OnEnable() {
    EmoteSelector::OnEmoteSelected.Add(this, &RaceEmoteButton::OnEmoteSelected);
}

void RaceEmoteButton::OnDisable() {
    EmoteSelector::OnEmoteSelected.Remove(this, &RaceEmoteButton::OnEmoteSelected);
}

void RaceEmoteButton::OpenEmoteSelector() {
    emoteSelector->SetActive(true);
    emoteSelectorButton->SetInteractable(false);
    emoteSelectorButton->object->SetActive(false);
}

void RaceEmoteButton::HideEmote() {
    emoteSelectorButton->object->SetActive(true);
    Start(CoolDown());
}

void RaceEmoteButton::OnEmoteSelected(const Ref<VanityAction>& action) {
    emoteSelector->SetActive(false);
    emoteBubble->ShowEmote(*action, action->ActionDuration);
}

Routine RaceEmoteButton::CoolDown() {
    for (float t = 0; t < 1; t += Time::Delta() / emoteCooldownLength) {
        emoteCooldownImage->SetFill(t);
        co_await NextFrame();
    }
    emoteCooldownImage->SetFill(1);
    emoteSelectorButton->SetInteractable(true);
}
