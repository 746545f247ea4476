#pragma once

#include "engine/interface/RectTransform.h"

/// Keeps its rectangle on the part of the screen that no notch or rounded corner hides. Its parent fills the screen.
class SafeArea : public UiComponent {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Fit();
};
