#pragma once

#include "engine/scene/SceneObject.h"

/// Makes objects and components, takes them through their callbacks and releases them. The game reaches it only
/// through `SceneObject` and `Component`; the program's frame runs its passes.
///
/// Memory is given back only at the end of a frame, so inside the engine a plain pointer holds until then.
class Life {
public:
    static void StartPass();
    static void StepPass(Pass pass);
    static void ReleaseDestroyed();

    // These build trees outside the scenes, where nothing runs.
    static SceneObject& NewObject(std::string name, const TypeInfo& transformType);
    static SceneObject& NewSceneTop(std::string name);
    static Component& NewComponent(SceneObject& object, const TypeInfo& type);
    static SceneObject& CopyTree(const SceneObject& original);
    static void TellFieldsRead(SceneObject& tree);

    /// Hangs `object` last under `parent`, with its local values. `Settle` makes the callbacks that follow from it.
    static void Attach(SceneObject& object, SceneObject& parent);
    static void OpenScene(SceneObject& top);
    /// Brings the tree's components in line with its flags.
    static void Settle(SceneObject& tree);
    static void Settle(Component& component);
    static void SetEnabled(Component& component, bool on);

    static void Destroy(SceneObject& object);
    static void Destroy(Component& component);
    static void Release(SceneObject& object);
    static void Release(Component& component);

    /// Its object is active in a scene, and it is not being released.
    static bool IsOnLivingObject(const Component& component);
    static void TellChildrenChanged(SceneObject& parent);

private:
    class Batch;
    class Turns;

    static std::span<Turns, 3> AllTurns();
    static void Join(SceneObject& object, Component& component, const TypeInfo& type);
    static void Inherit(SceneObject& object, Batch& changed, bool wholeTree);
    static void Settle(Batch& batch);
    static void Create(Component& component);
    static void Enable(Component& component);
    static void Disable(Component& component);
    static void Finish(Component& component);
    static void Link(SceneObject& object, SceneObject& parent);
    static void Unlink(SceneObject& object);
    static void Gather(SceneObject& tree, Batch& batch);
    static void Bury(SceneObject& tree);
    static SceneObject& CopyShape(const SceneObject& original, LinkMap& links);
    static void CopyFields(SceneObject& copy, const SceneObject& original, const LinkMap& links);
};
