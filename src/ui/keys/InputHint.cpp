#include "ui/keys/InputHint.h"

#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "ui/keys/KeyPointer.h"
#include "ui/keys/KeyShortcut.h"

#include <algorithm>

void InputHint::Describe(Description<InputHint>& d) {
    d.Field("isForKeys", &InputHint::isForKeys);
    d.Field("keyName", &InputHint::keyName);
    d.Field("padName", &InputHint::padName);
}

std::string InputHint::KeyFor(std::string_view key) {
    const bool isPad = Input::LastUsed() == InputKind::Pad;
    return std::string(key) + (isPad ? "_PAD" : Input::IsUsingKeys() ? "_KEYS" : "");
}

void InputHint::OnCreate() {
    group = Get<CanvasGroup>();
    if (keyName && keyName->GetText().size() == 1)
        usualLetter = keyName->GetText().front();
}

void InputHint::OnLateFrame() {
    if (usualLetter)
        keyName->SetText(std::string(1, Input::LetterAt(*usualLetter)));
    const bool isPad = keyName && padName && Input::LastUsed() == InputKind::Pad;
    const bool isNamed = !isPad || !padName->GetText().empty() || keyName->GetText().empty();
    group->alpha = Input::IsUsingKeys() == isForKeys && isNamed && !IsOutranked() ? 1 : 0;
    if (keyName && padName) {
        keyName->object->SetActive(!isPad);
        padName->object->SetActive(isPad);
    }
}

bool InputHint::IsOutranked() const {
    const Ref<KeyPointer>& pointer = KeyPointer::Instance();
    const Ref<KeyShortcut> shortcut = pointer && pointer->Chosen() ? InParents<KeyShortcut>() : nullptr;
    return shortcut &&
           (pointer->Chosen()->object == shortcut->object || std::ranges::count(shortcut->keys, Key::Enter) > 0);
}
