#pragma once

#include "core/widgets/AnimatedButton.h"

class Image;

/// A button that raises `onHoldPress` in place of a click once it has been held for `holdTime` seconds.
class AnimatedHoldButton : public AnimatedButton {
public:
    float holdTime = 0.5f;
    Event<> onHoldPress;
    /// Shows how far the hold has come.
    Ref<Image> fillImage;

    static void Describe(Description<AnimatedHoldButton>& d);

    void OnFrame() override;
    void OnDisable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerUp(const Pointer& pointer) override;
    void OnPointerExit(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;

private:
    void ShowProgress();

    bool isTapping = false;
    float currentTapTime = 0;
};
