/*
 * Makes, moves, finds and removes objects in the tree, and hands the changes of state to `Life`.
 * The creators and `SetParent` keep one order: attach below a parent, set the pose if one is
 * wanted, and settle last, when place and parent are final. An object without a given parent goes
 * below the hidden top of a scene, so the member `parent` can be set where `Parent()` gives none.
 * Code here has to choose between the two with care.
 */
#include "engine/scene/SceneObject.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/describe/Types.h"
#include "engine/scene/Life.h"
#include "engine/scene/ObjectReader.h"
#include "engine/scene/SceneSwitch.h"
#include "engine/time/Routines.h"

#include <algorithm>

namespace {

struct Pose {
    Vec3 position;
    Quat rotation;
    Vec3 scale;

    static Pose InWorld(const Transform& transform) {
        return {transform.Position(), transform.Rotation(), transform.WorldScale()};
    }

    // The own scale is set to one first, so that `WorldScale` then gives what the parents alone
    // contribute along the object's final axes. The rotation must therefore be set before that is
    // read. For a wanted scale of 6 below parents that give 2, the own scale becomes 3.
    void GiveTo(Transform& transform) const {
        transform.SetLocalScale(Vec3::one);
        transform.SetPose(position, rotation);
        const Vec3 inherited = transform.WorldScale();
        Vec3 own = scale;
        // Where the parents flatten an axis to 0, no own scale can bring it back, so the wanted
        // value is kept undivided.
        for (int axis = 0; axis < 3; ++axis)
            own[axis] /= inherited[axis] == 0 ? 1 : inherited[axis];
        transform.SetLocalScale(own);
    }
};

// Needs an open scene if no parent is given: without one, `ActiveTop` throws.
SceneObject& ParentOrActiveScene(const Ref<SceneObject>& parent) {
    return parent ? *parent : SceneSwitch::ActiveTop();
}

// The reference is a parameter by value, so the routine holds its own across the wait. It is
// tested afterwards because the object may be gone by then.
Routine DestroyLater(Ref<SceneObject> object, float gameSeconds) {
    co_await Seconds(gameSeconds);
    if (object)
        object->Destroy();
}

} // namespace

Ref<SceneObject> SceneObject::Create(const Ref<SceneObject>& original, const Ref<SceneObject>& parent, Keep keep) {
    const Ref<SceneObject> copy = &Life::CopyTree(*original);
    Life::Attach(*copy, ParentOrActiveScene(parent));
    // The default keeps the copied local values, so the copy lies relative to its new parent as
    // the original does to its own. With `Keep::World` it lands where the original stands.
    if (keep == Keep::World)
        Pose::InWorld(*original->transform).GiveTo(*copy->transform);
    Life::Settle(*copy);
    return copy;
}

Ref<SceneObject> SceneObject::Create(const Ref<SceneObject>& original, Vec3 position, Quat rotation,
                                     const Ref<SceneObject>& parent) {
    const Ref<SceneObject> copy = &Life::CopyTree(*original);
    Life::Attach(*copy, ParentOrActiveScene(parent));
    // Position and rotation are meant in the world even below a parent, and the copy's local scale
    // stays.
    copy->transform->SetPose(position, rotation);
    Life::Settle(*copy);
    return copy;
}

Ref<SceneObject> SceneObject::CreateEmpty(std::string name, const Ref<SceneObject>& parent,
                                          const TypeInfo& transformType) {
    const Ref<SceneObject> object = &Life::NewObject(std::move(name), transformType);
    object->layer = parent ? parent->layer : Layer{};
    Life::Attach(*object, ParentOrActiveScene(parent));
    Life::Settle(*object);
    return object;
}

// A model reader yields JSON as well, so models and template files end in the same `ReadTemplate`.
// Nothing is caught here: what reading throws reaches the caller.
Ref<SceneObject> SceneObject::Import(const std::string& path) {
    if (const Types::ModelReader readModel = Types::Known().FindModelReader(path))
        return &ObjectReader::ReadTemplate(readModel(path), path);
    const std::string file = Content::Complete(path, {".json"});
    return &ObjectReader::ReadTemplate(Content::ReadJson(file), file);
}

