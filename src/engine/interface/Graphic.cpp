/*
 * Keeps a mesh for each graphic and builds it lazily. `Built`, `Decorated`, `MeshVersion` and
 * `Edit` go through `Refresh`, which calls `Build` again if the graphic was marked changed or its
 * basis differs. Each rebuild or edit takes a fresh number, by which `Decorated` sees that its
 * copy with shadow and outline is stale.
 */
#include "engine/interface/Graphic.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace {

// Shared by all graphics, so two meshes never carry the same number. The first one handed out is
// 1, which differs from the 0 that a graphic starts with.
std::uint64_t lastVersion = 0;

/// Moves the vertices from `first` on and gives them one colour, as opaque as they were.
void MakeSilhouette(MeshBuilder& mesh, int first, Vec2 offset, Color color) {
    for (int i = first; i < mesh.VertexCount(); ++i) {
        mesh.positions[i] += Vec3{offset.x, offset.y, 0};
        // The alphas multiply: a shadow of 0.5 under a vertex of 0.5 comes out at 0.25.
        mesh.colors[i] = color.WithAlpha(color.a * Color(mesh.colors[i]).a);
    }
}

} // namespace

void Graphic::Describe(Description<Graphic>& d) {
    d.Field("color", &Graphic::color);
    d.Field("material", &Graphic::material);
    d.Field("texture", &Graphic::texture);
    d.Field("takesPointer", &Graphic::takesPointer);
    d.Method("SetColor", &Graphic::SetColor);
    d.Method("SetAlpha", &Graphic::SetAlpha);
}

void Graphic::SetColor(Color tint) {
    if (std::exchange(color, tint) != tint)
        MarkChanged();
}

void Graphic::SetMaterial(Ref<Material> look) {
    material = std::move(look);
    MarkChanged();
}

Ref<Texture> Graphic::GetTexture() const {
    return texture;
}

void Graphic::SetTexture(Ref<Texture> picture) {
    texture = std::move(picture);
    MarkChanged();
}

void Graphic::Build(MeshBuilder& mesh) {
    mesh.AddQuad(PixelRect(), color);
}

Rect Graphic::PixelRect() const {
    const Rect area = GetRect().Local();
    const Canvas* canvas = Canvas::RootOf(GetRect());
    if (!canvas || canvas->mode == Canvas::Mode::World)
        return area;
    const float pixel = Canvas::UnitsPerPixel();
    // With 0.5 units to a pixel, a width of 10.3 is 20.6 pixels, rounded to 21, which gives 10.5.
    // The corner stays where it is.
    return {area.x, area.y, Round(area.width / pixel) * pixel, Round(area.height / pixel) * pixel};
}

bool Graphic::IsHit(Vec2 point) const {
    return GetRect().Local().Contains(point);
}

const MeshBuilder& Graphic::Built() {
    Refresh();
    return built;
}

const MeshBuilder& Graphic::Decorated() {
    Refresh();
    const RectTransform::Parts& parts = GetRect().GetParts();
    if (!parts.outline && !parts.shadow)
        return built;
    if (std::exchange(decoratedVersion, version) != version)
        Decorate(parts.outline, parts.shadow);
    return decorated;
}

std::uint64_t Graphic::MeshVersion() {
    Refresh();
    return version;
}

void Graphic::OnEnable() {
    MarkChanged();
    GetRect().MarkLayoutChanged();
}

MeshBuilder& Graphic::Edit() {
    // A pending rebuild has to come first, or it would later wipe out the edits.
    Refresh();
    version = ++lastVersion;
    return built;
}

void Graphic::AddOutline(MeshBuilder& mesh, const MeshBuilder& face, float width) {
    constexpr int copies = 8;
    for (int i = 0; i < copies; ++i) {
        const float angle = 2 * pi * static_cast<float>(i) / copies;
        // The copies are shifted in steps of 45 degrees. `Append` gives the first vertex of the
        // new copy, so the earlier ones are not moved again.
        MakeSilhouette(mesh, mesh.Append(face), Vec2{std::cos(angle), std::sin(angle)} * width, Color::white);
    }
}

void Graphic::Refresh() {
    const Basis now{GetRect().Local(), Canvas::UnitsPerPixel(), GetTexture().Get()};
    if (!changed && now == basis)
        return;
    // Cleared before `Build`, so that a `MarkChanged` made while building leads to another build.
    changed = false;
    basis = now;
    version = ++lastVersion;
    built.Clear();
    Guarded("Build", [&] { Build(built); });
}

void Graphic::Decorate(const Outline* outline, const Shadow* shadow) {
    decorated.Clear();
    if (shadow) {
        if (outline)
            AddOutline(decorated, built, outline->Width());
        else
            decorated.Append(built);
        MakeSilhouette(decorated, 0, shadow->Offset(), shadow->GetColor());
    }
    if (outline) {
        // The shadow's vertices end here and must keep their colour.
        const int first = decorated.VertexCount();
        AddOutline(decorated, built, outline->Width());
        MakeSilhouette(decorated, first, {}, outline->GetColor());
    }
    decorated.Append(built);
}
