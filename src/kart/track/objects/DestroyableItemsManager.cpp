/*
 * Keeps a list of the scene's numbered destroyable objects and removes them by id. A local hit
 * destroys the object first and then sends the id to the room; a received call destroys without
 * sending again, so messages don't echo.
 */
#include "kart/track/objects/DestroyableItemsManager.h"

#include "engine/describe/Description.h"
#include "net/game/GameHelper.h"

#include <algorithm>

namespace {

constexpr const char* destroyCall = "DestroyItem";

} // namespace

void ObjectIDController::Describe(Description<ObjectIDController>& d) {
    d.Field("objectID", &ObjectIDController::objectID);
}

void DestroyableItemsManager::Describe(Description<DestroyableItemsManager>& d) {
    d.Method("DestroyItemLocal", &DestroyableItemsManager::DestroyItemLocal);
}

void DestroyableItemsManager::OnCreate() {
    if (instance) {
        object->Destroy();
        return;
    }
    instance = this;
    // The list is taken once, so objects that are made later aren't in it.
    destroyableObjects = Scenes::FindAll<ObjectIDController>();
    GameHelper::Instance()->rpcHelper.Hook(this, &DestroyableItemsManager::DestroyItem, destroyCall);
}

void DestroyableItemsManager::OnDisable() {
    if (const Ref<GameHelper>& game = GameHelper::Instance())
        game->rpcHelper.UnHook(this, &DestroyableItemsManager::DestroyItem, destroyCall);
}

void DestroyableItemsManager::DestroyItemLocal(std::int16_t id) {
    if (DestroyListed(id))
        GameHelper::Instance()->Send(RPCHelper::CreateRPC(destroyCall, {id}));
}

// What another player sends may be anything.
void DestroyableItemsManager::DestroyItem(const PackedList& arguments) {
    // An empty list or a first argument of another type gives null and is ignored.
    if (const std::int16_t* id = arguments.empty() ? nullptr : arguments.front().As<std::int16_t>())
        DestroyListed(*id);
}

bool DestroyableItemsManager::DestroyListed(std::int16_t id) {
    const auto found = std::ranges::find_if(
        destroyableObjects, [id](const Ref<ObjectIDController>& each) { return each && each->objectID == id; });
    if (found == destroyableObjects.end())
        return false;
    (*found)->object->Destroy();
    // Comes last, since it invalidates `found`; a repeat of the id then finds nothing and sends
    // nothing.
    destroyableObjects.erase(found);
    return true;
}
