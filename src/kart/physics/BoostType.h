#pragma once

/// Where a boost comes from. The numbers are stored in recordings and sent to peers. Landing after a jump gives PAD;
/// LAND marks the boosts of parts.
enum class BoostType { PAD, ITEM, START_1, START_2, START_3, DRIFT_BLUE, DRIFT_YELLOW, DRIFT_RED, LAND, NONE };

/// How strong a boost looks.
enum class BoostEffect { NO_EFFECT, SMALL, MEDIUM, LARGE };
