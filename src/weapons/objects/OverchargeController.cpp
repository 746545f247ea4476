/*
 * Burns a store called length down in each fixed step, at a rate looked up by race position, and
 * removes the object when it runs out. OnSpawn turns on the boost, the collision exemption, the
 * red colour and the particle, and OnDestroy takes them back. The countdown has no owner check,
 * while the boost and the damage are started by the owner alone.
 */
#include "weapons/objects/OverchargeController.h"

#include "backend/data/Shared.h"
#include "core/JsonExtensions.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsHelper.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/karts/KartMaterialController.h"
#include "race/core/LapCheck.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponController.h"

#include <algorithm>

namespace {

constexpr const char* chiliBoost = "chili";
constexpr float ramRadius = 2.5f;
constexpr Color redHot{1, 0.35f, 0.25f, 1};

} // namespace

void OverchargeController::ReadConfiguration() {
    const Json* configuration = Shared::sharedData().Weapons.configurations.Find("OVERCHARGE");
    length = JsonExtensions::GetValue(configuration, "length", length);
    auto rates = JsonExtensions::GetValue<std::vector<float>>(configuration, "decayRatePerPosition");
    // An empty list leaves the defaults in place, because back() in OnSpawn and the lookup in
    // UpdateFixedLogic need at least one rate.
    if (!rates.empty())
        decayRatePerPosition = std::move(rates);
}

void OverchargeController::OnSpawn() {
    ReadConfiguration();
    lapCheck = kart->Get<LapCheck>();
    // With the default rates the last is the slowest, so this is the longest it can burn: 7 / 0.7
    // = 10 seconds, against 7 / 2 = 3.5 at index 0. The boost and the particle get this upper
    // bound, and OnDestroy ends them sooner.
    const float longest = length / decayRatePerPosition.back();
    if (IsOwner()) {
        kart->Get<KartBoostController>()->StartItemBoost(BoostType::ITEM, longest, false, chiliBoost);
        kart->Get<KartPhysicsHelper>()->ignoreCollision = true;
    }
    if (const Ref<ParticleManager>& effects = ParticleManager::Instance())
        particle = effects->CreateOverChargeEffect(MyInterpolateController::DrawnPlace(*kart), {0, 0.8f, 0}, longest);
    kart->Get<KartMaterialController>()->ChangeColor(redHot);
    PlayForOwner("ITEM_CHILI");
    BaseSpawnable::OnSpawn();
}

void OverchargeController::UpdateFixedLogic() {
    // It doesn't pass to the master with the other items of a member who leaves.
    if (!kart || kart != GetOwner().Kart())
        return Remove();
    const int lastRate = static_cast<int>(decayRatePerPosition.size()) - 1;
    // Places past the end of the table use its last rate: position 9 with seven entries is clamped
    // to index 6, which burns 0.7 a second.
    length -= Time::FixedStep() * decayRatePerPosition[Clamp(lapCheck->GetCurrentPosition(), 0, lastRate)];
    if (IsOwner())
        CheckDamage();
    if (length <= 0)
        Remove();
}

void OverchargeController::CheckDamage() {
    std::vector<std::uint32_t> hit = Racers::Within(kart->transform->Position(), ramRadius, &GetOwner());
    // The radius test finds the same kart step after step, so those already hit are dropped before
    // anything is sent.
    std::erase_if(hit, [&](std::uint32_t id) { return std::ranges::count(previouslyHitPlayers, id) > 0; });
    if (hit.empty())
        return;
    Log::Info(fmt::format("Overcharge, hit players: {}", hit.size()));
    // Remembered before the send, which moves the list away.
    previouslyHitPlayers.insert(previouslyHitPlayers.end(), hit.begin(), hit.end());
    SendDamage(std::move(hit), true);
}

void OverchargeController::OnDestroy() {
    if (particle && ParticleManager::Instance())
        ParticleManager::Instance()->RemoveExplosionInstance(*particle);
    if (kart && !kart->IsDestroyed()) {
        kart->Get<KartBoostController>()->EndBoost(chiliBoost);
        // A second chili may have been eaten meanwhile.
        if (!kart->Get<WeaponController>()->HasInvincibility()) {
            kart->Get<KartPhysicsHelper>()->ignoreCollision = false;
            kart->Get<KartMaterialController>()->ResetMaterials();
        }
    }
    BaseSpawnable::OnDestroy();
}
