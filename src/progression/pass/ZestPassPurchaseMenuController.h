#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;

/// The screen after the purchase of the season pass.
class ZestPassPurchaseMenuController : public Component {
public:
    static constexpr const char* menuState = "ZEST_PASS_UNLOCKED";

    static void Describe(Description<ZestPassPurchaseMenuController>& d);

    void OnEnable() override;

private:
    Ref<Text> nameText;
    Ref<Image> promoImage;
};
