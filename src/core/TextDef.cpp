/*
 * Ties the names of a text style's fields to its members, so that a description can reach them.
 */
#include "core/TextDef.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Font.h"

void TextDef::Describe(Description<TextDef>& d) {
    d.Field("fontAsset", &TextDef::fontAsset);
    d.Field("defaultFontSize", &TextDef::defaultFontSize);
    d.Field("minFontSize", &TextDef::minFontSize);
    d.Field("fontColor", &TextDef::fontColor);
}
