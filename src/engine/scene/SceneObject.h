#pragma once

#include "engine/scene/Layers.h"
#include "engine/scene/Transform.h"

#include <span>
#include <string>

/// What stays when an object gets another parent: its pose in the world, or its own values.
enum class Keep { World, Local };

/// A thing in a scene, or in a template: a name, a transform, components and ordered children.
///
/// In content: {"name", "active", "layer", "tag", "position", "rotation", "scale", "rect": {...},
/// "components": [{"type", "enabled", ...}], "children": [...]}. With "use" it begins as a copy of a template or
/// model, to which "components" and "children" are added and which "set" changes: {"Lid/MeshRenderer.shared": [...],
/// "Lid.active": false, "Lid/rect.pivot": [0, 0], "Spinner.speed": 2, "Lid.components": [...]}.
/// A template's "offers" give such changes short names, {"speed": "Spinner.speed"} or with a list of them, which those
/// who use it write as members: {"use": "Fan", "speed": 2}. It also offers what the template that it uses offers.
/// A child without a "layer" has its parent's.
class SceneObject final : public Linked {
public:
    std::string name;
    Tag tag;
    Ref<Transform> transform;

    /// Copies a template or a living object with all below it. Links inside the original lead into the copy.
    static Ref<SceneObject> Create(const Ref<SceneObject>& original, const Ref<SceneObject>& parent = {},
                                   Keep keep = Keep::Local);
    static Ref<SceneObject> Create(const Ref<SceneObject>& original, Vec3 position, Quat rotation,
                                   const Ref<SceneObject>& parent = {});
    /// Interface objects are made with `TypeOf<RectTransform>()`.
    static Ref<SceneObject> CreateEmpty(std::string name, const Ref<SceneObject>& parent = {},
                                        const TypeInfo& transformType = TypeOf<Transform>());
    /// For `Assets::Load<SceneObject>`.
    static Ref<SceneObject> Import(const std::string& path);

    void SetActive(bool active);
    bool ActiveSelf() const { return activeSelf; }
    bool ActiveInHierarchy() const { return activeInHierarchy; }
    /// Templates lie outside every scene: they can be read and written, and never run.
    bool IsTemplate() const { return !inScene && !doomed; }
    /// True from the call of `Destroy` on, on itself or on an object above.
    bool IsDestroyed() const { return doomed; }

    Layer GetLayer() const { return layer; }
    void SetLayer(Layer newLayer, bool withChildren = false);

    Ref<SceneObject> Parent() const { return transform->Parent() ? parent : nullptr; }
    Ref<SceneObject> Root();
    void SetParent(const Ref<SceneObject>& newParent, Keep keep = Keep::World);
    /// Whether this is `other` or lies below it.
    bool IsWithin(const SceneObject& other) const;
    /// A copy, so objects can be destroyed while it is walked.
    std::vector<Ref<SceneObject>> Children() const;
    /// No copy: only for walks that change nothing.
    std::span<SceneObject* const> ChildView() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()); }
    Ref<SceneObject> Child(int index) const { return children.at(index); }
    int SiblingIndex() const;
    /// -1: last.
    void SetSiblingIndex(int index);
    /// Itself or below, inactive ones too.
    Ref<SceneObject> Find(std::string_view wanted);
    /// "Root/Child/Name", for the log.
    std::string Path() const;

    template<class T>
    Ref<T> Add() {
        return static_cast<T*>(Add(TypeOf<T>()));
    }
    Component* Add(const TypeInfo& type);
    /// By the name of its type or of a described base, as content names it.
    Component* FindComponent(std::string_view typeName) const;
    /// No copy: only for walks that change nothing.
    std::span<Component* const> ComponentView() const { return components; }

    // Searches find a class, a base class or an interface. They include this object, go depth first, and take
    // components whether they are switched on or not.
    template<class T>
    Ref<T> Get() const;
    template<class T>
    std::vector<Ref<T>> GetAll() const;
    template<class T>
    Ref<T> InParents() const;
    template<class T>
    Ref<T> InChildren(Inactive inactive = Inactive::Skip) const;
    template<class T>
    std::vector<Ref<T>> AllInChildren(Inactive inactive = Inactive::Skip) const;
    /// Hands each component here and below to `visit` until that answers true. It must not change the tree.
    template<class F>
    bool Search(Inactive inactive, F&& visit) const;

    /// Calls `call(component)`, guarded, for each running component here that overrides `callback`.
    template<class F>
    void Tell(Callback callback, const char* callbackName, F&& call) const;

    /// At the end of the frame; it leaves its parent's children, searches, layout and drawing at once.
    void Destroy();
    void DestroyAfter(float gameSeconds);
    void DestroyNow();
    /// Takes an object without a parent out of its scene, with all below it.
    void SurviveLoads();

