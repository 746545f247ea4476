#pragma once

#include "core/widgets/AnimatedButton.h"

class DynamicImage;
class DynamicImageStyle;

/// A button that shows whether it is disabled by the style of a `DynamicImage`.
class DynamicImageAnimatedButton : public AnimatedButton {
public:
    Ref<DynamicImage> targetImage;
    Ref<DynamicImageStyle> selectedStyle;
    Ref<DynamicImageStyle> disabledStyle;

    DynamicImageAnimatedButton();
    static void Describe(Description<DynamicImageAnimatedButton>& d);

protected:
    void OnState(State newState) override;
};
