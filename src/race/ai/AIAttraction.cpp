#include "race/ai/AIAttraction.h"

#include "engine/base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "race/ai/AIDef.h"
#include "race/ai/AIObstacle.h"

#include <array>

namespace {

constexpr float searchRadius = 10;
/// Markers further above or below belong to another stretch of road.
constexpr float heightRange = 4;
/// Seconds after a boost pad in which nothing attracts.
constexpr float minAttractTime = 1.5f;

/// The attractor of this type that lies ahead of the kart and nearest to its far point.
Ref<AIObstacle> FindAttractor(const AIView& view, AttractorType type) {
    std::array<Ref<Collider>, 5> nearby;
    const int count = Physics::Overlap(view.farPoint, searchRadius, view.markers, Triggers::Include, nearby);

    Ref<AIObstacle> nearest;
    float nearestDistance = Square(type == AttractorType::ITEM_BOX ? 10 : 25);
    for (const Ref<Collider>& collider : std::span(nearby).first(count)) {
        const Ref<AIObstacle> marker = collider->Get<AIObstacle>();
        if (!marker || !marker->isAttractor || marker->attractorType != type)
            continue;
        const Vec3 place = marker->Position();
        const float distance = SquaredDistance(place, view.farPoint);
        if (view.IsAhead(place) && std::abs(place.y - view.position.y) <= heightRange && distance < nearestDistance) {
            nearest = marker;
            nearestDistance = distance;
        }
    }
    return nearest;
}

} // namespace

void AIAttraction::SetChances(const AIDef* aiDef) {
    boostPadChance = aiDef ? aiDef->boostPadChance : Random::rules.Float(0, 0.5f);
    itemBoxChance = aiDef ? boostPadChance + aiDef->itemBoxChance : Random::rules.Float(boostPadChance, 0.75f);
    coinChance = aiDef ? itemBoxChance + aiDef->coinChance : Random::rules.Float(itemBoxChance, 1);
}

Vec3 AIAttraction::CheckAttractors(const AIView& view, const Needs& needs, Vec3 aim) {
    if (closestAttractor)
        return Follow(view, aim);
    if (timeSinceLastBoostpad > 0)
        timeSinceLastBoostpad -= Time::Delta();
    else
        Choose(view, needs);
    return aim;
}

// The dice come first, so that the track is only searched for a kind that the driver would take.
void AIAttraction::Choose(const AIView& view, const Needs& needs) {
    if (randTimer <= 0) {
        kindRoll = Random::rules.Float();
        needRoll = Random::rules.Float();
        randTimer = Random::rules.Float(0.75f, 1.5f);
    } else {
        randTimer -= Time::Delta();
    }

    if (kindRoll < boostPadChance) {
        if (needs.skill > needRoll)
            closestAttractor = FindAttractor(view, AttractorType::BOOST_PAD);
    } else if (kindRoll < itemBoxChance) {
        if (needs.hasWeapon)
            closestAttractor = FindAttractor(view, AttractorType::ITEM_BOX);
    } else if (kindRoll < coinChance && needRoll < 1 - needs.charge) {
        closestAttractor = FindAttractor(view, AttractorType::COIN);
    }
    if (closestAttractor)
        attractPos = closestAttractor->Position();
}

Vec3 AIAttraction::Follow(const AIView& view, Vec3 aim) {
    const AIObstacle& attractor = *closestAttractor;
    const bool isActive = attractor.object->ActiveInHierarchy();
    const bool isAhead = view.IsAhead(attractor.Position());
    if (attractor.attractorType == AttractorType::BOOST_PAD) {
        if (isActive && isAhead)
            return attractPos;
        timeSinceLastBoostpad = minAttractTime;
    } else if (isActive && (isAhead || Distance(attractor.Position(), view.position) <= attractor.Radius())) {
        // Pick-ups stand in rows, so it is their lane that is worth keeping.
        return Beside(view.ahead, attractor.Offset());
    }
    Drop();
    return aim;
}
