/*
 * Paints many materials into one texture by photographing them. `Paint` builds a short-lived scene
 * with one square for each material, renders it once through an orthographic camera and tears it
 * down. `CellOf` lays out the grid both for the squares and for the uvs that `CharacterBaker`
 * fits, so both must pass the same index and count.
 */
#include "presentation/characters/CharacterAtlas.h"

#include "engine/program/Program.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace {

// Far from the origin, so that other objects on the garage layer there stay out of the picture.
constexpr Vec3 easelPosition{100, 100, 100};

/// From 0 to 1. It has no normals, so the items' shaders leave it unlit.
Ref<Mesh> UnitSquare() {
    const Ref<Mesh> square = MakeLinked<Mesh>();
    square->positions = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
    // The uvs equal the positions, so a cell shows its material's whole texture once.
    square->uvs[0] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    square->triangles = {{0, 1, 2, 0, 2, 3}};
    square->RecalculateBounds();
    return square;
}

Camera& AddEaselCamera(const Ref<SceneObject>& easel) {
    Camera& camera = *SceneObject::CreateEmpty("Camera", easel)->Add<Camera>();
    // Centred on the unit square with a half height of 0.5, it sees exactly 0 to 1 of a square
    // target. The cells lie 0.2 in front of it, between near and far.
    camera.transform->SetLocalPosition({0.5f, 0.5f, -0.2f});
    camera.orthographic = true;
    camera.orthographicSize = 0.5f;
    camera.near = 0.01f;
    camera.far = 1;
    camera.clear = Camera::Clear::Color;
    camera.sees = Layer::Named("garage");
    return camera;
}

} // namespace

Rect CharacterAtlas::CellOf(std::size_t item, std::size_t itemCount) {
    // 17 items need 5 columns with a side of 0.2. Item 6 of 10 is in row 1, column 2, which gives
    // {0.5, 0.25, 0.25, 0.25}.
    std::size_t columns = 4;
    while (columns * columns < itemCount)
        ++columns;
    const std::size_t row = item / columns, column = item % columns;
    const float side = 1.0f / columns;
    return {column * side, row * side, side, side};
}

Ref<Texture> CharacterAtlas::Paint(std::span<const Ref<Material>> materials, int side) {
    const Ref<RenderTexture> atlas = RenderTexture::Create(side, side, /*withDepth*/ false, /*withMipmaps*/ true);
    // Without drawing, callers still get a texture of the right size, only unpainted.
    if (!Program::IsDrawn())
        return atlas;

    const Ref<SceneObject> easel = SceneObject::CreateEmpty("Easel");
    easel->transform->SetLocalPosition(easelPosition);
    const Ref<Mesh> square = UnitSquare();
    for (std::size_t item = 0; item < materials.size(); ++item) {
        const Rect cell = CellOf(item, materials.size());
        MeshRenderer& renderer = *SceneObject::CreateEmpty("Cell", easel)->Add<MeshRenderer>();
        renderer.transform->SetLocalPose({cell.x, cell.y, 0}, Quat::identity, {cell.Size().x, cell.Size().y, 1});
        renderer.mesh = square;
        renderer.shared = {materials[item]};
    }
    Camera& camera = AddEaselCamera(easel);
    // After all children exist, since the layer is handed down to them and the camera sees no
    // other.
    easel->SetLayer(Layer::Named("garage"), true);
    camera.target = atlas;
    camera.Render();
    // At once, as the next atlas is painted at the same spot and would show these squares too.
    easel->DestroyNow();
    return atlas;
}
