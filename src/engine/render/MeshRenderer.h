/*
 * A renderer for which its own place is one case of many: Collect passes the transform's matrix to
 * CollectAt, so both fill the list in the same way.
 */
#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Transform.h"

/// Draws a mesh, with one material for each sub-mesh.
class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;

    static void Describe(Description<MeshRenderer>& d);

    Box Bounds() const override;

protected:
    bool IsEmpty() const override { return !mesh; }
    const Ref<Material>& DefaultMaterial() const override;
    void Collect(DrawList& list) override { CollectAt(list, transform->LocalToWorld()); }
    void CollectAt(DrawList& list, const Matrix& place) override;
};
