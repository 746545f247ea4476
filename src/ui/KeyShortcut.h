#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

#include <vector>

/// Lets keys press the button on its object, unless a popup lies over it.
class KeyShortcut : public Component {
public:
    static void Describe(Description<KeyShortcut>& d);
    void OnFrame() override;

    std::vector<Key> keys;

private:
    bool IsUnderPopup() const;

    /// One key presses one button, even if that uncovers another with the same key.
    static inline int lastUsedFrame = -1;
};

/// A tap, a click, Enter or Space in this frame: what cuts a camera flight short.
bool IsSkipPressed();
