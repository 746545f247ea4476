#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Image;
class Sprite;

/// Makes the pointing hand tap, also while the game stands still.
class MenuTutorialHandController : public Component {
public:
    static void Describe(Description<MenuTutorialHandController>& d);

    void OnFrame() override;

private:
    Ref<Image> fingerImage;
    std::vector<Ref<Sprite>> animationSprites;
    float spriteChangeInterval = 0.5f;
    float spriteChangeTimer = 0;
    std::size_t currentSpriteIndex = 0;
};
