/*
 * Takes objects and components from their making to the end of their memory. Inherit carries flags
 * down a tree and collects the components they touch; Settle then switches those off, creates them
 * or enables them. Enable queues newcomers for StartPass, and StepPass calls those that have
 * started. Destroy mostly marks and queues, while Release makes the last callbacks and moves
 * things to the graveyard. ReleaseDestroyed works off those queues, purges the lists of plain
 * pointers and only then frees the graveyard.
 */
#include "engine/scene/Life.h"

#include "engine/base/Log.h"
#include "engine/describe/Reading.h"
#include "engine/documents/Json.h"

#include <algorithm>

namespace {

std::vector<Component*> batchStack;
// Plain pointers, so ReleaseDestroyed must drop the released ones before it frees their memory.
std::vector<Component*> awaitingStart;
// Handles, since a thing may be released by another way before its turn comes.
std::vector<Ref<SceneObject>> destroyedObjects;
std::vector<Ref<Component>> destroyedComponents;
std::vector<std::unique_ptr<Linked>> graveyard;
std::uint64_t componentsCreated = 0;

void ForgetReleased(std::vector<Component*>& components) {
    std::erase_if(components, [](const Component* component) { return component->IsReleased(); });
}

// Takes ownership, so a thing may be laid here only once. Its handles end now, its memory when
// ReleaseDestroyed empties the graveyard.
void LayToRest(Linked& thing) {
    thing.CutHandles();
    graveyard.emplace_back(&thing);
}

} // namespace

/// The components that one call has to tell. Callbacks begin batches of their own, so all share one stack, which
/// soon stops growing.
class Life::Batch {
public:
    Batch() = default;
    Batch(const Batch&) = delete;
    // Cuts off everything from `begin` on, so batches must end in the reverse order of their
    // making, as local variables do.
    ~Batch() { batchStack.resize(begin); }

    void Add(std::span<Component* const> components) {
        batchStack.insert(batchStack.end(), components.begin(), components.end());
    }

    // Holds only until the stack grows, so it serves for sorting before the callbacks, not during
    // them.
    std::span<Component*> Components() const { return std::span(batchStack).subspan(begin); }

    template<class F>
    void ForEach(F visit) const {
        // By index, because a callback's own batch may move the stack's memory. That batch has
        // shrunk the stack back by the time `visit` returns. Components that an earlier callback
        // released are passed over.
        for (std::size_t i = begin; i < batchStack.size(); ++i)
            if (Component& component = *batchStack[i]; !component.IsReleased())
                visit(component);
    }

private:
    std::size_t begin = batchStack.size();
};

/// The components that have the callback of one pass, in the order of their turns.
class Life::Turns {
public:
    Turns(Pass pass, Callback callback, const char* callbackName, void (Component::*call)())
        : pass(pass), callback(callback), callbackName(callbackName), call(call) {}

    // Create calls this once for each component, so the list holds no duplicates.
    void Offer(Component& component) {
        if (component.Overrides(callback))
            components.push_back(&component);
    }

    void Run() {
        // Only the newcomers can be out of order. With `inOrder` at 5 the check starts at element
        // 4, the last one sorted, so that the seam is compared too.
        if (!std::ranges::is_sorted(components.begin() + std::max(inOrder - 1, 0), components.end(), ByTurn{pass}))
            std::ranges::sort(components, ByTurn{pass});
        inOrder = static_cast<int>(components.size());
        // Stops at the count from before the callbacks: what they create joins behind and waits
        // for the next pass. The list may move as it grows, hence the index.
        for (int i = 0; i < inOrder; ++i) {
            Component& component = *components[i];
            if (component.life.running && component.life.started)
                component.Guarded(callbackName, [&] { (component.*call)(); });
        }
    }

    void ForgetReleased() {
        ::ForgetReleased(components);
        // The old count no longer fits the shortened list; 0 makes the next run check all of it.
        inOrder = 0;
    }

