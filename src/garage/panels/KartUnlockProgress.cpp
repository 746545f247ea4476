/*
 * Chooses between two ways to win a kart, counting blueprints where the game data asks for them
 * and trophies otherwise, and gives the result as a share or as text.
 */
#include "garage/panels/KartUnlockProgress.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/math/Scalars.h"

#include <fmt/format.h>
#include <stdexcept>

namespace {

/// 0 for a kart that no step of the road gives.
int TrophiesToUnlock(const std::string& kartID) {
    try {
        return Shared::GetKartUnlockReward(kartID).TrophyCount;
    } catch (const std::runtime_error&) {
        return 0;
    }
}

} // namespace

KartUnlockProgress KartUnlockProgress::Of(const std::string& kartID) {
    const std::shared_ptr<User> me = User::Me();
    // The scratch count alone decides the kind, so a kart that has one is not looked up on the
    // road.
    if (Shared::GetScratchCount(kartID) > 0)
        return {.owned = me->GetBlueprintCount(kartID), .needed = Shared::GetBlueprintCount(kartID)};
    return {.isOnRoad = true, .owned = me->SkillRating, .needed = TrophiesToUnlock(kartID)};
}

float KartUnlockProgress::Share() const {
    // 3 owned of 10 needed gives 0.3.
    return InverseLerp(0.0f, static_cast<float>(needed), static_cast<float>(owned));
}

std::string KartUnlockProgress::Fraction() const {
    return fmt::format("{}/{}", owned, needed);
}
