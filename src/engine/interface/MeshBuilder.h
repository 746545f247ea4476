#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Shapes.h"

#include <span>
#include <vector>

class Texture;

/// The triangles of a graphic, in its rectangle's own space.
class MeshBuilder {
public:
    /// A run of triangles with one texture; without one, the graphic's.
    struct Part {
        Ref<Texture> texture;
        std::uint32_t firstIndex = 0;
    };

    std::vector<Vec3> positions;
    std::vector<Color32> colors;
    std::vector<Vec2> uvs;
    std::vector<std::uint32_t> indices;

    void Clear();
    int VertexCount() const { return static_cast<int>(positions.size()); }
    /// Gives the vertex's number.
    int AddVertex(Vec2 position, Color32 color, Vec2 uv = {});
    void AddTriangle(int a, int b, int c);
    /// Lower left, upper left, upper right, lower right.
    void AddQuad(const Rect& area, Color32 color, const Rect& uv = {0, 0, 1, 1});
    /// The two triangles between four vertices that go round a quad.
    void JoinQuad(int firstVertex);
    /// For the triangles that are added from now on.
    void UseTexture(const Ref<Texture>& texture);
    /// Gives the number of the first new vertex.
    int Append(const MeshBuilder& other);

    /// Cuts away all where `Dot(position, normal)` is less than `least`.
    void Cut(Vec2 normal, float least);
    void CutTo(const Rect& area);

    std::span<const Part> Parts() const { return parts; }
    std::span<const std::uint32_t> IndicesOf(const Part& part) const;

private:
    std::uint32_t AddBetween(std::uint32_t from, std::uint32_t to, float weight);
    void AddCutTriangle(std::span<const std::uint32_t> corners, Vec2 normal, float least);

    std::vector<Part> parts;
};