    struct ByTurn {
        Pass pass;

        // The type's order decides first, then age: order 0 with age 7 goes before order 1 with
        // age 2. Ages are unique once created, so an unstable sort is enough.
        bool operator()(const Component* a, const Component* b) const {
            return std::pair(a->Type().OrderIn(pass), a->life.age) < std::pair(b->Type().OrderIn(pass), b->life.age);
        }
    };

private:
    Pass pass;
    Callback callback;
    const char* callbackName;
    void (Component::*call)();
    std::vector<Component*> components;
    /// Those behind have joined since the last pass began.
    int inOrder = 0;
};

// The entries must stand in the order of the `Pass` values from Fixed on, because StepPass takes
// the distance from Fixed as its index.
std::span<Life::Turns, 3> Life::AllTurns() {
    static Turns turns[] = {{Pass::Fixed, Callback::FixedStep, "OnFixedStep", &Component::OnFixedStep},
                            {Pass::Frame, Callback::Frame, "OnFrame", &Component::OnFrame},
                            {Pass::Late, Callback::LateFrame, "OnLateFrame", &Component::OnLateFrame}};
    return turns;
}

void Life::StepPass(Pass pass) {
    AllTurns()[static_cast<int>(pass) - static_cast<int>(Pass::Fixed)].Run();
}

void Life::StartPass() {
    if (awaitingStart.empty())
        return;
    Batch batch;
    // The queue is emptied before the first callback, so what OnStart enables waits for the next
    // StartPass.
    batch.Add(awaitingStart);
    awaitingStart.clear();
    std::ranges::sort(batch.Components(), Turns::ByTurn{Pass::Start});
    batch.ForEach([](Component& component) {
        if (component.life.running && component.IsDestroyed()) {
            // It may yet be moved out of what was destroyed.
            awaitingStart.push_back(&component);
            return;
        }
        // Cleared even when the component isn't running, so that its next Enable can queue it
        // again. The branch above leaves it set, since the component is back in the queue already.
        component.life.awaitsStart = false;
        if (!component.life.running)
            return;
        // Set before the callback, so that a component that switches itself off and on in OnStart
        // isn't queued again.
        component.life.started = true;
        component.Guarded("OnStart", [&] { component.OnStart(); });
        if (component.Overrides(Callback::Pause) && !component.IsReleased())
            component.Guarded("OnPause", [&] { component.OnPause(false); });
    });
}

void Life::ReleaseDestroyed() {
    // By index: what is released may destroy more.
    for (std::size_t objects = 0, components = 0;
         objects < destroyedObjects.size() || components < destroyedComponents.size();) {
        // Components go first, also those that the release of an object has just added.
        if (components < destroyedComponents.size()) {
            if (Component* component = destroyedComponents[components++].Get())
                Release(*component);
        } else if (SceneObject* object = destroyedObjects[objects++].Get()) {
            Release(*object);
        }
    }
    destroyedObjects.clear();
    destroyedComponents.clear();
    // Release can be called directly too, so the graveyard may be filled though both queues were
    // empty.
    if (graveyard.empty())
        return;
    for (Turns& turns : AllTurns())
        turns.ForgetReleased();
    ForgetReleased(awaitingStart);
    // Newest first, so that a transform outlasts the other components of its object.
    while (!graveyard.empty()) {
        // Taken out before it is deleted, so that the destructor runs when the graveyard is in
        // order again.
        const std::unique_ptr<Linked> dead = std::move(graveyard.back());
        graveyard.pop_back();
    }
}

SceneObject& Life::NewObject(std::string name, const TypeInfo& transformType) {
    SceneObject& object = *new SceneObject;
    object.name = std::move(name);
    Transform& transform = dynamic_cast<Transform&>(*transformType.create());
    transform.owner = &object;
    object.transform = &transform;
    // The transform joins first and so stands at index 0. CopyShape skips it there, and it is the
    // first component that Bury lays down.
    Join(object, transform, transformType);
    return object;
}

