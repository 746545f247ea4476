#pragma once

#include "engine/interface/MeshBuilder.h"
#include "engine/interface/Placement.h"
#include "engine/render/DrawList.h"

/// The triangles of all graphics of a canvas, in its space, cut by their masks and joined into as few batches as their
/// order allows. They are only put together anew when something has changed.
class CanvasMesh {
public:
    struct Batch {
        Ref<Texture> texture;
        Ref<Material> material;
        int order = 0;
        std::uint32_t firstIndex = 0;
        std::uint32_t indexCount = 0;
    };

    void Update(const Canvas& canvas);
    void AddTo(DrawList& list, const Matrix& toWorld) const;

    std::span<const ColorVertex> Vertices() const { return vertices; }
    std::span<const std::uint32_t> Indices() const { return indices; }

private:
    struct Shown {
        Placement placement;
        std::uint64_t meshVersion = 0;
    };

    bool IsUpToDate() const;
    void Add(const Placement& placement);
    void AddTriangles(const MeshBuilder& mesh, const Matrix& toCanvas, const Placement& placement);
    Batch& BatchFor(const Ref<Texture>& texture, const Placement& placement);

    std::vector<Placement> placements;
    std::vector<Shown> shown;
    MeshBuilder masked;
    std::vector<ColorVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<Batch> batches;
};
