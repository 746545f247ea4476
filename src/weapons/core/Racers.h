#pragma once

#include "engine/scene/SceneObject.h"
#include "net/room/Player.h"

/// Finds the karts that weapons can reach: those of the room's members, without ghosts and without karts that have
/// left the track for the podium.
namespace Racers {

const std::vector<std::shared_ptr<Player>>& Members();
/// Empty if weapons can't reach it.
Ref<SceneObject> KartOf(const Player& member);
Ref<SceneObject> KartOf(std::uint32_t memberID);

/// Calls `visit(member, kart)` in the order of the room.
template<class Visit>
void ForEach(Visit visit) {
    for (const std::shared_ptr<Player>& member : Members())
        if (const Ref<SceneObject> kart = KartOf(*member))
            visit(*member, *kart);
}

/// The ids of the members whose karts are closer than `radius`, but for `spared`.
std::vector<std::uint32_t> Within(Vec3 centre, float radius, const Player* spared = nullptr);

} // namespace Racers
