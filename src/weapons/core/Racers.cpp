/*
 * Looks up the room's members and hands out only karts that are active and no ghost's. ForEach and
 * Within both go through KartOf, so they share that rule.
 */
#include "weapons/core/Racers.h"

#include "net/game/GameHelper.h"

const std::vector<std::shared_ptr<Player>>& Racers::Members() {
    return GameHelper::Instance()->GetCurrentRoomPlayers();
}

Ref<SceneObject> Racers::KartOf(const Player& member) {
    const Ref<SceneObject> kart = member.Kart();
    return kart && kart->ActiveInHierarchy() && !member.IsGhost ? kart : nullptr;
}

Ref<SceneObject> Racers::KartOf(std::uint32_t memberID) {
    const std::shared_ptr<Player> member = GameHelper::Instance()->GetRoom()->GetPlayer(memberID, false);
    return member ? KartOf(*member) : nullptr;
}

// Compares with the kart's own transform; one at exactly `radius` is left out. A null `spared`
// spares nobody.
std::vector<std::uint32_t> Racers::Within(Vec3 centre, float radius, const Player* spared) {
    std::vector<std::uint32_t> ids;
    ForEach([&](const Player& member, const SceneObject& kart) {
        if (&member != spared && Distance(centre, kart.transform->Position()) < radius)
            ids.push_back(member.ID);
    });
    return ids;
}
