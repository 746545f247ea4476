#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;

/// Tells in words how the season has ended, and claims its chest.
class SeasonEndPopupController : public Component {
public:
    static void Describe(Description<SeasonEndPopupController>& d);

    void OnEnable() override;
    void ClaimRewardChest();

private:
    Ref<Text> subHeaderText, rankRewardText;
    Ref<Image> rankImage, chestImage;
};
