#include "ui/keys/KeyShortcut.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

void KeyShortcut::Describe(Description<KeyShortcut>& d) {
    d.Field("keys", &KeyShortcut::keys);
    d.Field("holdTime", &KeyShortcut::holdTime);
    d.Field("holdBar", &KeyShortcut::holdBar);
}

void KeyShortcut::OnFrame() {
    if (std::ranges::none_of(keys, Input::KeyPressed) || lastUsedFrame == Time::Frame() || !CanPress())
        return;
    lastUsedFrame = Time::Frame();
    if (holdTime <= 0) {
        Press();
        return;
    }
    holding.Stop();
    holding = Start(Hold());
}

void KeyShortcut::OnDisable() {
    holding.Stop();
    HideHoldBar();
}

void KeyShortcut::TakeKeys() {
    lastUsedFrame = Time::Frame();
}

bool KeyShortcut::HasTakenKey() {
    return lastUsedFrame == Time::Frame();
}

bool KeyShortcut::CanPress() const {
    if (const Ref<TextInput> field = Ui::Focused().As<TextInput>(); field && field->keepsKeys)
        return false;
    const Ref<LevelManager>& levels = LevelManager::Instance();
    const Ref<PopupManager>& popups = PopupManager::Instance();
    const bool isUnderPopup =
        popups && popups->IsPopupActive() && popups->CurrentOpenPopup() != InParents<PopupController>();
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    const bool isUnderTutorial = tutorial && tutorial->IsBlocked(*object);
    const bool isCovered = TopLayer::IsOpen() ? TopLayer::Covers(*object) : isUnderPopup || isUnderTutorial;
    return Get<Button>()->IsInteractable() && !isCovered && !(levels && levels->IsLoading());
}

void KeyShortcut::Press() {
    Get<Button>()->OnPointerClick({});
}

Routine KeyShortcut::Hold() {
    constexpr float readingTime = 1.2f;
    holdBar->object->Parent()->SetActive(true);
    for (float held = 0; std::ranges::any_of(keys, Input::KeyHeld) && CanPress(); held += Time::RealDelta()) {
        holdBar->SetFill(held / holdTime);
        if (held >= holdTime) {
            HideHoldBar();
            Press();
            co_return;
        }
        co_await NextFrame();
    }
    // After a tap the words stay, or nobody would learn why nothing happened.
    holdBar->SetFill(0);
    co_await RealSeconds(readingTime);
    HideHoldBar();
}

void KeyShortcut::HideHoldBar() {
    if (holdBar)
        holdBar->object->Parent()->SetActive(false);
}

bool IsSkipPressed() {
    return !TopLayer::IsOpen() &&
           (Input::Primary().pressed || Input::KeyPressed(Key::Enter) || Input::KeyPressed(Key::Space));
}
