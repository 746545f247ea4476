#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Image;
class Sprite;
class Text;

/// Shows a place in the race, as a large number with a small suffix: either in words or in pictures.
class PositionUIController : public Component {
public:
    static void Describe(Description<PositionUIController>& d);

    /// From 1.
    void SetPosition(int pos);

    bool useOnlyText = false;
    Ref<Text> positionText;
    int suffixSize = 80;

    std::vector<Ref<Sprite>> numberSprites;
    /// For the first, the second, the third, and all others.
    std::vector<Ref<Sprite>> suffixSprites;
    Ref<Image> position, positionSuffix;
    bool setNativeSize = false;

private:
    void ShowText(int pos);
    void ShowSprites(int pos);
};
