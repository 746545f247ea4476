/*
 * Turns a key press into a click on the button beside it, and offers the shared test for skipping.
 */
#include "ui/KeyShortcut.h"

#include "engine/describe/Description.h"
#include "engine/interface/controls/Button.h"
#include "engine/time/Time.h"
#include "ui/PopupManager.h"

#include <algorithm>

void KeyShortcut::Describe(Description<KeyShortcut>& d) {
    d.Field("keys", &KeyShortcut::keys);
}

void KeyShortcut::OnFrame() {
    // The frame is shared by all shortcuts: after one has clicked, the others ignore their keys
    // until the next frame.
    if (std::ranges::none_of(keys, Input::KeyPressed) || lastUsedFrame == Time::Frame())
        return;
    const Ref<Button> button = Get<Button>();
    if (!button->IsInteractable() || IsUnderPopup())
        return;
    lastUsedFrame = Time::Frame();
    button->OnPointerClick({});
}

bool KeyShortcut::IsUnderPopup() const {
    const Ref<PopupManager>& popups = PopupManager::Instance();
    // A button inside the current popup isn't covered by it, so its keys go on working.
    return popups && popups->IsPopupActive() && popups->CurrentOpenPopup() != InParents<PopupController>();
}

bool IsSkipPressed() {
    return Input::Primary().pressed || Input::KeyPressed(Key::Enter) || Input::KeyPressed(Key::Space);
}