void SceneObject::SetActive(bool active) {
    if (active == activeSelf)
        return;
    activeSelf = active;
    if (parent)
        Life::TellChildrenChanged(*parent);
    Life::Settle(*this);
}

void SceneObject::SetLayer(Layer newLayer, bool withChildren) {
    if (std::exchange(layer, newLayer) != newLayer)
        transform->TellRearranged(false);
    // The children are walked even if this object had the layer already, since theirs may differ.
    // Each tells its own watchers, hence the false above.
    if (withChildren)
        for (SceneObject* child : children)
            child->SetLayer(newLayer, true);
}

Ref<SceneObject> SceneObject::Root() {
    return Parent() ? parent->Root() : this;
}

void SceneObject::SetParent(const Ref<SceneObject>& newParent, Keep keep) {
    if (newParent == Parent())
        return;
    // A loop in the tree would make walks up the parents, such as `Path` and `Root`, endless.
    if (newParent && newParent->IsWithin(*this)) {
        Log::Error(fmt::format("\"{}\" can't be put below itself", Path()));
        return;
    }
    // Without a parent it stays in the scene in which it is, or among the survivors.
    SceneObject* ownTop = Root()->parent;
    // Taken before the object is attached elsewhere, because the world pose depends on the old
    // parents.
    const Pose pose = Pose::InWorld(*transform);
    // Detaching falls back to the active scene if the own top is being destroyed, or if there is
    // none, as for a part of a template.
    Life::Attach(*this, !newParent && ownTop && !ownTop->doomed ? *ownTop : ParentOrActiveScene(newParent));
    if (keep == Keep::World)
        pose.GiveTo(*transform);
    Life::Settle(*this);
}

bool SceneObject::IsWithin(const SceneObject& other) const {
    return this == &other || (parent && parent->IsWithin(other));
}

std::vector<Ref<SceneObject>> SceneObject::Children() const {
    return {children.begin(), children.end()};
}

// Objects at the top of a scene are counted among that scene's top objects. A destroyed one has
// left the list and gives 0.
int SceneObject::SiblingIndex() const {
    if (!parent || destroyed)
        return 0;
    return static_cast<int>(std::ranges::find(parent->children, this) - parent->children.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent || destroyed)
        return;
    std::vector<SceneObject*>& siblings = parent->children;
    std::erase(siblings, this);
    // The index counts in the list without this object: in A, B, C, moving A to 1 gives B, A, C.
    // Negative or too large means last.
    siblings.insert(index < 0 || index > std::ssize(siblings) ? siblings.end() : siblings.begin() + index, this);
    Life::TellChildrenChanged(*parent);
}

Ref<SceneObject> SceneObject::Find(std::string_view wanted) {
    if (name == wanted)
        return this;
    for (SceneObject* child : children)
        if (Ref<SceneObject> found = child->Find(wanted))
            return found;
    return {};
}

std::string SceneObject::Path() const {
    return parent && !parent->standsForScene ? parent->Path() + "/" + name : name;
}

Component* SceneObject::Add(const TypeInfo& type) {
    Component& component = Life::NewComponent(*this, type);
    Life::Settle(component);
    return &component;
}

Component* SceneObject::FindComponent(std::string_view typeName) const {
    for (Component* component : components)
        for (const TypeInfo* type = &component->Type(); type; type = type->base)
            if (type->name == typeName)
                return component;
    // Gives the transform, of whatever kind, for the name of the base type.
    return typeName == TypeOf<Transform>().name ? transform.Get() : nullptr;
}

void SceneObject::Destroy() {
    Life::Destroy(*this);
}

void SceneObject::DestroyAfter(float gameSeconds) {
    Routines::Start(DestroyLater(this, gameSeconds), nullptr);
}

void SceneObject::DestroyNow() {
    Life::Release(*this);
}

void SceneObject::SurviveLoads() {
    // Passes over templates, objects with a parent and those already among the survivors.
    if (inScene && !Parent() && parent != &SceneSwitch::SurvivorsTop())
        Life::Attach(*this, SceneSwitch::SurvivorsTop());
}
