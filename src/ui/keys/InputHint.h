#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;

/// Makes the CanvasGroup on its object, such as a key cap, show only to those who play with keys, or only to the
/// others.
class InputHint : public Component {
public:
    static void Describe(Description<InputHint>& d);
    void OnCreate() override;
    void OnLateFrame() override;

    bool isForKeys = true;

private:
    Ref<CanvasGroup> group;
};
