#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <string_view>

class CanvasGroup;

/// Makes the CanvasGroup on its object, such as a key cap, show only to those who play with keys, or only to the
/// others.
class InputHint : public Component {
public:
    static void Describe(Description<InputHint>& d);
    /// Of a text that says what to press: `key` + "_KEYS" for those who play with keys, and `key` for the others.
    static std::string KeyFor(std::string_view key);

    void OnCreate() override;
    void OnLateFrame() override;

    bool isForKeys = true;

private:
    Ref<CanvasGroup> group;
};
