#pragma once

#include "ui/popups/PopupController.h"

class Image;

/// The popup that sells the season pass: the season's looks, and how much of the season is left. `ZestPassPopupHelper`
/// beside it has the prices.
class ZestPassPopupController : public PopupController {
public:
    static void Describe(Description<ZestPassPopupController>& d);

    void OnEnable() override;
    void OnFrame() override;

private:
    void EligibleForPlusTiers() const;

    Ref<Text> playerNameText, timeLeftText;
    Ref<Image> promoImage, promoGlowImage, backgroundImage, backgroundExtraImage, headerImage;
    /// The offer of the pass alone, and that of the pass with and without ten tiers.
    Ref<SceneObject> singleButton, doubleButton;
};
