#pragma once

/// A kart's five stats. Levels and parts raise the first four.
enum class KartUpgradeType { SPEED, ACCELERATION, HANDLING, NITRO, GRAVITY };

inline constexpr int upgradableStatCount = 4;
