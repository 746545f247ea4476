#pragma once

#include "engine/interface/MeshBuilder.h"
#include "engine/interface/RectTransform.h"

class Material;

/// Something that a canvas draws in a rectangle; by itself a plain quad. An object has one graphic at most.
///
/// Its mesh is built when somebody asks for it, so one that is never drawn costs nothing.
/// In content: {"color", "material", "texture", "takesPointer"}.
class Graphic : public UiComponent {
public:
    /// Whether a pointer stops here. It is then told to this object or the nearest one above that listens.
    bool takesPointer = true;

    static void Describe(Description<Graphic>& d);

    Color GetColor() const { return color; }
    void SetColor(Color tint);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
    /// Empty for the plain look.
    const Ref<Material>& GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> look);
    /// Empty for the material's texture, or else white.
    virtual Ref<Texture> GetTexture() const;
    void SetTexture(Ref<Texture> picture);

    /// The mesh has to be built anew. A change of size or texture is noticed without it.
    void MarkChanged() { changed = true; }
    /// Fills an empty mesh.
    virtual void Build(MeshBuilder& mesh);
    /// The rectangle, a whole number of pixels in width and height.
    Rect PixelRect() const;
    /// Whether a pointer at a point of the rectangle's own space is on it.
    virtual bool IsHit(Vec2 point) const;

    /// A vertex's colour under the tint of the groups and controls above it.
    virtual Color32 Tinted(Color32 vertex, Color tint) const { return Color(vertex) * tint; }

    /// What `Build` gives for things as they are now.
    const MeshBuilder& Built();
    /// The same over its shadow and outline.
    const MeshBuilder& Decorated();
    /// Another number, never used before, whenever `Decorated` or its look has changed.
    std::uint64_t MeshVersion();

    void OnFieldsRead() override { MarkChanged(); }
    void OnEnable() override;

protected:
    /// The mesh for changing in place, until it is built again.
    MeshBuilder& Edit();
    /// Adds the shape of `face`, grown by `width` all round.
    virtual void AddOutline(MeshBuilder& mesh, const MeshBuilder& face, float width);

private:
    /// What a mesh depends on that changes without the graphic being told.
    struct Basis {
        Rect area;
        float unitsPerPixel = 0;
        const Texture* texture = nullptr;

        bool operator==(const Basis&) const = default;
    };

    void Refresh();
    void Decorate(const Outline* outline, const Shadow* shadow);

    Color color;
    Ref<Material> material;
    Ref<Texture> texture;

    MeshBuilder built;
    MeshBuilder decorated;
    Basis basis;
    std::uint64_t version = 0;
    std::uint64_t decoratedVersion = 0;
    bool changed = true;
};
