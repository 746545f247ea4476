/*
 * Works the weapon slot for a computer driver. OnWeaponChanged notes the weapon and its phase and
 * sets weaponTime; ManualLateUpdate counts that down and calls the rule for the kind of weapon,
 * which either presses through TryUseWeapon or draws another wait. A press can bring a second
 * phase, which comes back through the same event. OnEnable must come first, as it fetches the
 * slot, driver and lap check that the rest relies on.
 */
#include "weapons/ai/WeaponAIController.h"

#include "engine/base/Random.h"
#include "engine/time/Time.h"
#include "kart/physics/KartPhysicsController.h"
#include "race/ai/KartAIController.h"
#include "race/core/LapCheck.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/objects/ExplosiveBoostController.h"
#include "weapons/objects/GrenadeController.h"
#include "weapons/objects/InstantWeapons.h"

namespace {

constexpr float leastWait = 2;
constexpr float longestWait = 8;
constexpr float nearestBombTarget = 15;
constexpr float farthestBombTarget = 100;
constexpr float tntRadius = 10;
constexpr float tntMinWaitTime = 1;
constexpr float tntMaxWaitTime = 3;
constexpr float hornMaxTime = 7;

/// When something of this `speed` can first meet a kart that is at `offset` and keeps its `velocity`.
std::optional<float> InterceptTime(Vec3 offset, Vec3 velocity, float speed) {
    // Solves |offset + velocity * t| = speed * t as a quadratic. A kart 30 ahead that drives away
    // at 10, against a speed of 20, gives a = 300, b = -600 and the roots -1 and 3: after 3
    // seconds both are at 60.
    const float a = Square(speed) - SquaredLength(velocity);
    const float b = -2 * Dot(offset, velocity);
    const float discriminant = b * b + 4 * a * SquaredLength(offset);
    // At equal speeds the square term vanishes and the formula would divide by zero, so that case
    // counts as no meeting.
    if (discriminant < 0 || a == 0)
        return {};
    const float first = (-b - std::sqrt(discriminant)) / (2 * a);
    const float second = (-b + std::sqrt(discriminant)) / (2 * a);
    // Takes the earlier root unless it lies in the past. Of -1 and 3 that leaves 3, and two
    // negative roots give no time.
    const float time = std::min(first, second) >= 0 ? std::min(first, second) : std::max(first, second);
    return time >= 0 ? std::optional(time) : std::nullopt;
}

} // namespace

WeaponAIController::WeaponType WeaponAIController::TypeOfWeapon(const WeaponDef& weapon) {
    using enum WeaponType;
    // Weapons that aren't listed become OTHER, which is used as soon as the wait is over.
    constexpr std::pair<std::string_view, WeaponType> withOwnRule[] = {
        {WeaponIds::bomb, BOMB},         {WeaponIds::tnt, TNT},
        {WeaponIds::mine, MINE},         {WeaponIds::tripleMine, MINE},
        {WeaponIds::horn, HORN},         {WeaponIds::boost, BOOST},
        {WeaponIds::tripleBoost, BOOST}, {WeaponIds::explosiveBoost, EXP_BOOST},
        {WeaponIds::overcharge, BOOST}};
    for (const auto& [id, type] : withOwnRule)
        if (id == weapon.weaponID)
            return type;
    return OTHER;
}

void WeaponAIController::OnEnable() {
    slot = Get<WeaponController>();
    driver = Get<KartAIController>();
    lapCheck = Get<LapCheck>();
    slot->OnWeaponChanged.Add(this, &WeaponAIController::OnWeaponChanged);
}

void WeaponAIController::OnDisable() {
    if (slot)
        slot->OnWeaponChanged.Remove(this, &WeaponAIController::OnWeaponChanged);
    // This stops ManualLateUpdate. After enabling again the driver stays idle until the slot
    // reports its next change.
    currentWeapon = WeaponType::NO_WEAPON;
}

void WeaponAIController::SetUseBoostAtShortcut() {
    // It runs down only in UseBoost, while a boost is held in its first phase.
    boostShortcutTimer = Random::rules.Float(0.7f, 0.9f);
}

void WeaponAIController::ResetTimer(float least, float most) {
    weaponTime = Random::rules.Float(least, most);
}

float WeaponAIController::BySkill(float easy, float hard) const {
    // A difficulty of 0 gives easy and 1 gives hard; BySkill(50, 4) at 0.5 is 27.
    return Lerp(easy, hard, driver->GetItemDifficulty());
}

int WeaponAIController::CountOthersWithin(Vec3 centre, float radius) const {
    return static_cast<int>(Racers::Within(centre, radius, lapCheck->GetPlayer().get()).size());
}

void WeaponAIController::OnWeaponChanged(const Ref<WeaponDef>& weapon, int phase, int) {
    if (!driver->IsAIActive())
        return;
    held = weapon;
    currentWeapon = weapon ? TypeOfWeapon(*weapon) : WeaponType::NO_WEAPON;
    isSecondPhase = phase > 0;
    // Patience belongs to one weapon in one phase, so time spent waiting with the last one must
    // not count.
    patienceTimer.reset();
    if (isSecondPhase)
        PlanSecondPhase();
    else if (weapon)
        ResetTimer(leastWait, longestWait);
}

void WeaponAIController::PlanSecondPhase() {
    const Ref<BaseSpawnable>& spawned = slot->GetSpawnedItem();
    if (currentWeapon == WeaponType::BOMB) {
        // UseBomb drew this time just before the throw.
        weaponTime = bombTime;
    } else if (currentWeapon == WeaponType::TNT) {
        weaponTime = tntMinWaitTime;
        // The place is remembered here, since WatchTnt looks for victims around the TNT and not
        // around the kart.
        tntPos = spawned->transform->Position();
    } else if (const Ref<ExplosiveBoostController> boost = spawned.As<ExplosiveBoostController>()) {
        // Aims just before the boost's timer ends. With a TimerDuration of 2, the best driver
        // waits 1.96 seconds, while the worst draws from 1.46 to about 2.13 and may come too late.
        const float lastMoment = boost->TimerDuration - 0.04f;
        const float scatter = BySkill(0.5f, 0);
        ResetTimer(lastMoment - scatter, lastMoment + scatter / 3);
    }
}

