#pragma once

/// How seldom a part or a cosmetic comes. IAPONLY ones are only sold.
enum class Rarity { COMMON, RARE, EPIC, LEGENDARY, IAPONLY };
