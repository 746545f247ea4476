#pragma once

#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"

/// Throws a sprite along its object's forward onto meshes, so that it follows kerbs and slopes. The sprite's top
/// points along the object's up. It fades over the far half of its depth.
class ProjectedShadow : public Renderer {
public:
    Ref<Sprite> sprite;
    Color color{0, 0, 0, 0.5f};
    /// Half the height.
    float size = 1;
    /// Width by height.
    float aspect = 1;
    /// How far it reaches.
    float depth = 6;
    /// The mesh renderers on these layers, switched on or not, are targets from the first drawn frame on.
    LayerMask layers;

    static void Describe(Description<ProjectedShadow>& d);

    void AddTarget(const Ref<MeshRenderer>& target);
    void RemoveTarget(const Ref<MeshRenderer>& target);
    /// Looks for the targets on `layers` again.
    void ReadTargets();

    Box Bounds() const override;

protected:
    bool IsEmpty() const override { return !sprite || color.a <= 0; }
    void Collect(DrawList& list) override;
    Ref<Texture> OwnTexture() const override { return sprite ? sprite->texture : nullptr; }

private:
    /// From the box that reaches from -1 to 1 in x and y and from 0 to 1 in z.
    Matrix BoxToWorld() const;
    void CoverTarget(const MeshRenderer& target, const Matrix& worldToBox);
    void CoverTriangle(const std::array<Vec3, 3>& corners);

    std::vector<Ref<MeshRenderer>> targets;
    bool targetsRead = false;
    std::vector<ColorVertex> vertices;
    std::vector<std::uint32_t> indices;
};
