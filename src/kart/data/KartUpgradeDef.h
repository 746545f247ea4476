#pragma once

#include "engine/assets/Asset.h"
#include "kart/data/KartUpgradeType.h"

#include <deque>
#include <string_view>

class User;

/// How far one racer's kart is upgraded, and what its parts add. The physics settings derive the stats from it.
class KartUpgradeDef : public Asset {
public:
    struct KartUpgrade {
        KartUpgradeType type = KartUpgradeType::SPEED;
        /// From 0 at the first level to 1 at the last.
        float t = 0;
        float partModifier = 1;
    };

    /// From the kart record in the user's data, whichever kart that names. What is broken in it counts as missing.
    static Ref<KartUpgradeDef> Create(std::string_view kartID, const User& user);

    /// Adds a neutral entry if there is none. References stay valid.
    KartUpgrade& GetUpgrade(KartUpgradeType type);

    std::deque<KartUpgrade> upgrades;
};