SceneObject& Life::NewSceneTop(std::string name) {
    SceneObject& top = NewObject(std::move(name), TypeOf<Transform>());
    top.standsForScene = true;
    return top;
}

Component& Life::NewComponent(SceneObject& object, const TypeInfo& type) {
    // Owned here until the check has passed, so that a refused component is freed by the throw.
    // Transforms are refused because NewObject has already made the object's one.
    std::unique_ptr<Linked> made(type.create ? type.create() : nullptr);
    if (!dynamic_cast<Component*>(made.get()) || dynamic_cast<Transform*>(made.get()))
        throw JsonError(fmt::format("{} can't be added to an object", type.name));
    Component& component = static_cast<Component&>(*made.release());
    Join(object, component, type);
    object.transform->OnComponentsChanged();
    return component;
}

void Life::Join(SceneObject& object, Component& component, const TypeInfo& type) {
    component.life.type = &type;
    component.object = &object;
    component.transform = object.transform;
    object.components.push_back(&component);
}

// The whole shape is made before any field is copied, so that `links` knows the twin of every
// part, wherever in the tree a field points. Inherit is called for the flags alone; its batch is
// dropped, so nothing is created or enabled.
SceneObject& Life::CopyTree(const SceneObject& original) {
    LinkMap links;
    SceneObject& copy = CopyShape(original, links);
    CopyFields(copy, original, links);
    Batch changed;
    Inherit(copy, changed, true);
    TellFieldsRead(copy);
    return copy;
}

SceneObject& Life::CopyShape(const SceneObject& original, LinkMap& links) {
    const Transform& from = *original.transform;
    SceneObject& copy = NewObject(original.name, from.Type());
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.activeSelf = original.activeSelf;
    copy.transform->localPosition = from.localPosition;
    copy.transform->localRotation = from.localRotation;
    copy.transform->localScale = from.localScale;
    links.Add(original, copy);
    links.Add(from, *copy.transform);
    for (const Component* component : original.ComponentView().subspan(1)) {
        Component& twin = NewComponent(copy, component->Type());
        twin.switchedOn = component->switchedOn;
        links.Add(*component, twin);
    }
    // Children that are leaving have a list of their own and are not copied.
    for (const SceneObject* child : original.children)
        Link(CopyShape(*child, links), copy);
    return copy;
}

// Pairs components and children by index, which holds because CopyShape made them in the
// original's order. Casting to `void*` gives the address of the complete object, whatever bases it
// has.
void Life::CopyFields(SceneObject& copy, const SceneObject& original, const LinkMap& links) {
    for (std::size_t i = 0; i < copy.components.size(); ++i)
        copy.components[i]->Type().CopyFields(dynamic_cast<void*>(copy.components[i]),
                                              dynamic_cast<const void*>(original.components[i]), links);
    for (std::size_t i = 0; i < copy.children.size(); ++i)
        CopyFields(*copy.children[i], *original.children[i], links);
}

void Life::TellFieldsRead(SceneObject& tree) {
    Batch batch;
    Gather(tree, batch);
    batch.ForEach([](Component& component) { component.Guarded("OnFieldsRead", [&] { component.OnFieldsRead(); }); });
}

void Life::Link(SceneObject& object, SceneObject& parent) {
    object.parent = &parent;
    // Objects at the top of a scene have no parent transform, though their object does have a
    // parent.
    object.transform->parent = parent.standsForScene ? nullptr : parent.transform.Get();
    (object.destroyed ? parent.leavingChildren : parent.children).push_back(&object);
}

// Leaves `object.parent` as it is; Destroy needs it to hang the object among the leaving children.
void Life::Unlink(SceneObject& object) {
    if (!object.parent)
        return;
    std::erase(object.parent->leavingChildren, &object);
    if (std::erase(object.parent->children, &object) > 0)
        TellChildrenChanged(*object.parent);
}

