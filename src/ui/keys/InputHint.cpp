#include "ui/keys/InputHint.h"

#include "engine/describe/Description.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/SceneObject.h"

void InputHint::Describe(Description<InputHint>& d) {
    d.Field("isForKeys", &InputHint::isForKeys);
}

std::string InputHint::KeyFor(std::string_view key) {
    return std::string(key) + (Input::IsUsingKeys() ? "_KEYS" : "");
}

void InputHint::OnCreate() {
    group = Get<CanvasGroup>();
}

void InputHint::OnLateFrame() {
    group->alpha = Input::IsUsingKeys() == isForKeys ? 1 : 0;
}
