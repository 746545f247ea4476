/*
 * Hangs its object on the place where a kart is drawn, and destroys it after `seconds`, 1 unless
 * the data differs.
 */
#include "weapons/core/WeaponFlourish.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "net/game/MyInterpolateController.h"

void WeaponFlourish::Describe(Description<WeaponFlourish>& d) {
    d.Field("seconds", &WeaponFlourish::seconds);
}

void WeaponFlourish::ShowOn(const SceneObject& kart) {
    object->SetParent(MyInterpolateController::DrawnPlace(kart)->object, Keep::Local);
    object->DestroyAfter(seconds);
}
