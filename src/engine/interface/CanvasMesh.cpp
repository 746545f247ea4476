#include "engine/interface/CanvasMesh.h"

#include "engine/interface/Graphic.h"
#include "engine/render/Texture.h"

#include <algorithm>

namespace {

/// Clear graphics are there to catch pointers, often all over the screen; drawing them would be costly.
bool IsClear(const MeshBuilder& mesh) {
    return std::ranges::all_of(mesh.colors, [](Color32 color) { return color.a == 0; });
}

} // namespace

void CanvasMesh::Update(const Canvas& canvas) {
    GatherPlacements(canvas, placements);
    std::erase_if(placements, [](const Placement& placement) { return placement.tint.a <= 0; });
    if (IsUpToDate())
        return;

    shown.clear();
    vertices.clear();
    indices.clear();
    batches.clear();
    for (const Placement& placement : placements) {
        Add(placement);
        shown.push_back({placement, placement.graphic->MeshVersion()});
    }
}

void CanvasMesh::AddTo(DrawList& list, const Matrix& toWorld) const {
    for (const Batch& batch : batches) {
        list.Add(Triangles{.vertices = vertices,
                           .indices = Indices().subspan(batch.firstIndex, batch.indexCount),
                           .texture = batch.texture,
                           .material = batch.material,
                           .toWorld = toWorld,
                           .order = batch.order,
                           .depthTest = list.camera != nullptr});
    }
}

bool CanvasMesh::IsUpToDate() const {
    return std::ranges::equal(placements, shown, [](const Placement& now, const Shown& before) {
        return now.graphic->MeshVersion() == before.meshVersion && now.LooksLike(before.placement);
    });
}

void CanvasMesh::Add(const Placement& placement) {
    const MeshBuilder& mesh = placement.graphic->Decorated();
    if (IsClear(mesh))
        return;
    if (!placement.window) {
        AddTriangles(mesh, placement.toCanvas, placement);
        return;
    }
    masked.Append(mesh);
    for (Vec3& position : masked.positions)
        position = placement.toCanvas.Point(position);
    masked.CutTo(*placement.window);
    if (!masked.indices.empty())
        AddTriangles(masked, Matrix{}, placement);
    masked.Clear();
}

void CanvasMesh::AddTriangles(const MeshBuilder& mesh, const Matrix& toCanvas, const Placement& placement) {
    const auto firstVertex = static_cast<std::uint32_t>(vertices.size());
    const bool tinted = placement.tint != Color::white;
    for (int i = 0; i < mesh.VertexCount(); ++i) {
        const Color32 color = tinted ? placement.graphic->Tinted(mesh.colors[i], placement.tint) : mesh.colors[i];
        vertices.push_back({toCanvas.Point(mesh.positions[i]), color, mesh.uvs[i]});
    }
    for (const MeshBuilder::Part& part : mesh.Parts()) {
        const std::span<const std::uint32_t> partIndices = mesh.IndicesOf(part);
        if (partIndices.empty())
            continue;
        Batch& batch = BatchFor(part.texture ? part.texture : placement.graphic->GetTexture(), placement);
        batch.indexCount += partIndices.size();
        for (const std::uint32_t index : partIndices)
            indices.push_back(firstVertex + index);
    }
}

CanvasMesh::Batch& CanvasMesh::BatchFor(const Ref<Texture>& texture, const Placement& placement) {
    const Ref<Material>& material = placement.graphic->GetMaterial();
    if (!batches.empty()) {
        Batch& last = batches.back();
        if (last.texture == texture && last.material == material && last.order == placement.order)
            return last;
    }
    return batches.emplace_back(Batch{texture, material, placement.order, static_cast<std::uint32_t>(indices.size())});
}
