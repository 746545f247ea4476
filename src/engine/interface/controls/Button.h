#pragma once

#include "engine/base/Event.h"
#include "engine/interface/controls/Control.h"

/// In content: {"clicked": "MenuScreen.Close"}.
class Button : public Control {
public:
    Event<> clicked;

    static void Describe(Description<Button>& d);
    /// Whether a click is being answered just now: what opens meanwhile has been asked for.
    static bool IsAnswering() { return clicksInWork > 0; }

    void OnPointerClick(const Pointer& pointer) override;

private:
    static inline int clicksInWork = 0;
};
