#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;
class StatsViewController;
class Text;

/// What each stat of a kart gains from one level to another, as "+12" beside its bar.
class StatGains : public Component {
public:
    static void Describe(Description<StatGains>& d);

    void Set(const std::string& kartID, int fromLevel, int toLevel);
    /// For counting them down. At 0 they are gone.
    void ShowShare(float share) const;

private:
    /// In the order of `KartUpgradeType`.
    std::vector<Ref<Text>> labels;
    std::vector<int> gains;
};

/// Celebrates a level that a kart has reached by experience: the old bar fills, the number jumps, the stats grow.
class KartLevelPopupHelper : public Component {
public:
    static void Describe(Description<KartLevelPopupHelper>& d);

    void SetData(const std::string& kartID, int previousLevel, int currentLevel, int prevXP, int prevRequiredXP);

private:
    void ShowXP(int amount, int required) const;

    Ref<Image> kartIcon, xpBar;
    Ref<Text> kartLevel, kartXP;
    Ref<StatsViewController> stats;
    Ref<StatGains> gains;
};
