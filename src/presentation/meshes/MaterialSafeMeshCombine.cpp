/*
 * Merges the meshes below a root into one, with a sub-mesh for each material name. Renderers under
 * ignored objects are dropped first, the rest are split into groups by material, each group is
 * merged in the root's space, and the results are joined on the root's renderer. Only then are the
 * old renderers removed, because the merge reads their meshes.
 */
#include "presentation/meshes/MaterialSafeMeshCombine.h"

#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "presentation/meshes/MeshExtension.h"

#include <algorithm>
#include <ranges>

namespace {

struct MaterialGroup {
    Ref<Material> material;
    std::vector<MeshPart> parts;
};

// An empty material counts as the name "", so sub-meshes without a material share a group. The
// view points into the material, which has to outlive it.
std::string_view NameOf(const Ref<Material>& material) {
    return material ? std::string_view(material->name) : "";
}

// Groups stand in the order in which their names are first met, and the first material of a name
// serves for all. Renderers with materials (a, b), (b) and (a) give two groups of two parts each.
// Sub-meshes and materials are paired by index, so a renderer whose counts differ adds no parts.
std::vector<MaterialGroup> GroupByMaterial(std::span<const Ref<MeshRenderer>> renderers, const SceneObject& root) {
    std::vector<MaterialGroup> groups;
    for (const Ref<MeshRenderer>& renderer : renderers) {
        if (!renderer->mesh || renderer->mesh->triangles.size() != renderer->shared.size())
            continue;
        const Matrix toRoot = MeshExtension::PlacementIn(*renderer->transform, *root.transform);
        for (int subMesh = 0; subMesh < std::ssize(renderer->shared); ++subMesh) {
            const Ref<Material>& material = renderer->shared[subMesh];
            auto group = std::ranges::find(groups, NameOf(material), [](auto& each) { return NameOf(each.material); });
            if (group == groups.end())
                group = groups.insert(group, {material, {}});
            group->parts.push_back({renderer->mesh, subMesh, toRoot});
        }
    }
    return groups;
}

// Children that are not among the merged renderers move to the root and keep their place in the
// world. With A above B above C, and only C a stranger, B goes first and hands C to the root; then
// A goes.
void DestroyButKeepStrangers(SceneObject& merged, SceneObject& root, std::span<const Ref<MeshRenderer>> renderers) {
    for (const Ref<SceneObject>& child : merged.Children())
        if (std::ranges::none_of(renderers, [&](auto& renderer) { return renderer->object == child; }))
            child->SetParent(&root, Keep::World);
    merged.Destroy();
}

} // namespace

Ref<MeshRenderer> MaterialSafeMeshCombine::MeshCombine(SceneObject& root, bool destroyObjects,
                                                       std::span<const Ref<SceneObject>> ignored) {
    std::vector<Ref<MeshRenderer>> renderers = root.AllInChildren<MeshRenderer>();
    std::erase_if(renderers, [&](const Ref<MeshRenderer>& renderer) {
        return std::ranges::any_of(ignored, [&](auto& each) { return each && renderer->object->IsWithin(*each); });
    });

    std::vector<MeshPart> subMeshes;
    std::vector<Ref<Material>> materials;
    for (const MaterialGroup& group : GroupByMaterial(renderers, root)) {
        // The first merge makes one sub-mesh of a group, the later one keeps the groups apart.
        // Meshes and materials are pushed together, so sub-mesh i is drawn with material i.
        subMeshes.push_back({Mesh::Merge(group.parts, true, true)});
        materials.push_back(group.material);
    }
    const Ref<MeshRenderer> combined = root.Get<MeshRenderer>() ? root.Get<MeshRenderer>() : root.Add<MeshRenderer>();
    combined->mesh = Mesh::Merge(subMeshes, false, false);
    combined->shared = std::move(materials);

    // The root's own renderer may be in the list, and it now holds the result, so it must not be
    // removed with the others.
    std::erase(renderers, combined);
    // From the leaves up, so that what is kept leaves its parent before that goes with an object above it.
    for (const Ref<MeshRenderer>& renderer : renderers | std::views::reverse) {
        if (destroyObjects)
            DestroyButKeepStrangers(*renderer->object, root, renderers);
        else
            renderer->Destroy();
    }
    return combined;
}
