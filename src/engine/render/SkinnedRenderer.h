#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

/// Draws a mesh that follows its bones, which stand in the order of the mesh's bind poses.
class SkinnedRenderer : public Renderer {
public:
    Ref<Mesh> mesh;
    std::vector<Ref<SceneObject>> bones;
    /// How many of a vertex's weights count: 1, 2 or 4.
    int influences = 4;
    /// Holds the mesh in every pose, in this object's space.
    Box localBounds = Box::Around({}, Vec3::one);

    static void Describe(Description<SkinnedRenderer>& d);

    Box Bounds() const override;
    /// The mesh as it is posed now, in this object's space.
    Ref<Mesh> Bake() const;

protected:
    bool IsEmpty() const override { return !mesh; }
    const Ref<Material>& DefaultMaterial() const override;
    void Collect(DrawList& list) override;
    void CollectAt(DrawList& list, const Matrix& place) override;

private:
    void Add(DrawList& list, std::span<const Matrix> pose, Box bounds) const;
    void Pose(const Matrix& fromWorld, std::vector<Matrix>& matrices) const;
};
