/*
 * Copies font, colour and sizes from a text style to the label on the same object, and does
 * nothing if either is missing.
 */
#include "core/widgets/StyledText.h"

#include "core/TextDef.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Font.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

void StyledText::Describe(Description<StyledText>& d) {
    d.Field("textStyleDef", &StyledText::textStyleDef);
}

void StyledText::OnEnable() {
    const Ref<Text> label = Get<Text>();
    if (!label || !textStyleDef)
        return;
    label->SetFont(textStyleDef->fontAsset);
    label->SetColor(textStyleDef->fontColor);
    label->SetSize(textStyleDef->defaultFontSize);
    label->SetMinSize(textStyleDef->minFontSize);
    // The default size is also the maximum, so the size range ends there.
    label->SetMaxSize(textStyleDef->defaultFontSize);
}
