/*
 * Keeps a transform's local position, rotation and scale, from which the world matrix and rotation
 * are worked out when needed. Setters for world values convert into the parent's space and go
 * through the local setters. A change marks this transform and those below as stale and tells
 * their watchers; `Refresh` later recomputes and clears the mark.
 */
#include "engine/scene/Transform.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

void Transform::Describe(Description<Transform>& d) {
    d.Method("SetActive", &Transform::SetObjectActive);
}

void Transform::SetLocalPosition(Vec3 position) {
    localPosition = position;
    Moved();
}

void Transform::SetLocalRotation(Quat rotation) {
    localRotation = Normalise(rotation);
    Moved();
}

void Transform::SetLocalScale(Vec3 scale) {
    localScale = scale;
    Moved();
}

void Transform::SetLocalPose(Vec3 position, Quat rotation, Vec3 scale) {
    localPosition = position;
    localRotation = Normalise(rotation);
    localScale = scale;
    Moved();
}

// Measures each matrix column along the object's own rotated axis. Unlike a length this keeps the
// sign, so a mirrored axis gives -2 and not 2.
Vec3 Transform::WorldScale() const {
    if (!parent)
        return localScale;
    const Matrix& matrix = LocalToWorld();
    return {Dot(matrix.columns[0].XYZ(), Right()), Dot(matrix.columns[1].XYZ(), Up()),
            Dot(matrix.columns[2].XYZ(), Forward())};
}

void Transform::SetPosition(Vec3 position) {
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Transform::SetRotation(Quat rotation) {
    SetLocalRotation(parent ? Inverse(parent->Rotation()) * rotation : rotation);
}

// Sets both in one step, so that `Moved` runs once.
void Transform::SetPose(Vec3 position, Quat rotation) {
    if (parent)
        SetLocalPose(parent->ToLocal(position), Inverse(parent->Rotation()) * rotation, localScale);
    else
        SetLocalPose(position, rotation, localScale);
}

// Undoes the parents first, then the own position, rotation and scale. At position 10 with scale 2
// and no rotation, 16 becomes (16 - 10) / 2 = 3. An axis of scale 0 gives 0 instead of a division
// by zero.
Vec3 Transform::ToLocal(Vec3 point) const {
    const Vec3 scaled = Inverse(localRotation) * ((parent ? parent->ToLocal(point) : point) - localPosition);
    const auto unscale = [](float value, float scale) { return scale == 0 ? 0 : value / scale; };
    return {unscale(scaled.x, localScale.x), unscale(scaled.y, localScale.y), unscale(scaled.z, localScale.z)};
}

// Leaves out this transform's own `OnMoved`; watchers are still told through `MarkStale`.
void Transform::PlaceQuietly(Vec3 position) {
    localPosition = position;
    MarkStale();
}

void Transform::Refresh() const {
    const Matrix local = Matrix::From(localPosition, localRotation, localScale);
    // The parent's `World()` has to come first, since the next line reads the parent's stored
    // rotation directly.
    world.matrix = parent ? parent->World().matrix * local : local;
    world.rotation = parent ? parent->world.rotation * localRotation : localRotation;
    ++world.version;
    world.stale = false;
}

// All below a stale transform are stale too, so the walk ends at the first one that is.
void Transform::MarkStale() {
    if (world.stale)
        return;
    world.stale = true;
    // Because of the test above, watchers hear of the first move after a refresh and not of
    // further ones until the next.
    for (TransformWatcher* watcher : watchers)
        watcher->OnMoved();
    owner->ForEachChildEvenLeaving([](SceneObject& child) { child.transform->MarkStale(); });
}

void Transform::Moved() {
    MarkStale();
    OnMoved();
}

void Transform::TellRearranged(bool withChildren) {
    for (TransformWatcher* watcher : watchers)
        watcher->OnRearranged();
    if (withChildren)
        owner->ForEachChildEvenLeaving([](SceneObject& child) { child.transform->TellRearranged(true); });
}

void Transform::SetObjectActive(bool active) {
    owner->SetActive(active);
}
