#pragma once

#include "engine/documents/Packed.h"
#include "engine/scene/Component.h"

/// Marks a destroyable object by a number that is its own within the scene.
class ObjectIDController : public Component {
public:
    static void Describe(Description<ObjectIDController>& d);

    std::int16_t objectID = 0;
};

/// Destroys a track's destroyable objects for all players of the room alike.
class DestroyableItemsManager : public Component {
public:
    static void Describe(Description<DestroyableItemsManager>& d);

    void OnCreate() override;
    void OnDisable() override;

    /// Here, and tells the room. Nothing happens if no object has that id any more.
    void DestroyItemLocal(std::int16_t id);

    static inline Ref<DestroyableItemsManager> instance;

private:
    void DestroyItem(const PackedList& arguments);
    bool DestroyListed(std::int16_t id);

    std::vector<Ref<ObjectIDController>> destroyableObjects;
};