void Life::Attach(SceneObject& object, SceneObject& parent) {
    // Must come before Link: with the same parent, the new entry would otherwise be erased along
    // with the old one.
    Unlink(object);
    Link(object, parent);
    object.transform->MarkStale();
    object.transform->TellRearranged(true);
    object.transform->OnParentChanged();
    TellChildrenChanged(parent);
}

void Life::TellChildrenChanged(SceneObject& parent) {
    if (parent.transform)
        parent.transform->OnChildrenChanged();
}

void Life::OpenScene(SceneObject& top) {
    // The top has no parent, so Inherit keeps this flag of its own and hands it down.
    top.inScene = true;
    Batch batch;
    Inherit(top, batch, true);
    Settle(batch);
}

void Life::Settle(SceneObject& tree) {
    Batch batch;
    Inherit(tree, batch, false);
    Settle(batch);
}

void Life::Settle(Component& component) {
    Batch batch;
    batch.Add(std::array{&component});
    Settle(batch);
}

// Works out the flags from the object's own state and its parent's, without callbacks. An object
// with `activeSelf` set under an inactive parent gets `activeInHierarchy` false.
void Life::Inherit(SceneObject& object, Batch& changed, bool wholeTree) {
    const SceneObject* parent = object.parent;
    const std::tuple now(object.activeSelf && (!parent || parent->activeInHierarchy),
                         !object.releasing && (parent ? parent->inScene : object.inScene),
                         object.destroyed || (parent && parent->doomed));
    auto flags = std::tie(object.activeInHierarchy, object.inScene, object.doomed);
    // What lies below depends on these flags, so if they stay the same the walk can end here.
    if (flags == now && !wholeTree)
        return;
    flags = now;
    changed.Add(object.components);
    changed.Add(object.leavingComponents);
    object.ForEachChildEvenLeaving([&](SceneObject& child) { Inherit(child, changed, wholeTree); });
}

// Works in three rounds, so that each OnEnable finds the rest of the batch already created.
// Callbacks can change flags between rounds, so Create and Enable check the conditions anew. The
// stable sort leaves components of equal order as they were collected, parents before children.
void Life::Settle(Batch& batch) {
    const auto creationOrder = [](const Component* component) {
        return component->life.created ? 0 : component->Type().OrderIn(Pass::Create);
    };
    if (!std::ranges::is_sorted(batch.Components(), {}, creationOrder))
        std::ranges::stable_sort(batch.Components(), {}, creationOrder);
    batch.ForEach([](Component& component) {
        if (!IsOnLivingObject(component)) {
            Disable(component);
            // Only for components whose object is out of play; SetEnabled leaves this out when it
            // switches one off.
            component.StopAll();
        }
    });
    batch.ForEach(Create);
    batch.ForEach(Enable);
}

bool Life::IsOnLivingObject(const Component& component) {
    return !component.life.releasing && component.object->inScene && component.object->activeInHierarchy;
}

void Life::SetEnabled(Component& component, bool on) {
    // Kept even if the component isn't created yet: Enable then does nothing, and a later Settle
    // looks at the switch.
    component.switchedOn = on;
    if (component.IsReleased())
        return;
    component.transform->OnComponentsChanged();
    if (on)
        Enable(component);
    else
        Disable(component);
}

void Life::Create(Component& component) {
    if (component.life.created || !IsOnLivingObject(component))
        return;
    // Set before OnCreate, so that a Settle begun from there doesn't create it a second time.
    component.life.created = true;
    component.life.age = ++componentsCreated;
    for (Turns& turns : AllTurns())
        turns.Offer(component);
    component.Guarded("OnCreate", [&] { component.OnCreate(); });
}

void Life::Enable(Component& component) {
    Component::LifeState& life = component.life;
    if (life.running || !life.created || !component.switchedOn || !IsOnLivingObject(component))
        return;
    life.running = true;
    // Off and on again before StartPass still leaves one entry in the queue.
    if (!life.started && !std::exchange(life.awaitsStart, true))
        awaitingStart.push_back(&component);
    component.Guarded("OnEnable", [&] { component.OnEnable(); });
}

