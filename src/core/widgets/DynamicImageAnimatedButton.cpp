/*
 * Swaps the target image's style when the button's state changes. Every state but Disabled shows
 * selectedStyle.
 */
#include "core/widgets/DynamicImageAnimatedButton.h"

#include "core/widgets/DynamicImage.h"
#include "engine/describe/Description.h"

DynamicImageAnimatedButton::DynamicImageAnimatedButton() {
    // White, so that the disabled look comes from disabledStyle and not from a tint as well.
    disabledTint = Color::white;
}

void DynamicImageAnimatedButton::Describe(Description<DynamicImageAnimatedButton>& d) {
    d.Base<AnimatedButton>();
    d.Field("targetImage", &DynamicImageAnimatedButton::targetImage);
    d.Field("selectedStyle", &DynamicImageAnimatedButton::selectedStyle);
    d.Field("disabledStyle", &DynamicImageAnimatedButton::disabledStyle);
}

void DynamicImageAnimatedButton::OnState(State newState) {
    if (targetImage)
        targetImage->SetStyle(newState == State::Disabled ? disabledStyle : selectedStyle);
}
