#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

class GpuMesh;
class Mesh;
class MeshPieces;

/// The bones that move a vertex, the strongest first.
struct BoneWeights {
    std::array<std::uint8_t, 4> bones{};
    std::array<float, 4> weights{1, 0, 0, 0};
};

struct MeshPart {
    Ref<Mesh> mesh;
    int subMesh = 0;
    Matrix matrix{};
};

/// Vertices and triangles, all readable and writable. In content: "Models/Kart.glb#Body".
/// A triangle is seen from the side where its corners run clockwise.
class Mesh : public Asset {
public:
    /// One value for each position, or absent.
    template<class T>
    using Channel = std::optional<std::vector<T>>;

    std::vector<Vec3> positions;
    Channel<Vec3> normals;
    Channel<Vec4> tangents;
    /// The second is for the light map.
    std::array<Channel<Vec2>, 4> uvs;
    Channel<Color32> colors;
    Channel<BoneWeights> weights;
    std::vector<Matrix> bindPoses;
    /// For each sub-mesh three indices a triangle.
    std::vector<std::vector<std::uint32_t>> triangles;
    Box bounds;

    static Ref<Mesh> Import(const std::string& path);
    /// Keeps the order of parts and vertices; each part brings the vertices that its sub-mesh uses.
    static Ref<Mesh> Merge(std::span<const MeshPart> parts, bool oneSubMesh, bool applyMatrices);

    /// Call one of them after a change; what is drawn follows only then.
    void RecalculateBounds();
    void MarkChanged();

    const MeshPieces& Pieces() const;
    const GpuMesh& OnGpu() const;

private:
    mutable std::shared_ptr<const MeshPieces> pieces;
    mutable std::shared_ptr<const GpuMesh> onGpu;
};
