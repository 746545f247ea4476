/*
 * Takes a camera's place and projection once and answers what is visible and how large it appears.
 * FindPlanes derives the planes from viewProjection, so it must run after that is set. World
 * positions have `eye` subtracted before they meet a plane.
 */
#include "engine/render/View.h"

#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

View::View(const Camera& camera)
    : eye(camera.transform->Position()), right(camera.transform->Right()), up(camera.transform->Up()),
      forward(camera.transform->Forward()), perspective(!camera.orthographic), layers(camera.sees),
      layerDistance(camera.layerDistance) {
    const Matrix projection = camera.Projection();
    viewProjection = projection * Matrix::From({}, Inverse(camera.transform->Rotation()));
    zoom = std::abs(projection.columns[1].y);
    FindPlanes();
}

View::View(Vec2 pixels) {
    // Maps x from 0 to pixels.x onto -1 to 1, and y likewise.
    viewProjection = Matrix::From({-1, -1, 0}, {}, {2 / pixels.x, 2 / pixels.y, 0});
    FindPlanes();
}

bool View::Sees(const Box& worldBounds, Layer layer) const {
    if (!layers.Has(layer))
        return false;
    const float reach = layerDistance[layer.index];
    return Sees(worldBounds) && (reach <= 0 || SquaredDistance(worldBounds.Nearest(eye), eye) <= Square(reach));
}

bool View::Sees(const Box& worldBounds) const {
    const Vec3 centre = worldBounds.Centre() - eye;
    const Vec3 half = worldBounds.Size() * 0.5f;
    // A box is out if even its corner farthest along a plane's normal lies behind that plane. Only
    // the sign counts, so the normals needn't have length one.
    for (const Plane& plane : planes)
        if (plane.Distance(centre) + Dot(Abs(plane.normal), half) < 0)
            return false;
    return true;
}

float View::HeightOnScreen(Vec3 position, float size) const {
    // With `zoom` 1 in perspective, size 1 at distance 5 takes 1 / 10 of the height.
    return size * zoom / (perspective ? 2 * Distance(position, eye) : 2);
}

void View::FindPlanes() {
    const Matrix rows = Transpose(viewProjection);
    for (std::size_t i = 0; i < planes.size(); ++i) {
        const Vec4 side = rows.columns[3] + rows.columns[i / 2] * (i % 2 == 0 ? 1.0f : -1.0f);
        planes[i] = {side.XYZ(), side.w};
    }
}