private:
    friend class Life;
    friend class Transform;

    SceneObject() = default;

    template<class T>
    static Ref<T> Match(Component& component) {
        return Ref<T>(dynamic_cast<T*>(&component), &component.GetAnchor());
    }

    template<class F>
    void ForEachChildEvenLeaving(F&& visit) const {
        for (const auto* list : {&children, &leavingChildren})
            for (SceneObject* child : *list)
                visit(*child);
    }

    // Objects at the top of a scene are the children of a hidden one that stands for the scene.
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    // Destroyed, and waiting for the end of the frame.
    std::vector<SceneObject*> leavingChildren;
    std::vector<Component*> leavingComponents;
    Layer layer;
    bool activeSelf = true, activeInHierarchy = true, inScene = false, standsForScene = false;
    bool destroyed = false, doomed = false, releasing = false;
};

template<class F>
bool SceneObject::Search(Inactive inactive, F&& visit) const {
    if (inactive == Inactive::Skip && !activeInHierarchy)
        return false;
    for (Component* component : components)
        if (visit(*component))
            return true;
    for (const SceneObject* child : children)
        if (child->Search(inactive, visit))
            return true;
    return false;
}

template<class F>
void SceneObject::Tell(Callback callback, const char* callbackName, F&& call) const {
    for (std::size_t i = 0; i < components.size();) {
        Component* component = components[i];
        if (component->Overrides(callback) && component->IsActiveAndEnabled())
            component->Guarded(callbackName, [&] { call(*component); });
        // One that destroyed itself has left the list, and the next has taken its place.
        if (i < components.size() && components[i] == component)
            ++i;
    }
}

template<class T>
Ref<T> SceneObject::Get() const {
    for (Component* component : components)
        if (Ref<T> found = Match<T>(*component))
            return found;
    return {};
}

template<class T>
std::vector<Ref<T>> SceneObject::GetAll() const {
    std::vector<Ref<T>> all;
    for (Component* component : components)
        if (Ref<T> found = Match<T>(*component))
            all.push_back(std::move(found));
    return all;
}

template<class T>
Ref<T> SceneObject::InParents() const {
    for (const SceneObject* each = this; each; each = each->parent)
        if (Ref<T> found = each->Get<T>())
            return found;
    return {};
}

template<class T>
Ref<T> SceneObject::InChildren(Inactive inactive) const {
    Ref<T> found;
    Search(inactive, [&](Component& component) { return static_cast<bool>(found = Match<T>(component)); });
    return found;
}

template<class T>
std::vector<Ref<T>> SceneObject::AllInChildren(Inactive inactive) const {
    std::vector<Ref<T>> all;
    Search(inactive, [&](Component& component) {
        if (Ref<T> found = Match<T>(component))
            all.push_back(std::move(found));
        return false;
    });
    return all;
}

template<class T>
Ref<T> Component::Get() const {
    return object->Get<T>();
}

template<class T>
Ref<T> Component::InParents() const {
    return object->InParents<T>();
}

template<class T>
Ref<T> Component::InChildren(Inactive inactive) const {
    return object->InChildren<T>(inactive);
}

template<class T>
std::vector<Ref<T>> Component::AllInChildren(Inactive inactive) const {
    return object->AllInChildren<T>(inactive);
}

/// Copies the object that `original` is on, and gives the copy's `T`.
template<class T, class... Placement>
Ref<T> CreateFrom(const Ref<T>& original, Placement&&... placement) {
    return SceneObject::Create(original->object, std::forward<Placement>(placement)...)->template Get<T>();
}
