/*
 * Leads the emote button through its round: OpenEmoteSelector replaces it with the choice,
 * OnEmoteSelected replaces the choice with the bubble, and HideEmote brings the button back and
 * starts the cooldown. The button can't be pressed from the opening until CoolDown ends, or until
 * CloseEmoteSelector ends the round without an emote. For players on keys, OnFrame steps a frame
 * through the options and clicks the one it rests on.
 */
#include "race/ui/RaceEmoteButton.h"

#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "presentation/emotes/EmoteBubble.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityAction.h"
#include "ui/keys/KeyShortcut.h"

#include <algorithm>

void RaceEmoteButton::Describe(Description<RaceEmoteButton>& d) {
    d.Field("emoteSelectorButton", &RaceEmoteButton::emoteSelectorButton);
    d.Field("emoteSelector", &RaceEmoteButton::emoteSelector);
    d.Field("emoteBubble", &RaceEmoteButton::emoteBubble);
    d.Field("emoteCooldownImage", &RaceEmoteButton::emoteCooldownImage);
    d.Field("emoteCooldownLength", &RaceEmoteButton::emoteCooldownLength);
    d.Method("OpenEmoteSelector", &RaceEmoteButton::OpenEmoteSelector);
    d.Method("CloseEmoteSelector", &RaceEmoteButton::CloseEmoteSelector);
    d.Method("HideEmote", &RaceEmoteButton::HideEmote);
}

// OnEmoteSelected belongs to the class EmoteSelector, not to one selector, so this listens only
// while enabled and takes itself off in OnDisable.
void RaceEmoteButton::OnEnable() {
    EmoteSelector::OnEmoteSelected.Add(this, &RaceEmoteButton::OnEmoteSelected);
}

void RaceEmoteButton::OnDisable() {
    EmoteSelector::OnEmoteSelected.Remove(this, &RaceEmoteButton::OnEmoteSelected);
}

void RaceEmoteButton::OnFrame() {
    if (!emoteSelector->ActiveSelf())
        return;
    // A Tab that is already taken is left alone, so that one press isn't used twice.
    if (Input::KeyPressed(Key::Tab) && !KeyShortcut::HasTakenKey()) {
        KeyShortcut::TakeKeys();
        if (const Ref<EmoteOption> next = NextOption())
            Frame(next);
        else
            CloseEmoteSelector();
    } else if (framed && (sentIn -= Time::RealDelta()) <= 0) {
        // Half a second without another Tab sends the framed option, by the same click a pointer
        // would give. The frame stays until OnEmoteSelected clears it.
        framed->button->OnPointerClick({});
    }
}

void RaceEmoteButton::OpenEmoteSelector() {
    emoteSelector->SetActive(true);
    emoteSelectorButton->SetInteractable(false);
    emoteSelectorButton->object->SetActive(false);
    // Opened by a key, the choice starts with its first usable option framed; otherwise nothing is
    // framed and nothing is sent by itself.
    if (KeyShortcut::HasTakenKey())
        Frame(NextOption());
}

void RaceEmoteButton::CloseEmoteSelector() {
    // Clears the frame, so that the next opening starts again from the first option.
    Frame({});
    emoteSelector->SetActive(false);
    emoteSelectorButton->object->SetActive(true);
    emoteSelectorButton->SetInteractable(true);
}

void RaceEmoteButton::HideEmote() {
    // Visible again, but still not interactable until CoolDown is through.
    emoteSelectorButton->object->SetActive(true);
    Start(CoolDown());
}

void RaceEmoteButton::OnEmoteSelected(const Ref<VanityAction>& action) {
    Frame({});
    emoteSelector->SetActive(false);
    emoteBubble->ShowEmote(*action, action->ActionDuration);
}

Ref<EmoteOption> RaceEmoteButton::NextOption() const {
    const std::vector<Ref<EmoteOption>> options = emoteSelector->AllInChildren<EmoteOption>();
    // The search starts behind the framed option: with B framed among A, B and C it looks only at
    // C. It doesn't wrap round, so after the last usable option the result is null and OnFrame
    // closes the choice.
    const auto from = framed ? std::ranges::find(options, framed) + 1 : options.begin();
    const auto next =
        std::find_if(from, options.end(), [](const auto& option) { return option->button->Interactable(); });
    return next == options.end() ? nullptr : *next;
}

void RaceEmoteButton::Frame(const Ref<EmoteOption>& option) {
    constexpr float restTime = 0.5f;
    if (framed)
        framed->frame->SetActive(false);
    // An empty option only takes the old frame away. Each new one gets the full rest time before
    // it is sent.
    framed = option;
    sentIn = restTime;
    if (framed)
        framed->frame->SetActive(true);
}

Routine RaceEmoteButton::CoolDown() {
    // t is the share of the cooldown that has passed: with a length of 10, a frame of 0.02 seconds
    // adds 0.002.
    for (float t = 0; t < 1; t += Time::Delta() / emoteCooldownLength) {
        emoteCooldownImage->SetFill(t);
        co_await NextFrame();
    }
    // The loop ends before it has drawn a full image, so that is done here.
    emoteCooldownImage->SetFill(1);
    emoteSelectorButton->SetInteractable(true);
}
