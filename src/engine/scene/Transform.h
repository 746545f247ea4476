#pragma once

#include "engine/math/Matrix.h"
#include "engine/scene/Component.h"

/// Hears of a transform's changes in the world, where asking each step would cost too much.
class TransformWatcher {
public:
    /// It or one above was moved, turned or scaled. Told once, until its place in the world is read again.
    /// It must only take a note: the tree is in the middle of the change.
    virtual void OnMoved() = 0;
    /// It or one above has got another parent, or its object another layer.
    virtual void OnRearranged() = 0;

protected:
    ~TransformWatcher() = default;
};

/// Where an object stands, in its parent and in the world. It is every object's first component.
class Transform : public Component {
public:
    static void Describe(Description<Transform>& d);

    Vec3 LocalPosition() const { return localPosition; }
    Quat LocalRotation() const { return localRotation; }
    Vec3 LocalEuler() const { return localRotation.Euler(); }
    Vec3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(Quat rotation);
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quat::FromEuler(degrees)); }
    void SetLocalScale(Vec3 scale);
    void SetLocalPose(Vec3 position, Quat rotation, Vec3 scale);

    Vec3 Position() const { return World().matrix.Position(); }
    Quat Rotation() const { return World().rotation; }
    Vec3 Euler() const { return Rotation().Euler(); }
    /// Exact unless an unevenly scaled parent shears it.
    Vec3 WorldScale() const;
    void SetPosition(Vec3 position);
    void SetRotation(Quat rotation);
    void SetEuler(Vec3 degrees) { SetRotation(Quat::FromEuler(degrees)); }
    void SetPose(Vec3 position, Quat rotation);

    Vec3 Right() const { return Rotation() * Vec3::right; }
    Vec3 Up() const { return Rotation() * Vec3::up; }
    Vec3 Forward() const { return Rotation() * Vec3::forward; }
    Vec3 ToWorld(Vec3 point) const { return World().matrix.Point(point); }
    Vec3 ToLocal(Vec3 point) const;
    /// Directions are turned, not scaled.
    Vec3 DirectionToWorld(Vec3 direction) const { return Rotation() * direction; }
    Vec3 DirectionToLocal(Vec3 direction) const { return Inverse(Rotation()) * direction; }
    const Matrix& LocalToWorld() const { return World().matrix; }
    Matrix WorldToLocal() const { return Inverse(World().matrix); }

    /// About its own axes.
    void Turn(Vec3 eulerDegrees) { SetLocalRotation(localRotation * Quat::FromEuler(eulerDegrees)); }
    void LookAt(Vec3 point, Vec3 up = Vec3::up) { SetRotation(LookRotation(point - Position(), up)); }

    Transform* Parent() const { return parent; }
    /// Another number whenever the place in the world may have changed, for those who keep something that follows it.
    std::uint32_t Version() const { return World().version; }
    void Watch(TransformWatcher& watcher) { watchers.push_back(&watcher); }
    void Unwatch(TransformWatcher& watcher) { std::erase(watchers, &watcher); }

protected:
    /// A setter has changed the local position, rotation or scale.
    virtual void OnMoved() {}
    /// The object has got another parent.
    virtual void OnParentChanged() {}
    /// A child came, went, changed its place among the others, or was activated or deactivated.
    virtual void OnChildrenChanged() {}
    /// A component of the object came, went, or was switched on or off.
    virtual void OnComponentsChanged() {}

    /// Without `OnMoved`, for a derived class that computes the position itself.
    void PlaceQuietly(Vec3 position);

private:
    friend class Life;
    friend class SceneObject;

    struct Placement {
        Matrix matrix;
        Quat rotation;
        std::uint32_t version = 0;
        bool stale = true;
    };

    const Placement& World() const {
        if (world.stale)
            Refresh();
        return world;
    }
    void Refresh() const;
    void MarkStale();
    void Moved();
    void TellRearranged(bool withChildren);
    void SetObjectActive(bool active);

    Vec3 localPosition;
    Quat localRotation;
    Vec3 localScale = Vec3::one;
    Transform* parent = nullptr;
    SceneObject* owner = nullptr;
    mutable Placement world;
    std::vector<TransformWatcher*> watchers;
};
