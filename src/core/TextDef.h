#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"

class Font;

/// One style of text, which labels take over by a widget.
class TextDef : public Asset {
public:
    static void Describe(Description<TextDef>& d);

    Ref<Font> fontAsset;
    float defaultFontSize = 0;
    float minFontSize = 0;
    Color fontColor;
};
