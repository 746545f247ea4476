/*
 * Adds a mesh with its materials and lighting values to a draw list at a given placement; without
 * a mesh it adds nothing, and the bounds are a default box moved by the transform.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/describe/Description.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/BuiltIn.h"
#include "engine/scene/Transform.h"

void MeshRenderer::Describe(Description<MeshRenderer>& d) {
    d.Base<Renderer>();
    d.Field("mesh", &MeshRenderer::mesh);
}

Box MeshRenderer::Bounds() const {
    return (mesh ? mesh->bounds : Box{}).Transformed(transform->LocalToWorld());
}

const Ref<Material>& MeshRenderer::DefaultMaterial() const {
    return BuiltIn::Standard();
}

void MeshRenderer::CollectAt(DrawList& list, const Matrix& place) {
    // The mesh is dereferenced just below, so this test has to come first.
    if (!mesh)
        return;
    list.Add(PlacedMesh{.mesh = *mesh,
                        .materials = shared,
                        .toWorld = place,
                        .sortingLayer = sortingLayer,
                        .order = order,
                        .lightMap = Atmosphere::LightMap(lightMap),
                        .lightMapPlace = lightMapPlace,
                        .sunShare = sunShare,
                        .density = density});
}
