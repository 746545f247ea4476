#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

#include <vector>

class Image;

/// Lets keys press the button on its object, unless a popup, the top layer or the cover of a load lies over it.
class KeyShortcut : public Component {
public:
    static void Describe(Description<KeyShortcut>& d);
    void OnFrame() override;
    void OnDisable() override;
    /// The keys of this frame have served, and press no button.
    static void TakeKeys();
    /// Whether a key has pressed a button in this frame.
    static bool HasTakenKey();

    std::vector<Key> keys;
    /// For what a slip of the finger must not do: the key has to stay down for so many real seconds.
    float holdTime = 0;
    /// It fills meanwhile. It is shown and hidden with its parent, which tells the player to keep holding.
    Ref<Image> holdBar;

private:
    bool CanPress() const;
    void Press();
    Routine Hold();
    void HideHoldBar();

    /// One key presses one button, even if that uncovers another with the same key.
    static inline int lastUsedFrame = -1;

    RoutineHandle holding;
};

/// A tap, a click, Enter or Space in this frame: what cuts a camera flight short.
bool IsSkipPressed();
