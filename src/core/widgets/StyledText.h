#pragma once

#include "engine/scene/Component.h"

class TextDef;

/// Gives the label beside it a text style whenever it is enabled.
class StyledText : public Component {
public:
    Ref<TextDef> textStyleDef;

    static void Describe(Description<StyledText>& d);

    void OnEnable() override;
};
