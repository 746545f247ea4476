/*
 * Gives weapons the icons and textures of the special event that is running. At the start each
 * weapon returns to its default look, and then the looks listed under the current event's name are
 * laid over it. Icons are changed in the weapon itself, textures through a changer on its prefab.
 */
#include "weapons/core/WeaponVisualManager.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "progression/events/SpecialEventManager.h"
#include "weapons/core/WeaponManager.h"

#include <set>

namespace {

Ref<WeaponTextureChanger> TextureChangerOf(const WeaponDef& weapon) {
    return weapon.itemPrefab ? weapon.itemPrefab->Get<WeaponTextureChanger>() : nullptr;
}

void ApplyLook(const WeaponVisuals& look) {
    look.weapon->UseIconsOf(look);
    // A look without a texture leaves the default one in place, and a weapon without a prefab or
    // changer gets only its icons.
    if (const Ref<WeaponTextureChanger> changer = TextureChangerOf(*look.weapon); changer && look.weaponTexture)
        changer->SetTexture(look.weaponTexture);
}

} // namespace

void WeaponVisualManager::EventWeaponVisuals::Describe(Description<EventWeaponVisuals>& d) {
    d.Field("eventName", &EventWeaponVisuals::eventName);
    d.Field("visuals", &EventWeaponVisuals::visuals);
}

void WeaponVisualManager::Describe(Description<WeaponVisualManager>& d) {
    d.Field("alternateWeaponVisuals", &WeaponVisualManager::alternateWeaponVisuals);
}

void WeaponVisualManager::OnStart() {
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons) {
        // The defaults must come first, or they would wipe out the event's look.
        weapon->UseIconsOf(weapon->defaultWeaponVisuals);
        if (const Ref<WeaponTextureChanger> changer = TextureChangerOf(*weapon))
            changer->SetDefaultTexture();
    }
    const std::string running = SpecialEventManager::CurrentSpecialEventId();
    std::set<std::string> names;
    for (const EventWeaponVisuals& event : alternateWeaponVisuals) {
        // A repeated name is only logged. If it is the running event, both entries are applied in
        // list order.
        if (!names.insert(event.eventName).second)
            Log::Info("Weapon visuals with: " + event.eventName + " already exists.");
        if (event.eventName == running)
            for (const WeaponVisuals& look : event.visuals)
                ApplyLook(look);
    }
}

void WeaponTextureChanger::Describe(Description<WeaponTextureChanger>& d) {
    d.Field("defaultTexture", &WeaponTextureChanger::defaultTexture);
    d.Field("meshRenderer", &WeaponTextureChanger::meshRenderer, Mark::Required);
}

void WeaponTextureChanger::SetTexture(const Ref<Texture>& texture) const {
    // The first shared material is changed, so whatever else draws with it changes too.
    meshRenderer->shared.at(0)->Set("_MainTex", texture);
}
