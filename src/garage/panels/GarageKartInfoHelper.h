#pragma once

#include "engine/scene/Component.h"

#include <string>

class AnimatedButton;
class Image;
class Text;
struct BackendCar;

/// The next step for the kart on the garage's stage: the challenge and the price of its next level, or the offer of the
/// one blueprint that it still lacks.
class GarageKartInfoHelper : public Component {
public:
    static void Describe(Description<GarageKartInfoHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnKartChanged(const std::string& kartId);
    void Refresh();
    void ShowNextLevel(const BackendCar& car) const;
    void OnKartUpgraded();
    void OnUpgradePressed();
    void OnUnlockButtonClick();

    Ref<Text> kartDescriptionText, challengeText, challengeProgressText;
    Ref<Text> upgradePartPriceText, upgradeCurrencyPriceText;
    Ref<Image> challengeProgressFillImage, kartImage;
    Ref<AnimatedButton> upgradeButton;
    Ref<SceneObject> upgradeIndicator, normalUpgradeContainer, maxLevelContainer, kartCardRoot;

    std::string currentKart;
};
