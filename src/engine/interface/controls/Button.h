#pragma once

#include "engine/base/Event.h"
#include "engine/interface/controls/Control.h"

/// In content: {"clicked": "MenuScreen.Close"}.
class Button : public Control {
public:
    Event<> clicked;

    static void Describe(Description<Button>& d);

    void OnPointerClick(const Pointer& pointer) override;
};
