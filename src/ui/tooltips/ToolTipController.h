#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Text;

/// The bubble of a tooltip. It fades away when its time is over or when it is tapped.
class ToolTipController : public Component {
public:
    static void Describe(Description<ToolTipController>& d);

    void Set(const std::string& text, float duration);
    void Close();

    void OnPointerClick(const Pointer&) override { Close(); }
    /// It goes with its popup, or it would be back when that opens again.
    void OnDisable() override;

private:
    Ref<Text> contentText;
    float animationDuration = 0.18f;
    bool isClosing = false;
};

/// What an info button calls.
class OpenTooltip : public Component {
public:
    static void Describe(Description<OpenTooltip>& d);

    void OnPress();

    /// The parameters fill {0}, {1} ...
    std::string LocalizationKey;
    std::vector<std::string> Parameters;
    /// Shown in place of the key's text, if there is one.
    std::string Text;
};
