#pragma once

#include "engine/scene/Component.h"

#include <string>

class Image;
class Sprite;
class Text;

/// So much of something that a bundle holds.
class BundleReward : public Component {
public:
    static void Describe(Description<BundleReward>& d);

    /// Without a sprite the icon stays.
    void SetRewardIconAndText(const Ref<Sprite>& rewardSprite, const std::string& rewardAmount);

private:
    Ref<Image> rewardIcon;
    Ref<Text> rewardText;
};
