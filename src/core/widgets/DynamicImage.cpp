/*
 * Builds an ordinary image mesh, then skews it and replaces its vertex colours with data for the
 * style's material. SetStyle brings in that material, and Tinted later writes the fade into blue
 * alone, so the size in red and green survives.
 */
#include "core/widgets/DynamicImage.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/render/Material.h"

void DynamicImageStyle::Describe(Description<DynamicImageStyle>& d) {
    d.Field("ImageMaterial", &DynamicImageStyle::ImageMaterial);
}

void DynamicImage::Describe(Description<DynamicImage>& d) {
    d.Base<Image>();
    d.Field("SkewX", &DynamicImage::SkewX);
    d.Field("SkewY", &DynamicImage::SkewY);
    d.Field("ImageStyle", &DynamicImage::ImageStyle);
}

void DynamicImage::SetStyle(const Ref<DynamicImageStyle>& style) {
    ImageStyle = style;
    SetMaterial(style ? style->ImageMaterial : nullptr);
}

void DynamicImage::OnFieldsRead() {
    Image::OnFieldsRead();
    // A style read from data hasn't passed through SetStyle yet. A material that is already there
    // is kept.
    if (ImageStyle && !GetMaterial())
        SetStyle(ImageStyle);
}

void DynamicImage::Build(MeshBuilder& mesh) {
    Image::Build(mesh);
    const Rect area = GetRect().Local();
    sizeColor = Color{area.width / Screen::Size().x, area.height / Screen::Size().y, 0, 0.01f};
    // A height of 100 at 6.15 degrees moves the upper edge by about 10.8; the lower edge stays.
    const float topShift = area.height * std::tan(SkewX * degreesToRadians);
    const float rightShift = area.width * std::tan(SkewY * degreesToRadians);
    for (Vec3& position : mesh.positions) {
        position += Vec3{topShift * InverseLerp(area.y, area.Max().y, position.y),
                         rightShift * InverseLerp(area.x, area.Max().x, position.x), 0};
    }
    mesh.colors.assign(mesh.colors.size(), sizeColor);
}

Color32 DynamicImage::Tinted(Color32 vertex, Color tint) const {
    // Reversed: an alpha of 1 gives 0, and 0.25 gives about 191.
    vertex.b = Color32(Color::white.WithAlpha(1 - tint.a)).a;
    return vertex;
}
