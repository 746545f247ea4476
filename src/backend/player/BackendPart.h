#pragma once

#include "engine/base/Ref.h"
#include "engine/describe/TypeOf.h"

#include <string>
#include <vector>

class PartDef;
struct PartUpgradePrice;
struct StatRowContent;

/// The player's stock of one part. Its level follows from the copies that were spent on it, and counts from 0.
struct BackendPart {
    std::string Name;
    /// Copies that are owned and not yet spent.
    int Count = 0;
    int UsedCount = 0;

    /// Empty for a part that this version of the game doesn't know; such a part has no levels and no effect.
    Ref<PartDef> partDef() const;

    int GetMaxLevel() const;
    int GetCurrentLevel() const;
    /// Null at the highest level.
    const PartUpgradePrice* NextUpgradePrice() const;
    /// Rarer parts have fewer levels and are shown as starting higher, so that all end at the same number.
    int GetUIStartLevel() const;
    int GetCurrentLevelUI() const;
    int GetMaxLevelUI() const;

    float GetLevelScalar() const;
    float GetNextOrLastScalar() const;
    /// The definition's value at the current level.
    float GetValue(int index = 0) const;
    std::vector<StatRowContent> GetEffectDescription() const;
    static void Describe(Description<BackendPart>& d);
};
