#pragma once

#include "engine/assets/Asset.h"
#include "engine/interface/Image.h"

/// The look of a `DynamicImage`.
class DynamicImageStyle : public Asset {
public:
    Ref<Material> ImageMaterial;

    static void Describe(Description<DynamicImageStyle>& d);
};

/// A skewed image for a material that draws the shape itself. In place of a tint its vertices carry its width and
/// height, as shares of the screen's, in red and green; blue tells how far canvas groups have faded it.
class DynamicImage : public Image {
public:
    // In degrees: the upper edge goes to the right, the right edge up.
    float SkewX = 6.15f;
    float SkewY = 0;
    Ref<DynamicImageStyle> ImageStyle;
    Color32 sizeColor;

    static void Describe(Description<DynamicImage>& d);

    void SetStyle(const Ref<DynamicImageStyle>& style);

    void OnFieldsRead() override;
    void Build(MeshBuilder& mesh) override;
    Color32 Tinted(Color32 vertex, Color tint) const override;
};