void Life::Disable(Component& component) {
    // The flag falls first, so a Disable from within OnDisable does nothing, and each OnDisable
    // answers one start of running.
    if (std::exchange(component.life.running, false))
        component.Guarded("OnDisable", [&] { component.OnDisable(); });
}

void Life::Finish(Component& component) {
    // From here on IsOnLivingObject is false, so neither OnDisable nor OnDestroy can enable the
    // component again.
    if (std::exchange(component.life.releasing, true))
        return;
    Disable(component);
    component.StopAll();
    if (component.life.created)
        component.Guarded("OnDestroy", [&] { component.OnDestroy(); });
}

void Life::Destroy(SceneObject& object) {
    if (object.destroyed || object.IsReleased())
        return;
    // Marking between Unlink and Link moves the object from its parent's children to the leaving
    // ones.
    Unlink(object);
    object.destroyed = true;
    if (object.parent)
        Link(object, *object.parent);
    destroyedObjects.emplace_back(&object);
    // Spreads `doomed` to the tree. The batch is dropped, so the components keep running until the
    // release.
    Batch changed;
    Inherit(object, changed, false);
}

void Life::Destroy(Component& component) {
    if (component.life.destroyed || component.IsReleased())
        return;
    SceneObject& object = *component.object;
    if (object.transform == &component) {
        Log::Error(fmt::format("the transform of \"{}\" can't be destroyed without its object", object.Path()));
        return;
    }
    component.life.destroyed = true;
    std::erase(object.components, &component);
    // Still reached by Inherit, Gather and Bury from here, so it gets its last callbacks even if
    // its object goes first.
    object.leavingComponents.push_back(&component);
    destroyedComponents.emplace_back(&component);
    object.transform->OnComponentsChanged();
}

void Life::Release(SceneObject& object) {
    if (object.releasing || object.IsReleased())
        return;
    Destroy(object);
    // Makes Inherit take the whole tree out of the scene, so that Settle disables it. A nested
    // Release of this object returns at once.
    object.releasing = true;
    Settle(object);
    {
        Batch batch;
        Gather(object, batch);
        batch.ForEach([&](Component& component) {
            // An earlier callback may have moved this component's object out of the tree; then it
            // lives on.
            if (component.object->IsWithin(object))
                Finish(component);
        });
    }
    // A callback may have released a parent, which has buried this object along with it.
    if (!object.IsReleased()) {
        Unlink(object);
        Bury(object);
    }
}

void Life::Release(Component& component) {
    Destroy(component);
    // Destroy refuses a transform and leaves `destroyed` unset, so the release ends here as well.
    if (!component.life.destroyed || component.life.releasing)
        return;
    Finish(component);
    if (!component.IsReleased()) {
        std::erase(component.object->leavingComponents, &component);
        LayToRest(component);
    }
}

void Life::Gather(SceneObject& tree, Batch& batch) {
    batch.Add(tree.components);
    batch.Add(tree.leavingComponents);
    tree.ForEachChildEvenLeaving([&](SceneObject& child) { Gather(child, batch); });
}

// Makes no callbacks, so the lists hold still. An object with a transform and one more component
// is laid down in that order and freed in reverse: component, transform, object.
void Life::Bury(SceneObject& tree) {
    LayToRest(tree);
    for (const auto* list : {&tree.components, &tree.leavingComponents}) {
        for (Component* component : *list) {
            // Components added during the last callbacks haven't been through Finish; these flags
            // keep Enable and the passes off them.
            component->life.releasing = true;
            component->life.running = false;
            LayToRest(*component);
        }
    }
    tree.ForEachChildEvenLeaving(Bury);
    tree.children.clear();
    tree.leavingChildren.clear();
}
