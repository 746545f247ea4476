#pragma once

#include "engine/scene/Component.h"

#include <string_view>

class Image;
class KartSkinDef;
class Text;

/// Shows the paint job that a player gets for having installed the game through a link.
class DeeplinkRewardPopupHelper : public Component {
public:
    static constexpr std::string_view chestName = "deeplinkReward";

    static void Describe(Description<DeeplinkRewardPopupHelper>& d);
    /// Anybody can write a link, but the server gives only what its chest holds.
    static bool IsOnOffer(std::string_view rewardId);

    void ShowDeeplinkReward(std::string_view rewardId);

private:
    static Ref<KartSkinDef> FindSkin(std::string_view id);

    Ref<Image> rewardImage;
    Ref<Text> headerField, itemNameHeaderField;
};
