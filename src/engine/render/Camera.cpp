/*
 * Converts points between world, viewport and screen, and builds the projection that these
 * conversions share. Screen points go through viewport points, and those through the camera's
 * local space, so a projection or aspect set by hand affects all of them. Enabled cameras stand in
 * a roster, from which the main one is picked.
 */
#include "engine/render/Camera.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/render/Render.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <cmath>

void Camera::Describe(Description<Camera>& d) {
    d.Field("fieldOfView", &Camera::fieldOfView);
    d.Field("narrowestAspect", &Camera::narrowestAspect);
    d.Field("orthographic", &Camera::orthographic);
    d.Field("orthographicSize", &Camera::orthographicSize);
    d.Field("near", &Camera::near);
    d.Field("far", &Camera::far);
    d.Field("order", &Camera::order);
    d.Field("sees", &Camera::sees);
    d.Field("clicks", &Camera::clicks);
    d.Field("layerDistance", &Camera::layerDistance);
    d.Field("viewport", &Camera::viewport);
    d.Field("clear", &Camera::clear);
    d.Field("background", &Camera::background);
    d.Field("depthTexture", &Camera::depthTexture);
}

// A tagged camera ends the search at once, even if it is orthographic or has a target. The
// fallback is therefore returned only after the whole roster was seen, and is null if no camera
// fits.
Ref<Camera> Camera::Main() {
    Camera* second = nullptr;
    for (Camera* camera : Roster<Camera>::All()) {
        if (camera->IsDestroyed())
            continue;
        if (camera->object->tag == "MainCamera")
            return camera;
        if (!second && !camera->orthographic && !camera->target)
            second = camera;
    }
    return second;
}

void Camera::Render() {
    Render::Draw(*this);
}

float Camera::Aspect() const {
    const Rect pixels = PixelRect();
    // An aspect set by hand wins. The 1 avoids a division by zero while the target has no height.
    return ownAspect.value_or(pixels.height > 0 ? pixels.width / pixels.height : 1);
}

float Camera::HalfHeightAt(float distance) const {
    if (orthographic)
        return orthographicSize;
    // Below the narrowest aspect the height grows so that the width stays. With 1.5 wanted and
    // 0.75 given the factor is 2, and the half width is that of an aspect of 1.5. The default of 0
    // changes nothing.
    return distance * std::tan(fieldOfView * degreesToRadians / 2) * std::max(1.0f, narrowestAspect / Aspect());
}

Matrix Camera::Projection() const {
    if (ownProjection)
        return *ownProjection;
    const float depth = far - near;
    // Depth maps `near` to -1 and `far` to 1, as in the perspective below, but w stays 1, so size
    // doesn't depend on distance.
    if (orthographic) {
        const Vec3 scale{1 / (orthographicSize * Aspect()), 1 / orthographicSize, 2 / depth};
        return Matrix::From({0, 0, -(far + near) / depth}, {}, scale);
    }
    const float zoom = 1 / HalfHeightAt(1);
    // Written column by column. The 1 in the third column copies the distance ahead into w, and
    // dividing by w then makes distant things smaller.
    return {{{zoom / Aspect(), 0, 0, 0},
             {0, zoom, 0, 0},
             {0, 0, (far + near) / depth, 1},
             {0, 0, -2 * far * near / depth, 0}}};
}

Rect Camera::PixelRect() const {
    return RectIn(target ? target->Size() : Screen::Size());
}

Rect Camera::RectIn(Vec2 size) const {
    return Rect::Between(Scale(viewport.Min(), size), Scale(viewport.Max(), size));
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Vec3 local = transform->DirectionToLocal(point - transform->Position());
    const Vec4 projected = Projection() * Vec4{local.x, local.y, local.z, 1};
    // In perspective this is a point level with the eye, which has no place in the picture. Points
    // behind the eye do get one, but mirrored, so callers must look at the sign of z.
    if (projected.w == 0)
        return {};
    return {projected.x / projected.w / 2 + 0.5f, projected.y / projected.w / 2 + 0.5f, local.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    return transform->Position() + transform->DirectionToWorld(ViewportToLocal(point));
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Rect pixels = PixelRect();
    const Vec3 share = WorldToViewport(point);
    return {pixels.x + share.x * pixels.width, pixels.y + share.y * pixels.height, share.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
    return ViewportToWorld(ScreenToViewport(point));
}

Vec3 Camera::ScreenToViewport(Vec3 point) const {
    const Rect pixels = PixelRect();
    return {(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z};
}

Line Camera::ScreenRay(Vec2 point) const {
    const Vec3 share = ScreenToViewport({point.x, point.y, near});
    // Two points at the same place in the picture, one unit apart in depth, give the direction.
    // Taking the difference in local space keeps the camera's position, and its rounding far from
    // the origin, out of it.
    const Vec3 way = ViewportToLocal(share.WithZ(near + 1)) - ViewportToLocal(share);
    return {ViewportToWorld(share), Normalise(transform->DirectionToWorld(way))};
}

void Camera::OnEnable() {
    Roster<Camera>::Enter(this);
}

void Camera::OnDisable() {
    Roster<Camera>::Leave(this);
}

// Undoes the projection for a known depth. A point straight ahead at that depth supplies the
// projected z and w; x and y are then multiplied by w to reverse the division in
// `WorldToViewport`. An x of 0.75 becomes 0.5 * w, for example. The inverse leads back to local
// space, and z is put back exactly.
Vec3 Camera::ViewportToLocal(Vec3 point) const {
    const Matrix projection = Projection();
    const Vec4 ahead = projection * Vec4{0, 0, point.z, 1};
    const Vec4 projected{(point.x * 2 - 1) * ahead.w, (point.y * 2 - 1) * ahead.w, ahead.z, ahead.w};
    return (Inverse(projection) * projected).XYZ().WithZ(point.z);
}
