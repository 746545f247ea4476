#pragma once

#include "engine/render/Material.h"
#include "engine/render/View.h"

#include <span>
#include <vector>

class Mesh;

/// Among transparent things lower sorting layers are drawn first, then lower orders, then those further away.
using SortingLayer = int;

struct ColorVertex {
    Vec3 position;
    Color32 color;
    Vec2 uv;
};

/// Geometry that is made anew each frame: the interface, particles, trails. It is copied when it is added.
struct Triangles {
    std::span<const ColorVertex> vertices;
    std::span<const std::uint32_t> indices;
    /// Stands in for the material's "_MainTex".
    Ref<Texture> texture{};
    /// Empty: vertex colour times texture, blended, seen from both sides.
    Ref<Material> material{};
    Matrix toWorld{};
    SortingLayer sortingLayer = 0;
    int order = 0;
    bool depthTest = true;
    /// For `texture`.
    Wrap wrap = Wrap::Clamp;
    /// It lies on another surface and must win over it.
    bool decal = false;
    /// Where it counts as being when sorted, in the world. Left out: the origin of `toWorld`.
    std::optional<Vec3> centre{};
};

/// A mesh with one material for each sub-mesh. Further materials draw the last sub-mesh again.
struct PlacedMesh {
    const Mesh& mesh;
    std::span<const Ref<Material>> materials;
    Matrix toWorld;
    SortingLayer sortingLayer = 0;
    int order = 0;
    const Texture* lightMap = nullptr;
    Vec4 lightMapPlace{1, 1, 0, 0};
    float sunShare = 1;
    float density = 1;
    /// For a skinned mesh: from the mesh's space to the world, relative to the eye. `toWorld` then only tells
    /// mirroring.
    std::span<const Matrix> bones{};
    int influences = 4;
    Box posedBounds{};
};

/// All that one camera, or the overlay, draws in one frame. Those who listen to `Render::collecting` add to it;
/// things that sort as equal keep the order in which they came.
class DrawList {
public:
    static constexpr std::size_t mostBones = 48;

    struct Range {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    struct Item {
        const Material* material = nullptr;
        /// Empty for `Triangles`, which lie in the list's own vertices and indices.
        const Mesh* mesh = nullptr;
        const Texture* mainTexture = nullptr;
        const Texture* lightMap = nullptr;
        Vec4 lightMapPlace{1, 1, 0, 0};
        float sunShare = 1;
        float density = 1;
        /// Relative to the eye.
        Matrix toWorld{};
        Range ranges{};
        Range boneRows{};
        int influences = 0;
        Wrap mainWrap = Wrap::Repeat;
        bool depthTest = true;
        bool decal = false;
        SortingLayer sortingLayer = 0;
        int order = 0;
        float distance = 0;
    };

    /// Empty for the overlay, which lies over all cameras and whose units are pixels from the lower left.
    const Camera* camera = nullptr;
    View view{Vec2::one};

    void Add(const Triangles& triangles);
    void Add(const PlacedMesh& placed);

    // For the renderer itself.
    void Begin(const Camera* drawingCamera, const View& seen);
    void Sort();
    std::span<const Item* const> Opaque() const { return opaque; }
    std::span<const Item* const> Transparent() const { return transparent; }
    std::span<const Range> RangesOf(const Item& item) const;
    std::span<const Vec4> BoneRowsOf(const Item& item) const;
    std::span<const ColorVertex> Vertices() const { return vertices; }
    std::span<const std::uint32_t> Indices() const { return indices; }

private:
    Matrix RelativeToEye(Matrix toWorld) const;
    float DistanceForSorting(Vec3 point) const;
    Range AddBones(std::span<const Matrix> bones);
    void AddSeenPieces(const PlacedMesh& placed, std::size_t subMesh, Item& item);

    std::vector<Item> items;
    std::vector<const Item*> opaque, transparent;
    std::vector<Range> ranges;
    std::vector<Vec4> boneRows;
    std::vector<ColorVertex> vertices;
    std::vector<std::uint32_t> indices;
};
