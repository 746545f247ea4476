/*
 * Makes sprites from a description or straight from a picture, and turns their pixel area into
 * texture coordinates.
 */
#include "engine/render/Sprite.h"

#include "engine/assets/Content.h"
#include "engine/assets/DescribedFile.h"
#include "engine/describe/Description.h"

void Sprite::Describe(Description<Sprite>& d) {
    d.Field("texture", &Sprite::texture);
    d.Field("area", &Sprite::area);
    d.Field("border", &Sprite::border);
    d.Field("padding", &Sprite::padding);
    d.Field("pivot", &Sprite::pivot);
    d.Field("pixelsPerUnit", &Sprite::pixelsPerUnit);
}

// A description sets the fields itself; a picture is loaded as a texture, or throws, and gets
// `Create`'s default area.
Ref<Sprite> Sprite::Import(const std::string& path) {
    const std::string file = Content::Complete(path, {".json", ".png", ".jpg"});
    if (file.ends_with(".json"))
        return ReadDescribedFile<Sprite>(file);
    return Create(Assets::LoadOrThrow(Assets::KindOf<Texture>(), file).As<Texture>());
}

Ref<Sprite> Sprite::Create(const Ref<Texture>& texture, Rect area) {
    Ref<Sprite> sprite = MakeLinked<Sprite>();
    sprite->name = texture->name;
    sprite->texture = texture;
    sprite->area = area;
    sprite->OnFieldsRead();
    return sprite;
}

// An area of all zeroes stands for the whole texture.
void Sprite::OnFieldsRead() {
    if (texture && area == Rect{})
        area = Rect::Between({}, texture->Size());
}

Rect Sprite::Uv() const {
    if (!texture)
        return {0, 0, 1, 1};
    const Vec2 size = texture->Size();
    // An area at (64, 0) of 32 by 32 pixels in a texture of 128 by 64 gives 0.5, 0, 0.25 and 0.5.
    return {area.x / size.x, area.y / size.y, area.width / size.x, area.height / size.y};
}
