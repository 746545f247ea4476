/*
 * Turns collider settings into shapes and passes each change on to a proxy, which stands for the
 * collider in the physics world. Setters only report that the shape is out of date. The proxy
 * later asks MakeShape for a new one, with the object's world scale.
 */
#include "engine/physics/Collider.h"

#include "engine/describe/Description.h"
#include "engine/physics/Body.h"
#include "engine/physics/ColliderProxy.h"
#include "engine/render/Mesh.h"

#include <algorithm>

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::Describe(Description<Collider>& d) {
    d.Field("trigger", &Collider::trigger);
}

void Collider::OnEnable() {
    // Made the first time it is switched on and kept from then on, so OnDisable can count on it.
    if (!proxy)
        proxy = std::make_unique<ColliderProxy>(*this);
    proxy->Join();
}

void Collider::OnDisable() {
    proxy->Leave();
}

Ref<Body> Collider::Owner() const {
    return InParents<Body>();
}

void Collider::ShapeChanged() {
    // Without a proxy there is no shape to renew yet; the first one is built from the values as
    // they are then.
    if (proxy)
        proxy->OnShapeChanged();
}

void BoxCollider::Describe(Description<BoxCollider>& d) {
    d.Base<Collider>();
    d.Field("center", &BoxCollider::center);
    d.Field("size", &BoxCollider::size);
}

void BoxCollider::SetCenter(Vec3 value) {
    center = value;
    ShapeChanged();
}

void BoxCollider::SetSize(Vec3 value) {
    size = value;
    ShapeChanged();
}

std::unique_ptr<ColliderShape> BoxCollider::MakeShape(Vec3 scale) const {
    return ColliderShape::OfBox(Scale(center, scale), Scale(size, scale));
}

void SphereCollider::Describe(Description<SphereCollider>& d) {
    d.Base<Collider>();
    d.Field("center", &SphereCollider::center);
    d.Field("radius", &SphereCollider::radius);
}

void SphereCollider::SetCenter(Vec3 value) {
    center = value;
    ShapeChanged();
}

void SphereCollider::SetRadius(float value) {
    radius = value;
    ShapeChanged();
}

std::unique_ptr<ColliderShape> SphereCollider::MakeShape(Vec3 scale) const {
    // A mirrored axis counts by its size: scale (-3, 1, 2) and radius 0.5 give 1.5.
    const Vec3 growth = Abs(scale);
    return ColliderShape::OfSphere(Scale(center, scale), radius * std::max({growth.x, growth.y, growth.z}));
}

void MeshCollider::Describe(Description<MeshCollider>& d) {
    d.Base<Collider>();
    d.Field("mesh", &MeshCollider::mesh);
}

void MeshCollider::SetMesh(Ref<Mesh> value) {
    mesh = std::move(value);
    ShapeChanged();
}

std::unique_ptr<ColliderShape> MeshCollider::MakeShape(Vec3 scale) const {
    return mesh ? ColliderShape::OfMesh(*mesh, scale) : nullptr;
}