void WeaponAIController::ManualLateUpdate() {
    using enum WeaponType;
    if (currentWeapon == NO_WEAPON || lapCheck->GetPlayerResult().finished)
        return;
    weaponTime -= Time::Delta();
    if (patienceTimer)
        *patienceTimer += Time::Delta();

    // Boosts and placed TNT come before the check of weaponTime, because a shortcut or lost
    // patience may trigger them while the wait still runs. A thrown bomb has no rule here and
    // falls through to the plain press when its time is up.
    if (currentWeapon == BOOST || currentWeapon == EXP_BOOST)
        UseBoost();
    else if (currentWeapon == TNT && isSecondPhase)
        WatchTnt();
    else if (weaponTime > 0)
        return;
    else if (currentWeapon == BOMB && !isSecondPhase)
        UseBomb();
    else if (currentWeapon == TNT || currentWeapon == MINE)
        UsePlaceableWeapon();
    else if (currentWeapon == HORN)
        UseHorn();
    else
        slot->TryUseWeapon();
}

void WeaponAIController::UseBomb() {
    const std::optional<float> flightTime = FindBombTarget();
    // Nobody can be hit at the moment, so it looks again very soon.
    if (!flightTime)
        return ResetTimer(0.1f, 0.3f);
    const float scatter = BySkill(1, 0);
    // For a flight of 2 seconds the worst driver draws from 1.5 to 3, and the best gets exactly 2.
    // It must be set before the press, as PlanSecondPhase reads it once the bomb is out.
    bombTime = Random::rules.Float(*flightTime - 0.5f * scatter, *flightTime + scatter);
    slot->TryUseWeapon();
}

std::optional<float> WeaponAIController::FindBombTarget() const {
    const float bombSpeed = held->itemPrefab->Get<GrenadeController>()->speed;
    const Vec3 bombVelocity = GrenadeController::ThrowDirection(*object) * bombSpeed;
    std::optional<float> found;
    Racers::ForEach([&](const Player&, const SceneObject& other) {
        const Vec3 offset = other.transform->Position() - transform->Position();
        const float distance = Length(offset);
        // The first kart that fits is kept, not the nearest. Karts too close, too far or behind
        // are passed over.
        if (found || distance < nearestBombTarget || distance > farthestBombTarget ||
            Dot(offset, transform->Forward()) <= 0)
            return;
        const Vec3 velocity = other.Get<KartPhysicsController>()->velocity;
        const std::optional<float> time = InterceptTime(offset, velocity, bombSpeed);
        // The sum is the gap left between bomb and kart at the meeting time, since the throw's
        // direction is fixed and may miss. Squared, it may be 4 for the best driver, which is 2
        // units, and 50 for the worst, about 7.
        if (time && SquaredLength(offset + (velocity - bombVelocity) * *time) <= BySkill(50, 4))
            found = time;
    });
    return found;
}

// In a bend, those who follow see it late.
void WeaponAIController::UsePlaceableWeapon() {
    if (driver->RoadAngle() > BySkill(0, 20))
        slot->TryUseWeapon();
    else
        ResetTimer(0.5f, 1);
}

void WeaponAIController::WatchTnt() {
    // An empty optional compares as less than a number, so patience can't run out before the first
    // look.
    if (patienceTimer > tntMaxWaitTime)
        return slot->TryUseWeapon();
    if (weaponTime > 0)
        return;
    // Starts the count at the first look and leaves a running one alone.
    patienceTimer = patienceTimer.value_or(0);
    // The worst driver reacts to karts within 20 instead of 10, and so sets it off too early.
    if (CountOthersWithin(tntPos, tntRadius + BySkill(10, 0)) > 0)
        slot->TryUseWeapon();
    else
        ResetTimer(0.5f, 1);
}

void WeaponAIController::UseHorn() {
    patienceTimer = patienceTimer.value_or(0);
    const float reach = held->itemPrefab->Get<HornController>()->hornRadius + BySkill(5, 0);
    // At first two victims are wanted, after 3.5 seconds one is enough, and after 7 the horn
    // sounds even with nobody near.
    const float victimsWanted = Lerp(2.0f, 0.0f, *patienceTimer / hornMaxTime);
    if (static_cast<float>(CountOthersWithin(transform->Position(), reach)) >= victimsWanted)
        slot->TryUseWeapon();
    else
        ResetTimer(0.5f, 1.25f);
}

void WeaponAIController::UseBoost() {
    if (boostShortcutTimer && !isSecondPhase) {
        *boostShortcutTimer -= Time::Delta();
        // While this runs, the usual wait is ignored; at its end the boost is pressed, whatever
        // weaponTime says.
        if (*boostShortcutTimer > 0)
            return;
        boostShortcutTimer.reset();
        return slot->TryUseWeapon();
    }
    if (weaponTime > 0)
        return;
    const float toShortcut = driver->DistToClosestShortcut();
    // The worst driver's limit is 0, which no distance above 0 can meet, so it doesn't save its
    // boost. In the second phase the boost is already running its course and isn't held back.
    const bool savesForShortcut = !isSecondPhase && toShortcut > 0 && toShortcut <= BySkill(0, 0.2f);
    savesForShortcut ? ResetTimer(leastWait, longestWait) : slot->TryUseWeapon();
}
