#pragma once

#include "engine/scene/SceneObject.h"

#include <memory>

class Body;
class ColliderProxy;
class ColliderShape;
class Mesh;

/// A volume that queries find and bodies meet, if their layers may. It follows its object's transform and scale.
class Collider : public Component {
public:
    static void Describe(Description<Collider>& d);

    Collider();
    ~Collider() override;

    void OnEnable() override;
    void OnDisable() override;

    /// The nearest body on its object or above; may be empty.
    Ref<Body> Owner() const;

    /// Reports what enters it instead of being solid.
    bool trigger = false;

protected:
    void ShapeChanged();

private:
    friend class Body;
    friend class ColliderProxy;
    friend class Meetings;

    /// May be null.
    virtual std::unique_ptr<ColliderShape> MakeShape(Vec3 scale) const = 0;

    std::unique_ptr<ColliderProxy> proxy;
};

/// In content: "center", "size".
class BoxCollider : public Collider {
public:
    static void Describe(Description<BoxCollider>& d);

    Vec3 Center() const { return center; }
    Vec3 Size() const { return size; }
    void SetCenter(Vec3 value);
    void SetSize(Vec3 value);

private:
    std::unique_ptr<ColliderShape> MakeShape(Vec3 scale) const override;

    Vec3 center;
    Vec3 size = Vec3::one;
};

/// In content: "center", "radius". It grows with the largest of its object's three scales.
class SphereCollider : public Collider {
public:
    static void Describe(Description<SphereCollider>& d);

    void SetCenter(Vec3 value);
    void SetRadius(float value);

private:
    std::unique_ptr<ColliderShape> MakeShape(Vec3 scale) const override;

    Vec3 center;
    float radius = 0.5f;
};

/// The triangles of a "mesh": a surface without an inside, for ground and walls. It never meets another of its kind,
/// and cannot carry a free body.
class MeshCollider : public Collider {
public:
    static void Describe(Description<MeshCollider>& d);

    /// Also after the mesh itself was changed.
    void SetMesh(Ref<Mesh> value);

private:
    std::unique_ptr<ColliderShape> MakeShape(Vec3 scale) const override;

    Ref<Mesh> mesh;
};
