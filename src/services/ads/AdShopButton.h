#pragma once

#include "engine/scene/Component.h"

#include <string>

class Image;
class LayoutItem;
class Material;
class Text;

/// The free chest on the home screen. Its tokens come back with time: each pays for one chest after an advertisement,
/// and as long as all are there, the next chest needs none.
class AdShopButton : public Component {
public:
    static void Describe(Description<AdShopButton>& d);

    void OnEnable() override;
    void OnLateFrame() override;

    void OnFreeChestButton();

private:
    Ref<SceneObject> toggleRoot, adIcon;
    Ref<Text> freeChestText, adLoadingText, timerText, tokenCounterText;
    Ref<Image> chestIcon;
    Ref<Material> lockMaterial;
};
