#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;
class RectTransform;
class Text;

/// One stat of a kart as a bar and a number, in front of a second bar for the best that the kart can reach.
class StatsItem : public Component {
public:
    static void Describe(Description<StatsItem>& d);

    void OnLateFrame() override;

    /// Takes a second to get there from what it shows now.
    void SetValues(float newCurrentFill, float newMaxFill, int stat, bool instant);

private:
    struct Values {
        float fill = 0, maxFill = 0, stat = 0;
    };

    Values Shown() const;
    void SetElements(const Values& values) const;

    Ref<Text> statField;
    Ref<Image> valueBar, upgradeBar;
    Ref<RectTransform> upgradeCap;

    Values from, to;
    float progress = 1;
};

/// The bars of a kart's stats, with its parts fitted. All karts are on one scale.
class StatsViewController : public Component {
public:
    static constexpr int storedLevel = -1;

    static void Describe(Description<StatsViewController>& d);

    void UpdateData(const std::string& kartID, int overrideLevel = storedLevel, bool instant = false) const;

private:
    /// In the order of `KartUpgradeType`.
    std::vector<Ref<StatsItem>> statsItems;
};
