/*
 * Tests whether a place on the track is barred to respawning, either by its fraction of the lap or
 * by a box in space.
 */
#include "kart/physics/RespawnPreventionAreas.h"

#include "engine/describe/Description.h"

#include <cmath>

void NoRespawnZone::Describe(Description<NoRespawnZone>& d) {
    d.Field("start", &NoRespawnZone::start);
    d.Field("end", &NoRespawnZone::end);
}

void RespawnPreventionAreas::Describe(Description<RespawnPreventionAreas>& d) {
    d.Field("zones", &RespawnPreventionAreas::zones);
}

bool RespawnPreventionAreas::CanSpawn(float percent, float& possibleSpawn) const {
    for (const NoRespawnZone& zone : zones) {
        float sinceStart = percent - zone.start;
        float untilEnd = zone.end - percent;
        // For a zone from 0.9 to 0.1, the point 0.95 has 0.05 behind it and -0.85 + 1 = 0.15
        // ahead, so 0.9 is nearer. At 0.05 the distance since the start is wrapped instead, and
        // 0.1 is nearer.
        if (zone.end < zone.start && sinceStart >= 0)
            untilEnd += 1;
        else if (zone.end < zone.start)
            sinceStart += 1;
        if (sinceStart >= 0 && untilEnd >= 0) {
            possibleSpawn = sinceStart < untilEnd ? zone.start : zone.end;
            return false;
        }
    }
    possibleSpawn = -1;
    return true;
}

bool NoRespawnBounds::Contains(Vec3 point) const {
    // Local space brings in the object's turn and scale, so the box follows both.
    const Vec3 local = transform->ToLocal(point);
    return std::abs(local.x) <= 1 && std::abs(local.y) <= 1 && std::abs(local.z) <= 1;
}
