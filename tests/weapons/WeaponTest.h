#pragma once

#include "engine/scene/Scenes.h"
#include "net/room/Player.h"
#include "race/core/LapCheck.h"
#include "support/KartTest.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

/// The player's kart, standing at the origin of a plain whose track runs along z. Every hit is noted.
class WeaponTest : public KartTest {
protected:
    /// Weapon, member.
    using Blow = std::pair<std::string, std::uint32_t>;

    WeaponTest() {
        AddPlain();
        own = AddOwnKart();
        DamageController::OnTakeDamage.Add(this, [this](std::uint32_t, std::uint32_t target, std::string weapon) {
            hits.emplace_back(weapon, target);
        });
        Frames(2);
    }

    static WeaponController& Slot(const TestKart& kart) { return *kart.object->Get<WeaponController>(); }
    static Blow BlowOn(const TestKart& kart, std::string weapon) {
        return {weapon, kart.object->Get<DamageController>()->GetPlayerID()};
    }
    static std::vector<Ref<BaseSpawnable>> Items() { return Scenes::FindAll<BaseSpawnable>(); }

    /// Gives the weapon and presses once.
    static Ref<BaseSpawnable> Use(const TestKart& kart, std::string_view weapon) {
        Slot(kart).ReceiveItem(weapon);
        Slot(kart).TryUseWeapon();
        return Slot(kart).GetSpawnedItem();
    }

    /// Started, and known to the track at its place.
    static TestKart Rival(Vec3 place, int position = 1) {
        const TestKart kart = AddRival(place);
        Frames(30);
        kart.object->Get<LapCheck>()->UpdatePosition(position);
        return kart;
    }

    static void Put(const TestKart& kart, Vec3 place) {
        kart.object->transform->SetPosition(place);
        kart.physics->InitInterpolation();
        Frames(2);
    }

    TestKart own;
    std::vector<Blow> hits;
};
