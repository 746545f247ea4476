#include "engine/render/Renderer.h"

#include "engine/describe/Description.h"
#include "engine/render/BuiltIn.h"
#include "engine/render/Render.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"

namespace {

// Only the renderers whose visibility somebody hears are culled in an unseen run. Who hears is settled at the end of
// the frame in which a renderer is enabled, when its object has all its components.
std::vector<Ref<Renderer>> newlyEnabled;
std::vector<Ref<Renderer>> watched;

bool IsWatched(const Renderer& renderer) {
    return std::ranges::any_of(renderer.object->ComponentView(), [](const Component* component) {
        return component->Overrides(Callback::Visible) || component->Overrides(Callback::Invisible);
    });
}

} // namespace

void Renderer::Describe(Description<Renderer>& d) {
    d.Field("shared", &Renderer::shared);
    d.Field("lightMap", &Renderer::lightMap);
    d.Field("lightMapPlace", &Renderer::lightMapPlace);
    d.Field("sortingLayer", &Renderer::sortingLayer);
    d.Field("order", &Renderer::order);
}

void Renderer::TellVisibility() {
    for (const Ref<Renderer>& renderer : newlyEnabled)
        if (renderer && IsWatched(*renderer) && std::ranges::find(watched, renderer) == watched.end())
            watched.push_back(renderer);
    newlyEnabled.clear();
    std::erase(watched, Ref<Renderer>());

    for (const Ref<Renderer>& renderer : watched) {
        if (!renderer || renderer->IsVisible() == renderer->toldVisible)
            continue;
        renderer->toldVisible = !renderer->toldVisible;
        if (renderer->toldVisible)
            renderer->object->Tell(Callback::Visible, "OnVisible", [](Component& each) { each.OnVisible(); });
        else
            renderer->object->Tell(Callback::Invisible, "OnInvisible", [](Component& each) { each.OnInvisible(); });
    }
}

Ref<Material> Renderer::Own(int index) {
    if (index == 0 && shared.empty())
        shared.emplace_back();
    Ref<Material>& material = shared.at(index);
    owned.resize(shared.size());
    if (!material || material != owned[index])
        material = owned[index] = Material::Create(material ? material : DefaultMaterial());
    return material;
}

bool Renderer::IsVisible() const {
    if (!IsActiveAndEnabled() || IsDestroyed() || IsEmpty())
        return false;
    const Box bounds = Bounds();
    return std::ranges::any_of(Render::Views(),
                               [&](const View& view) { return view.Sees(bounds, object->GetLayer()); });
}

void Renderer::Offer(DrawList& list) {
    const bool forOverlay = !list.camera;
    if (hiddenByDetail || IsInOverlay() != forOverlay || IsEmpty())
        return;
    if ((forOverlay || list.view.Sees(Bounds(), object->GetLayer())) && !IsDestroyed())
        Collect(list);
}

void Renderer::Rehearse(DrawList& list, const Matrix& place) {
    if (IsInOverlay() == !list.camera)
        CollectAt(list, place);
}

void Renderer::OnEnable() {
    Roster<Renderer>::Enter(this);
    newlyEnabled.emplace_back(this);
}

void Renderer::OnDisable() {
    Roster<Renderer>::Leave(this);
}

const Ref<Material>& Renderer::DefaultMaterial() const {
    return BuiltIn::Flat();
}

void Renderer::CollectAt(DrawList& list, const Matrix& place) {
    constexpr std::array<ColorVertex, 1> vertices{};
    constexpr std::array<std::uint32_t, 3> indices{};
    Triangles triangles = TrianglesOf(vertices, indices);
    triangles.toWorld = place;
    list.Add(triangles);
}

Triangles Renderer::TrianglesOf(std::span<const ColorVertex> vertices, std::span<const std::uint32_t> indices) const {
    return {.vertices = vertices,
            .indices = indices,
            .texture = OwnTexture(),
            .material = shared.empty() ? nullptr : shared[0],
            .sortingLayer = sortingLayer,
            .order = order,
            .centre = Bounds().Centre()};
}
